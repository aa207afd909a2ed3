import { uploadMedia } from '@/api/chat'
import { keepUpload, uploadUrl } from '../../core/files'
import { answer, refuse } from '../../core/http'
import { startReception } from '../cards'

/** What a browser would run from our own address is no picture and no voice. */
const MEDIA = /^(?:image\/(?!svg)|audio\/)/

answer(uploadMedia, async ({ file }) => {
  if (!(file instanceof Blob) || !MEDIA.test(file.type))
    refuse('不支持的文件类型')
  return { url: uploadUrl(await keepUpload(file, file.type)) }
})

answer(startReception, ({ customer }) => ({ target: { url: '/plapp-aicard/receive/index', p: { customer } } }))
