import type { ScriptLine } from '@/api/rhetoric'
import { nextTick, onScopeDispose, ref, watch } from 'vue'
import { rhetoricRead, upReadRate } from '@/api/rhetoric'
import { onHide } from '@/kit/pages'
import { scrollTo, useScroll } from '@/kit/scroll'
import { logFailure } from '@/pl-base/utils/log'
import { throttle } from '@/utils/pace'

interface Page {
  id: string
  lines: () => ScriptLine[]
  /** The element that scrolls, and the header that covers its upper end. */
  area: () => HTMLElement | null
  head: () => HTMLElement | null
  /** False for readers of a shared link: their progress is not sent to the server. */
  reports: boolean
}

const REST_MS = 500
const PROGRESS_MS = 400
/** In px. Closer to the end than this, scrolling down is ignored until the end is reached. */
const NEARLY = 122

export const lineId = (id: string) => `w_${id}`

/** Tracks how far the user has read, the line at the top, and whether the user scrolls down or up. */
export function useReadingProgress({ id, lines, area, head, reports }: Page) {
  const goesUp = ref(true)
  const progress = ref(0)
  let last = 0
  /** The page scrolls by itself: this does not change `goesUp`. */
  let isAutoScrolling = false
  let timer: ReturnType<typeof setTimeout>

  const elementOf = (line: ScriptLine) => area()?.querySelector<HTMLElement>(`#${CSS.escape(lineId(line.id))}`)
  const readableTop = () => head()!.parentElement!.getBoundingClientRect().top + head()!.offsetHeight
  const maxScroll = () => area()!.scrollHeight - area()!.clientHeight

  /** The last line that begins at the top of the readable area or above it. */
  function findCurrentLine(): ScriptLine | undefined {
    const below = lines().findIndex(line => elementOf(line)!.getBoundingClientRect().top > readableTop())
    return below < 0 ? undefined : lines()[Math.max(0, below - 1)]
  }

  function reportPosition() {
    const line = area() && findCurrentLine()
    if (line)
      rhetoricRead({ rhetoricInfoId: id, rhetoricContextId: line.id }).catch(error => logFailure('reading position', error))
  }

  const measure = throttle(() => {
    if (area())
      progress.value = maxScroll() > 0 ? Math.min(100, Math.floor(area()!.scrollTop / maxScroll() * 100)) : 0
  }, PROGRESS_MS)

  useScroll(area, {
    move: ({ top }) => {
      const goesDown = top > last
      if (top < 0 || top + (goesDown ? NEARLY : 0) >= maxScroll())
        return
      clearTimeout(timer)
      if (reports)
        timer = setTimeout(reportPosition, REST_MS)
      if (!isAutoScrolling)
        goesUp.value = !goesDown
      last = top
      measure()
    },
    top: () => {
      goesUp.value = true
      progress.value = 0
    },
    bottom: () => progress.value = 100,
  })
  watch(progress, rate => reports && upReadRate({ infoId: id, rate }).catch(() => {}))
  onHide(() => clearTimeout(timer))
  onScopeDispose(() => clearTimeout(timer))

  /** Scrolls a line to the top of the readable area. */
  function show(line: ScriptLine) {
    const element = elementOf(line)
    isAutoScrolling = true
    if (element)
      scrollTo(area()!, { top: area()!.scrollTop + element.getBoundingClientRect().top - readableTop() + 1, smooth: true })
  }

  /** A script that fits on the screen counts as read at once. */
  async function begin() {
    await nextTick()
    if (area() && maxScroll() <= 1)
      progress.value = 100
  }

  function isInView(line: ScriptLine) {
    const [lineBox, areaBox] = [elementOf(line)?.getBoundingClientRect(), area()?.getBoundingClientRect()]
    return Boolean(lineBox && areaBox && lineBox.bottom >= areaBox.top && lineBox.top <= areaBox.bottom)
  }

  /** The index of the line that is nearest to the top of the readable area. */
  function topmost(): number {
    const tops = lines().map(line => Math.abs(elementOf(line)!.getBoundingClientRect().top - readableTop()))
    return tops.indexOf(Math.min(...tops))
  }

  return { goesUp, onTouch: () => isAutoScrolling = false, show, begin, isInView, topmost }
}
