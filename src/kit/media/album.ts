import type { LocalFile } from '../files'
import { isNative, platform } from '../native'
import { saveInBrowser } from '../share'

/** In a browser, the picture is saved to the downloads. Rejects if the phone refuses. */
export async function saveToAlbum(file: LocalFile): Promise<void> {
  if (!isNative)
    return saveInBrowser(file)
  const { Media } = await import('@capacitor-community/media')
  const albumIdentifier = platform === 'android' ? await getAppAlbum() : undefined
  // Android chooses the file's extension by the picture's type. If the picture's address had no extension, that type is missing, so the picture is saved as JPEG.
  const path = (await file.dataUrl()).replace(/^data:(?!image\/)[^;]*/, 'data:image/jpeg')
  await Media.savePhoto({ path, albumIdentifier })
}

/** Android needs an album to save into. Finds the one with the app's name, or creates it. */
async function getAppAlbum(): Promise<string | undefined> {
  const [{ App }, { Media }] = await Promise.all([import('@capacitor/app'), import('@capacitor-community/media')])
  const { name } = await App.getInfo()
  const find = async () => (await Media.getAlbums()).albums.find(album => album.name === name)?.identifier
  const id = await find()
  if (id)
    return id
  await Media.createAlbum({ name })
  return find()
}
