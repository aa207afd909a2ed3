import type { LocalFile } from '../files'
import { whilePicking } from '../app'
import { toFile } from '../files'
import { isNative } from '../native'
import { askPermission } from '../permissions'
import { createQuestion } from '../question'
import { choose } from './menu'

export interface Size { width: number, height: number }

export const { ask: cropImage, question, open, answer } = createQuestion<{ file: LocalFile, size: Size }, LocalFile | null>(() => import('./CropScreen.vue'), null)

/** One picture from the album or the camera, cropped to exactly that size; null when the user gives up. */
export async function pickImage({ crop }: { crop?: Size } = {}): Promise<LocalFile | null> {
  const file = isNative ? await pickOnPhone() : await pickInBrowser()
  if (!file || !crop)
    return file
  const cropped = await cropImage({ file, size: crop })
  file.remove()
  return cropped
}

async function pickInBrowser(): Promise<LocalFile | null> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', hidden: true })
  // Safari forgets a field that stands nowhere while the user chooses.
  document.body.append(input)
  const file = await new Promise<File | undefined>((resolve) => {
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  })
  input.remove()
  return file ? toFile(file, file.name) : null
}

const CAMERA = '拍照'
const ALBUM = '从相册选择'

async function pickOnPhone(): Promise<LocalFile | null> {
  const source = await choose([CAMERA, ALBUM])
  if (!source || await askPermission(source === CAMERA ? 'camera' : 'photos') !== 'granted')
    return null
  const { Camera, CameraErrorCode } = await import('@capacitor/camera')
  try {
    const fromAlbum = async () => (await Camera.chooseFromGallery({})).results[0]
    const picture = await whilePicking(async () => source === CAMERA ? Camera.takePhoto({}) : fromAlbum())
    return picture?.webPath ? toFile(await (await fetch(picture.webPath)).blob(), `${Date.now()}.jpg`) : null
  }
  catch (error) {
    const { code } = error as { code?: unknown }
    if (code === CameraErrorCode.TakePhotoCancelled || code === CameraErrorCode.ChooseMediaCancelled)
      return null
    throw error
  }
}
