import type { CallIn, ChatType, Content, ImageInfo, Message, UserProfile } from '@/api/chat'
import type { LocalFile } from '@/kit/files'
import { reactive } from 'vue'
import { uploadMedia } from '@/api/chat'
import { succeeded } from '@/api/endpoint'
import { getImInfo, getImLoginedData } from '../utils/storage'
import { createMacId } from '../utils/tools'
import { call } from './client'

interface Address { to: string, conversationType?: ChatType }

/** Own messages that the server does not have yet. They stay until it does, whatever page is open. */
const outbox = new Map<string, { message: Message, upload?: () => Promise<void> }>()

function create({ to, conversationType = 'C2C' }: Address, content: Content, cloudCustomData = ''): Message {
  const { userID: from, nick, avatar } = getImLoginedData() as Partial<UserProfile>
  const message: Message = reactive({
    ...content,
    ID: `${from}-${Date.now()}-${createMacId()}`,
    conversationID: conversationType + to,
    conversationType,
    from: from ?? '',
    to,
    nick: nick ?? '',
    avatar: avatar ?? '',
    flow: 'out',
    time: Math.floor(Date.now() / 1000),
    status: 'unSend',
    cloudCustomData,
  })
  outbox.set(message.ID, { message })
  return message
}

export const createTextMessage = async ({ text, ...address }: Address & { text: string }) => create(address, { type: 'TextElem', payload: { text } })

/** `cloudCustomData`: the JSON text of whom the text mentions. */
export async function createTextAtMessage({ text, cloudCustomData, ...address }: Address & { text: string, cloudCustomData: string }) {
  return create({ conversationType: 'GROUP', ...address }, { type: 'TextElem', payload: { text } }, cloudCustomData)
}

/** A message whose file lies on this phone until it has been uploaded; a message that is sent again uploads it once. */
function createWithFile(address: Address, content: Content, file: LocalFile, placed: (url: string) => Content['payload']): Message {
  const message = create(address, content)
  const entry = outbox.get(message.ID)!
  entry.upload = async () => {
    const { url } = await uploadMedia({ file, onProgress: share => message.progress = share })
    message.payload = placed(url)
    entry.upload = undefined
    file.remove()
  }
  return message
}

async function sizeOf(url: string): Promise<ImageInfo> {
  const image = new Image()
  image.src = url
  await image.decode()
  return { url, width: image.naturalWidth, height: image.naturalHeight }
}

export async function createImageMessage({ file, ...address }: Address & { file: LocalFile }) {
  const picture = await sizeOf(file.url)
  const payload = (url: string) => ({ imageInfoArray: [{ ...picture, url }, { ...picture, url }] })
  return createWithFile(address, { type: 'ImageElem', payload: payload(file.url) }, file, payload)
}

export async function createAudioMessage({ file, ms, ...address }: Address & { file: LocalFile, ms: number }) {
  const payload = (url: string) => ({ url, second: Math.round(ms / 1000) })
  return createWithFile(address, { type: 'SoundElem', payload: payload(file.url) }, file, payload)
}

/** Sends a message, or sends it again; its `status` tells how that goes. */
export async function sendMessage(message: Message) {
  message.status = 'unSend'
  try {
    await outbox.get(message.ID)?.upload?.()
    const { ID, conversationID, cloudCustomData, type, payload } = message
    const reply = await call('sendMessage', { ID, conversationID, cloudCustomData, type, payload } as CallIn<'sendMessage'>)
    if (!succeeded(reply)) {
      message.status = 'fail'
      return reply
    }
    arrived(reply!.data)
    return { ...reply!, data: { message } }
  }
  catch (error) {
    message.status = 'fail'
    throw error
  }
}

/** True for an own message that was waiting here. */
function arrived(sent: Message): boolean {
  const own = outbox.get(sent.ID)
  if (own)
    Object.assign(own.message, sent)
  return outbox.delete(sent.ID)
}

/** An answer may have been lost with the network: the message then comes back among those missed. */
export const withoutOwn = (messages: Message[]) => messages.filter(message => !arrived(message))

/** The newest page ends with what has not been sent. */
export async function getMessageList({ conversationID, nextReqMessageID }: { conversationID: string, nextReqMessageID?: string }) {
  const reply = await call('getMessageList', { conversationID, nextReqMessageID })
  if (!nextReqMessageID && reply?.data) {
    const { messageList } = reply.data
    messageList.forEach(arrived)
    const unsent = [...outbox.values()].map(({ message }) => message)
    messageList.push(...unsent.filter(message => message.from === getImInfo().accId && message.conversationID === conversationID))
  }
  return reply
}

export const sendMessageReadReceipt = (messages: Message[] = []) => call('sendMessageReadReceipt', messages.map(({ ID, conversationID }) => ({ ID, conversationID })))
