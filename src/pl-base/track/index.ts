import type { ReportInput } from './report'
import { isAppHidden, onAppHide, onAppShow } from '@/kit/app'
import { onAppError } from '@/kit/events'
import { isNative } from '@/kit/native'
import { pageStack, watchPageHooks } from '@/kit/pages'
import { formatTime } from '@/utils/date'
import { debounce, whenIdle } from '@/utils/pace'
import { logFailure } from '../utils/log'
import { getAccountSync } from '../utils/storage'
import { getUuid, setUuid } from './eventId'

export { updateCustomFields } from './supplement'

/** A phone reports nothing before its first user has agreed to the privacy policy: only then can anyone sign in. In a browser, outsiders read shared pages without a login. */
const hasAgreed = () => !isNative || Boolean(getAccountSync())

/** A report never delays or breaks what the user does, or the app's start. */
function send(work: (sender: typeof import('./report')) => Promise<unknown>): void {
  if (hasAgreed())
    import('./report').then(work).catch(error => logFailure('report', error))
}
function reportLog(input: ReportInput): void {
  const page = pageStack().at(-1)
  send(({ requestReportLog }) => requestReportLog({ page, ...input }))
}
const heartBeat = (viewId: string) => send(({ requestHeartBeat }) => requestHeartBeat(viewId))

export const customReport = (eventType: string, extendProps: Record<string, unknown> = {}) => reportLog({ eventType, extendProps })

const topRoute = () => pageStack().at(-1)?.path.slice(1) ?? 'loading'

// ── Pages ───────────────────────────────────────────────────────────────────

function watchPages(): void {
  let referer = topRoute()
  // The app may replace a page at once, for example when the user has tapped a notice. So only the page on which the user stays is reported.
  const reportPageView = debounce(() => {
    if (!isAppHidden())
      reportLog({ eventType: 'page_view', id: setUuid(), referer })
  }, 300)

  watchPageHooks((hook, { shown }) => {
    if (hook === 'show')
      reportPageView()
    // A page that was covered before it closed has reported its end already.
    if ((hook === 'hide' || hook === 'unload') && shown) {
      referer = topRoute()
      const viewId = getUuid()
      // When the user leaves the app, it may never be idle again.
      document.hidden ? heartBeat(viewId) : whenIdle(() => heartBeat(viewId))
    }
  })
}

// ── Taps ────────────────────────────────────────────────────────────────────

/** The label of a button. Rows and cards are buttons too, but hold names of people, which must not be reported: so only a button with nothing but a text counts. */
const labelOf = (button: Element | null) => button?.childElementCount === 0 && button.textContent.trim()

/** Reports a tap under the name in `data-logs`, else under the label of the button or link. Other taps are not reported. */
function watchTaps(): void {
  document.addEventListener('click', ({ target, pageX, pageY }) => {
    const named = (target as Element).closest<HTMLElement>('[data-logs]')
    const title = named?.dataset.logs || labelOf((target as Element).closest('button, a'))
    if (title)
      reportLog({ eventType: named?.dataset.type || 'button_click', extendFields: { button_title: title, abscissa: pageX, ordinate: pageY } })
  }, true)
}

// ── Time in the app ─────────────────────────────────────────────────────────

function watchStay(): void {
  let entry = { entryPages: topRoute(), entryDate: formatTime() }
  let since = Date.now()
  onAppShow(() => {
    entry = { entryPages: topRoute(), entryDate: formatTime() }
    since = Date.now()
  })
  onAppHide(() => customReport('stayTime', { seconds: Math.round((Date.now() - since) / 1000), ...entry, leavePages: topRoute(), leaveDate: formatTime() }))
}

// ── Errors ──────────────────────────────────────────────────────────────────

/** Only file names with line and column: a stack also contains addresses, whose queries can be secret. */
const placesIn = (stack: unknown) => String(stack).match(/[\w.-]+\.js:\d+:\d+/g)?.slice(0, 5).join(' ') ?? ''

/** On each page, the same error is reported only once until the user leaves the app. Otherwise an error in a timer would be reported hundreds of times. */
function watchErrors(): void {
  const reported = new Set<string>()
  onAppHide(() => reported.clear())
  onAppError((error) => {
    const err_msg = (error as Error)?.message ?? ''
    const err_stack = placesIn((error as Error)?.stack)
    const key = [topRoute(), err_msg, err_stack].join()
    if (reported.has(key))
      return
    reported.add(key)
    customReport('button_click', { button_title: 'error', err_msg, err_stack })
  })
}

export function startTracking(): void {
  watchPages()
  watchTaps()
  watchStay()
  watchErrors()
}
