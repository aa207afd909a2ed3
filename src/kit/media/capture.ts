import type { LocalFile } from '../files'
import { toFile } from '../files'
import { refreshCachedFile } from '../network'

export interface Capture { file: LocalFile, width: number, height: number }

interface Settings {
  /** Pixels of the picture for each px of the page. */
  scale: number
  /** Adds this much white space below the element, in px. */
  extraHeight?: number
  /** Captures only this part of the element, in px from its top. */
  stretch?: { from: number, to: number }
  /** Of the JPEG, up to 1. */
  quality?: number
}

const LAYOUT_MS = 200
/** Phones leave larger canvases blank. */
export const MAX_PIXELS = 4096 * 4096

/** Takes a picture of a whole element, including the parts that are scrolled out of view. */
export async function capture(element: HTMLElement | null, { scale, extraHeight = 0, stretch, quality }: Settings): Promise<Capture> {
  if (!element)
    throw new Error('nothing to capture')
  const shown = new Set(Array.from(element.querySelectorAll('img'), ({ src }) => src))
  await Promise.allSettled([...shown].filter(src => src.startsWith('http') && !src.startsWith(`${location.origin}/`)).map(refreshCachedFile))
  const [{ default: html2canvas }] = await Promise.all([import('html2canvas-pro'), new Promise(resolve => setTimeout(resolve, LAYOUT_MS))])
  const width = element.offsetWidth
  const { from, to } = stretch ?? { from: 0, to: element.offsetHeight + extraHeight }
  const height = to - from
  const { top: above } = element.getBoundingClientRect()
  const parts = [...element.children].map((part) => {
    const { top, height } = part.getBoundingClientRect()
    return { part, top: top - above, height }
  })
  /** Children outside the captured part. They keep their height, but their content is not drawn. */
  const outside = new Set<Element | null>(parts.filter(({ top, height }) => top + height < from || top > to).map(({ part }) => part))
  const canvas = await html2canvas(element, {
    width,
    height,
    y: from,
    scale: Math.min(scale, Math.sqrt(MAX_PIXELS / (width * height))),
    useCORS: true,
    // The library first copies the whole document. Other open pages are left out: copying them takes long, and the picture does not show them.
    ignoreElements: other => outside.has(other.parentElement) || (other.classList.contains('page-frame') && !other.contains(element)),
    onclone: (_, copy) => parts.forEach(({ part, height }, at) => {
      if (outside.has(part))
        (copy.children[at] as HTMLElement).style.height = `${height}px`
    }),
    logging: false,
  })
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', quality))
  if (!picture)
    throw new Error('the picture could not be written')
  return { file: toFile(picture, `${Date.now()}.jpeg`), width, height }
}
