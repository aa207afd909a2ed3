import type { LocalFile } from '../files'
import { whilePicking } from '../app'
import { toFile } from '../files'
import { isNative } from '../native'
import { askPermission } from '../permissions'
import { createQuestion } from '../question'
import { ignoreSecondTap } from '../taps'
import { MAX_PIXELS } from './capture'
import { choose } from './menu'

export interface Size { width: number, height: number }

export const { ask: cropImage, question, open, answer } = createQuestion<{ file: LocalFile, size: Size }, LocalFile | null>(() => import('./CropScreen.vue'), null)

/** Lets the user choose or take a picture, and crop it to the size `crop`. Null if the user cancels. */
export async function pickImage({ crop }: { crop?: Size } = {}): Promise<LocalFile | null> {
  ignoreSecondTap()
  const file = isNative ? await pickOnPhone() : await pickInBrowser()
  if (!file || !crop)
    return file && /^image\/hei[cf]/.test(file.type) ? toJpeg(file) : file
  const cropped = await cropImage({ file, size: crop })
  file.remove()
  return cropped
}

/** iPhones store photos in a format that Android and most browsers cannot show. */
async function toJpeg(file: LocalFile): Promise<LocalFile> {
  const picture = Object.assign(new Image(), { src: file.url })
  await picture.decode()
  const { naturalWidth, naturalHeight } = picture
  const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (naturalWidth * naturalHeight)))
  const canvas = Object.assign(document.createElement('canvas'), { width: naturalWidth * scale, height: naturalHeight * scale })
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const jpeg = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.92))
  file.remove()
  return toFile(jpeg!, file.name.replace(/(\.[^.]*)?$/, '.jpg'))
}

async function pickInBrowser(): Promise<LocalFile | null> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', hidden: true })
  // Safari may drop the input field while the user chooses a file, unless the field is in the document.
  document.body.append(input)
  const file = await new Promise<File | undefined>((resolve) => {
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  })
  input.remove()
  return file ? toFile(file, file.name) : null
}

/** Many cameras store photos in a format that web views cannot show on Android, and on iPhones before iOS 17. */
const canDisplay = ({ type, url }: LocalFile) => /jpeg|png|gif|webp/.test(type) || Object.assign(new Image(), { src: url }).decode().then(() => true, () => false)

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
    if (!picture?.webPath)
      return null
    const read = async (address: string) => toFile(await (await fetch(address)).blob(), `${Date.now()}.jpg`)
    const photo = await read(picture.webPath)
    if (!picture.thumbnail || await canDisplay(photo))
      return photo
    photo.remove()
    return await read(`data:image/jpeg;base64,${picture.thumbnail}`)
  }
  catch (error) {
    const { code } = error as { code?: unknown }
    if (code === CameraErrorCode.TakePhotoCancelled || code === CameraErrorCode.ChooseMediaCancelled)
      return null
    throw error
  }
}
