import { Capacitor } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'

/** The recorder writes to a cache, which the system may empty. Here it does not, nor copies anything to a cloud. */
const place = (name: string) => ({ path: name, directory: Directory.LibraryNoCloud })

/** The web view reads the phone's files by addresses of its own. */
export async function readPhoneFile(uri: string): Promise<Blob> {
  const answer = await fetch(Capacitor.convertFileSrc(uri))
  if (!answer.ok)
    throw new Error(`${uri} cannot be read`)
  return answer.blob()
}

export const phoneShelf = {
  put: (name: string, uri: Blob | string) => Filesystem.rename({ from: uri as string, to: name, toDirectory: Directory.LibraryNoCloud }),
  read: async (name: string) => {
    const found = await Filesystem.stat(place(name)).catch(() => undefined)
    return found && readPhoneFile(found.uri)
  },
  remove: (name: string) => Filesystem.deleteFile(place(name)),
}
