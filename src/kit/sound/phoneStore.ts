import { Capacitor } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'

/** The recorder writes to a cache, which the system may empty. The system does not empty this folder, and does not back it up to a cloud. */
const getLocation = (name: string) => ({ path: name, directory: Directory.LibraryNoCloud })

/** Reads a file of the phone through the web view. Only a status from 400 on is an error, because on an iPhone the answer for a sound has no status. There, a missing file rejects. */
export async function readPhoneFile(uri: string): Promise<Blob> {
  const answer = await fetch(Capacitor.convertFileSrc(uri))
  if (answer.status >= 400)
    throw new Error(`${uri} cannot be read`)
  return answer.blob()
}

export const phoneStore = {
  put: async (name: string, uri: Blob | string) => {
    // On an iPhone, this folder does not exist until the app creates it.
    await Filesystem.mkdir(getLocation('')).catch(() => {})
    await Filesystem.rename({ from: uri as string, to: name, toDirectory: Directory.LibraryNoCloud })
  },
  read: async (name: string) => {
    const file = await Filesystem.stat(getLocation(name)).catch(() => undefined)
    return file && readPhoneFile(file.uri)
  },
  remove: (name: string) => Filesystem.deleteFile(getLocation(name)),
}
