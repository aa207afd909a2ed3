import { uploadMedia } from '@/api/chat'
import { saveUpload, uploadUrl } from '../../core/files'
import { answer, refuse } from '../../core/http'
import { startReception } from '../cards'

/** Pictures and voice messages. SVG is excluded: it can hold scripts, which a browser would run at the app's own address. */
const MEDIA = /^(?:image\/(?!svg)|audio\/)/

answer(uploadMedia, async ({ file }) => {
  if (!(file instanceof Blob) || !MEDIA.test(file.type))
    refuse('不支持的文件类型')
  return { url: uploadUrl(await saveUpload(file, file.type)) }
})

answer(startReception, ({ customer }) => ({ target: { url: '/plapp-aicard/receive/index', p: { customer } } }))
