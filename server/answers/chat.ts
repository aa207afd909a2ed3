import { Buffer } from 'node:buffer'
import { uploadMedia } from '@/api/chat'
import { uploads, uploadUrl } from '../files'
import { answer, newId, refuse } from '../http'
import { startReception } from '../world/cards'

/** What a browser would run from our own address is no picture and no voice. */
const MEDIA = /^(?:image\/(?!svg)|audio\/)/

answer(uploadMedia, async ({ file }) => {
  if (!(file instanceof Blob) || !MEDIA.test(file.type))
    refuse('不支持的文件类型')
  const id = newId()
  uploads.set(id, { type: file.type, body: Buffer.from(await file.arrayBuffer()) })
  return { url: uploadUrl(id) }
})

answer(startReception, ({ customer }) => ({ target: { url: '/plapp-aicard/receive/index', p: { customer } } }))
