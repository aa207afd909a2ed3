import { Capacitor } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'

/** The recorder writes to a cache, which the system may empty. Here it does not, nor copies anything to a cloud. */
const place = (name: string) => ({ path: name, directory: Directory.LibraryNoCloud })

/** The web view reads the phone's files by addresses of its own. An iPhone's gives sounds without a status, and rejects what is missing. */
export async function readPhoneFile(uri: string): Promise<Blob> {
  const answer = await fetch(Capacitor.convertFileSrc(uri))
  if (answer.status >= 400)
    throw new Error(`${uri} cannot be read`)
  return answer.blob()
}

export const phoneShelf = {
  put: async (name: string, uri: Blob | string) => {
    // An iPhone lacks this folder until somebody makes it.
    await Filesystem.mkdir(place('')).catch(() => {})
    await Filesystem.rename({ from: uri as string, to: name, toDirectory: Directory.LibraryNoCloud })
  },
  read: async (name: string) => {
    const found = await Filesystem.stat(place(name)).catch(() => undefined)
    return found && readPhoneFile(found.uri)
  },
  remove: (name: string) => Filesystem.deleteFile(place(name)),
}
