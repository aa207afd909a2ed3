import type { LocalFile } from '../files'
import { isNative, platform } from '../native'
import { saveInBrowser } from '../share'

/** Rejects when the phone refuses; in a browser the picture goes to the downloads. */
export async function saveToAlbum(file: LocalFile): Promise<void> {
  if (!isNative)
    return saveInBrowser(file)
  const { Media } = await import('@capacitor-community/media')
  const albumIdentifier = platform === 'android' ? await getAppAlbum() : undefined
  // Android takes the ending of the file's name from the picture's type. A picture whose address had no ending has no such type, so it counts as JPEG.
  const path = (await file.dataUrl()).replace(/^data:(?!image\/)[^;]*/, 'data:image/jpeg')
  await Media.savePhoto({ path, albumIdentifier })
}

/** Android saves only into an album that it is told; ours bears the app's name. */
async function getAppAlbum(): Promise<string | undefined> {
  const [{ App }, { Media }] = await Promise.all([import('@capacitor/app'), import('@capacitor-community/media')])
  const { name } = await App.getInfo()
  const find = async () => (await Media.getAlbums()).albums.find(album => album.name === name)?.identifier
  const found = await find()
  if (found)
    return found
  await Media.createAlbum({ name })
  return find()
}
