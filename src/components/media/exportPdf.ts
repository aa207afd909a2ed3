import type { LocalFile } from '@/kit/files'
import { toast, withLoading } from '@/kit/feedback'
import { toFile } from '@/kit/files'
import { openFile, share } from '@/kit/handOver'
import { capture } from '@/kit/media'
import { platform } from '@/kit/native'

/** A4 in points. The picture is drawn over the full width, its height measured by a width slightly less. */
const PAGE = { width: 595.28, height: 841.89, measure: 592.28 }

/** How high the picture is drawn, and where it starts on each page: every page shows its next stretch. */
export function layPages(width: number, height: number) {
  const drawn = height * PAGE.measure / width
  return { drawn, tops: Array.from({ length: Math.ceil(drawn / PAGE.height) }, (_, page) => -page * PAGE.height) }
}

async function toPdf(element: HTMLElement | null, name: string): Promise<LocalFile> {
  const [{ jsPDF: Pdf }, { file, width, height }] = await Promise.all([import('jspdf'), capture(element, { scale: 1, quality: 1 })])
  const picture = await file.dataUrl()
  const pdf = new Pdf({ unit: 'pt', format: 'a4' })
  const { drawn, tops } = layPages(width, height)
  tops.forEach((top, page) => {
    if (page)
      pdf.addPage()
    pdf.addImage(picture, 'JPEG', 0, top, PAGE.width, drawn)
  })
  return toFile(pdf.output('blob'), `${name}.pdf`)
}

/** Lays an element out on paper and hands the document to the user: to read, to print, to send on. */
export async function exportPdf(element: HTMLElement | null, name: string): Promise<void> {
  try {
    await withLoading(async () => {
      const file = await toPdf(element, name)
      await (platform === 'android' ? share({ to: 'system', file }) : openFile(file))
    }, { mask: true })
  }
  catch (error) {
    console.warn('exportPdf', error)
    toast('导出失败')
  }
}
