import type { LocalFile } from '@/kit/files'
import { toast, withLoading } from '@/kit/feedback'
import { toFile } from '@/kit/files'
import { capture, MAX_PIXELS } from '@/kit/media'
import { platform } from '@/kit/native'
import { openFile, share } from '@/kit/share'

/** A4 in points. The picture has the full width of the page. Its height is calculated from `measure`, which is slightly less. */
const PAGE = { width: 595.28, height: 841.89, measure: 592.28 }

interface Stretch { from: number, to: number }

/**
 * Which part of the element each page shows, in px. A page ends where one of the parts ends. If more than a sixth
 * of it would stay empty, it ends between two lines instead.
 */
export function splitIntoPages(width: number, height: number, ends: number[] = [], gaps: number[] = []): Stretch[] {
  const full = Math.floor(width * PAGE.height / PAGE.measure)
  const pages: Stretch[] = []
  for (let from = 0; from < height;) {
    const most = from + full
    const endOfPart = ends.findLast(end => end > most - full / 6 && end <= most)
    const betweenLines = gaps.findLast(gap => gap > from && gap <= most)
    const to = most >= height ? height : endOfPart ?? betweenLines ?? most
    pages.push({ from, to })
    from = to
  }
  return pages
}

/** The boxes of dense lines overlap a little, their letters don't. */
const OVERLAP = 3

/** The heights at which a page can end without cutting a line of text or a picture. A heading stays with what follows it. */
function findLineGaps(element: HTMLElement): number[] {
  const { top: origin } = element.getBoundingClientRect()
  const boxes: { top: number, bottom: number, isHeading?: boolean }[] = [...element.querySelectorAll('img, svg, canvas')].map(picture => picture.getBoundingClientRect())
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode()) {
    range.selectNodeContents(texts.currentNode)
    const isHeading = Boolean(texts.currentNode.parentElement!.closest('h1, h2, h3'))
    boxes.push(...Array.from(range.getClientRects(), ({ top, bottom }) => ({ top, bottom, isHeading })))
  }
  const gaps: number[] = []
  let reach = origin
  let isBelowHeading = false
  for (const { top, bottom, isHeading = false } of boxes.sort((a, b) => a.top - b.top)) {
    if (top > reach - OVERLAP && !isBelowHeading)
      gaps.push(Math.round((top + reach) / 2 - origin))
    reach = Math.max(reach, bottom)
    isBelowHeading = isHeading
  }
  return gaps
}

const SCALE = 2

async function toPdf(element: HTMLElement | null, name: string): Promise<LocalFile> {
  const { jsPDF: Pdf } = await import('jspdf')
  const width = element?.offsetWidth ?? 0
  // A heading stays with what follows it.
  const parts = [...element?.querySelectorAll<HTMLElement>(':scope > :not(h1, h2, h3), :scope > :last-child') ?? []]
  const ends = parts.map(part => part.offsetTop + part.offsetHeight - element!.offsetTop)
  const pages = splitIntoPages(width, element?.offsetHeight ?? 0, ends, element ? findLineGaps(element) : [])
    // The empty space below the last part does not get its own page.
    .filter(({ from }) => from < (ends.at(-1) ?? Infinity))
  const pagesPerPicture = Math.floor(MAX_PIXELS / (width ** 2 * PAGE.height / PAGE.measure * SCALE ** 2))
  const toPoints = (px: number) => px * PAGE.measure / width
  const pdf = new Pdf({ unit: 'pt', format: 'a4' })
  // The browser shows this title in the tab, and uses it when the user prints the document.
  pdf.setProperties({ title: name })

  for (let first = 0; first < pages.length; first += pagesPerPicture) {
    const batch = pages.slice(first, first + pagesPerPicture)
    const stretch = { from: batch[0]!.from, to: batch.at(-1)!.to }
    const picture = await (await capture(element, { scale: SCALE, quality: 0.85, stretch })).file.dataUrl()
    batch.forEach(({ from, to }, at) => {
      if (first + at)
        pdf.addPage()
      pdf.addImage(picture, 'JPEG', 0, toPoints(stretch.from - from), PAGE.width, toPoints(stretch.to - stretch.from), `sheet${first}`)
      // White covers the part of the picture that belongs to the next page.
      pdf.setFillColor('#ffffff').rect(0, toPoints(to - from), PAGE.width, PAGE.height, 'F')
    })
  }
  return toFile(pdf.output('blob'), `${name}.pdf`)
}

/** Creates a PDF of an element, and opens or shares it, so that the user can read, print or send it. */
export async function exportPdf(element: HTMLElement | null, name: string): Promise<void> {
  /** If the user has left the page, the document is not needed any more. */
  const hasUserLeft = () => element?.isConnected === false
  try {
    await withLoading(async () => {
      const file = await toPdf(element, name)
      if (hasUserLeft())
        return
      if (platform !== 'android')
        await openFile(file)
      else if (await share({ to: 'system', file }) === 'failed')
        throw new Error('not shared')
    }, { mask: true })
  }
  catch (error) {
    if (hasUserLeft())
      return
    console.warn('exportPdf', error)
    toast('导出失败')
  }
}
