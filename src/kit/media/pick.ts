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

function pickInBrowser(): Promise<LocalFile | null> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, {
      type: 'file',
      accept: 'image/*',
      onchange: () => resolve(input.files?.[0] ? toFile(input.files[0], input.files[0].name) : null),
      oncancel: () => resolve(null),
    })
    input.click()
  })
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
