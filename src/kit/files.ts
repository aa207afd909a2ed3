export interface LocalFile {
  name: string
  type: string
  size: number
  url: string
  slice: (from: number, to: number) => Promise<Blob>
  dataUrl: () => Promise<string>
  remove: () => void
}

/** Stays readable until `remove()`, so that a failed upload can be repeated. */
export function toFile(data: Blob | string, name: string): LocalFile {
  const blob = typeof data === 'string' ? new Blob([data]) : data
  const url = URL.createObjectURL(blob)
  return {
    name,
    type: blob.type,
    size: blob.size,
    url,
    slice: async (from, to) => blob.slice(from, to, blob.type),
    dataUrl: () => new Promise((resolve, reject) => {
      const reader = new FileReader()
      reader.onload = () => resolve(reader.result as string)
      reader.onerror = () => reject(reader.error)
      reader.readAsDataURL(blob)
    }),
    remove: () => URL.revokeObjectURL(url),
  }
}
