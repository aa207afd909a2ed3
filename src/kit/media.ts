import type { LocalFile } from './files'
import { toFile } from './files'

/** One picture from the album or the camera; null when the choice is given up. */
export function pickImage(): Promise<LocalFile | null> {
  return new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*' })
    input.onchange = () => resolve(input.files?.[0] ? toFile(input.files[0], input.files[0].name) : null)
    input.oncancel = () => resolve(null)
    input.click()
  })
}

/** Pictures on the whole screen. A long press offers the actions and names the picture on show. */
export async function previewImages(urls: string[], start: number, longPress: Record<string, (url: string) => void> = {}): Promise<void> {
  const { showImagePreview } = await import('vant/es/image-preview')
  await Promise.all([import('vant/lib/image-preview/index.css'), import('vant/lib/popup/index.css'), import('vant/lib/overlay/index.css'), import('vant/lib/swipe/index.css'), import('vant/lib/image/index.css')])
  const [run] = Object.values(longPress)
  showImagePreview({ images: urls, startPosition: start, closeOnPopstate: false, onLongPress: ({ index }: { index: number }) => run?.(urls[index]!) } as Parameters<typeof showImagePreview>[0])
}

export async function saveToAlbum(file: LocalFile): Promise<void> {
  Object.assign(document.createElement('a'), { href: file.url, download: file.name }).click()
}
