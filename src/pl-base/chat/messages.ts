import type { CallIn, ChatType, Content, ImageInfo, Message, UserProfile } from '@/api/chat'
import type { LocalFile } from '@/kit/files'
import { uploadMedia } from '@/api/chat'
import { succeeded } from '@/api/endpoint'
import { getImLoginedData } from '../utils/chatStorage'
import { getImInfo } from '../utils/storage'
import { createMacId } from '../utils/tools'
import { call } from './client'
import { addToOutbox, fileOf, isUnsent, markFileUploaded, removeFromOutbox } from './outbox'

interface Address { to: string, conversationType?: ChatType }
interface More { cloudCustomData?: string, file?: LocalFile }

/** Until the file of a message has been uploaded, the chat shows the file from this phone. */
function create({ to, conversationType = 'C2C' }: Address, content: Content, { cloudCustomData = '', file }: More = {}): Message {
  const from = getImInfo().accId ?? ''
  const { nick, avatar } = getImLoginedData() as Partial<UserProfile>
  return addToOutbox({
    ...content,
    ID: `${from}-${Date.now()}-${createMacId()}`,
    conversationID: conversationType + to,
    conversationType,
    from,
    to,
    nick: nick ?? '',
    avatar: avatar ?? '',
    flow: 'out',
    time: Math.floor(Date.now() / 1000),
    status: 'unSend',
    cloudCustomData,
  }, file)
}

export const createTextMessage = async ({ text, ...address }: Address & { text: string }) => create(address, { type: 'TextElem', payload: { text } })

/** `cloudCustomData`: JSON with the people whom the text mentions. */
export async function createTextAtMessage({ text, cloudCustomData, ...address }: Address & { text: string, cloudCustomData: string }) {
  return create({ conversationType: 'GROUP', ...address }, { type: 'TextElem', payload: { text } }, { cloudCustomData })
}

async function sizeOf(url: string): Promise<ImageInfo> {
  const image = new Image()
  image.src = url
  await image.decode()
  return { url, width: image.naturalWidth, height: image.naturalHeight }
}

/** Rejects if the phone cannot show the file as a picture. */
export async function createImageMessage({ file, ...address }: Address & { file: LocalFile }) {
  const picture = await sizeOf(file.url)
  return create(address, { type: 'ImageElem', payload: { imageInfoArray: [picture, picture] } }, { file })
}

export async function createAudioMessage({ file, ms, ...address }: Address & { file: LocalFile, ms: number }) {
  return create(address, { type: 'SoundElem', payload: { url: file.url, second: Math.round(ms / 1000) } }, { file })
}

/** Uploads the file of a message before the message itself is sent. A message that is sent again does not upload it a second time. */
async function uploadFile(message: Message): Promise<void> {
  const file = fileOf(message)
  if (file)
    markFileUploaded(message, (await uploadMedia({ file, onProgress: share => message.progress = share })).url)
}

/** Sends a message, or sends it again; its `status` shows whether it has been sent. */
export async function sendMessage(message: Message) {
  message.status = 'unSend'
  try {
    await uploadFile(message)
    const { ID, conversationID, cloudCustomData, type, payload, from } = message
    // If another user has signed in during the upload, the message is not sent: it would go out in that user's name.
    const reply = from === getImInfo().accId
      ? await call('sendMessage', { ID, conversationID, cloudCustomData, type, payload } as CallIn<'sendMessage'>)
      : undefined
    if (!succeeded(reply)) {
      message.status = 'fail'
      return reply
    }
    removeFromOutbox(reply!.data)
    return { ...reply!, data: { message } }
  }
  catch (error) {
    // The server may have received the message all the same, and sent it back among the missed messages.
    if (isUnsent(message))
      message.status = 'fail'
    throw error
  }
}

/** Leaves out messages that are still in the outbox. The server sends one back among the missed messages if its answer to that message was lost. */
export const withoutUnsent = (messages: Message[]) => messages.filter(message => !removeFromOutbox(message))

export async function getMessageList({ conversationID, nextReqMessageID }: { conversationID: string, nextReqMessageID?: string }) {
  const reply = await call('getMessageList', { conversationID, nextReqMessageID })
  reply?.data?.messageList.forEach(removeFromOutbox)
  return reply
}

export function sendMessageReadReceipt(messages: Message[] = []) {
  return call('sendMessageReadReceipt', messages.map(({ ID, conversationID }) => ({ ID, conversationID })))
}
