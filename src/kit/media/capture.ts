import type { LocalFile } from '../files'
import { toFile } from '../files'

export interface Capture { file: LocalFile, width: number, height: number }

interface Settings {
  /** Picture points to a px. */
  scale: number
  /** Px below the element that are taken too. */
  extraHeight?: number
  /** Of the JPEG, up to 1. */
  quality?: number
}

const LAYOUT_MS = 200
/** Phones leave larger canvases blank. */
const MOST_POINTS = 4096 * 4096

/** A picture of an element as it stands, also of what is scrolled out of sight. */
export async function capture(element: HTMLElement | null, { scale, extraHeight = 0, quality }: Settings): Promise<Capture> {
  if (!element)
    throw new Error('nothing to capture')
  const [{ default: html2canvas }] = await Promise.all([import('html2canvas-pro'), new Promise(resolve => setTimeout(resolve, LAYOUT_MS))])
  const width = element.offsetWidth
  const height = element.offsetHeight + extraHeight
  const canvas = await html2canvas(element, {
    width,
    height,
    scale: Math.min(scale, Math.sqrt(MOST_POINTS / (width * height))),
    useCORS: true,
    logging: false,
  })
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', quality))
  if (!picture)
    throw new Error('the picture could not be written')
  return { file: toFile(picture, `${Date.now()}.jpeg`), width, height }
}
