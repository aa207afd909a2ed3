import { isNative } from './native'

export interface LocalFile {
  name: string
  type: string
  size: number
  url: string
  slice: (from: number, to: number) => Promise<Blob>
  dataUrl: () => Promise<string>
  remove: () => void
}

export function dataUrlOf(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}

/** Stays readable until `remove()`, so that a failed upload can be repeated. */
export function toFile(data: Blob | string, name: string): LocalFile {
  const blob = typeof data === 'string' ? new Blob([data]) : data
  let url = ''
  return {
    name,
    type: blob.type,
    size: blob.size,
    /** Made at its first use, because it holds the file in memory until `remove()`. Files that are only uploaded need no address. */
    get url() {
      return url ||= URL.createObjectURL(blob)
    },
    slice: async (from, to) => blob.slice(from, to, blob.type),
    dataUrl: () => dataUrlOf(blob),
    remove: () => URL.revokeObjectURL(url),
  }
}

/** In bytes. */
export async function cacheSize(): Promise<number> {
  return isNative ? (await import('./phoneFiles')).cacheSize() : (await navigator.storage?.estimate())?.usage ?? 0
}
