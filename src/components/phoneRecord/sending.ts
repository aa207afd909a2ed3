import type { Conversation } from './conversations'
import { reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { appUploadApi } from '@/api/visitManager'
import { onAppShow } from '@/kit/app'
import { toast } from '@/kit/feedback'
import { onNetwork } from '@/kit/network'
import { afterJump } from '@/kit/pages'
import { keptRecording } from '@/kit/sound/keptRecordings'
import { oneWindow } from '@/kit/windows'
import { isInside } from '@/pl-base/session/waiting'
import { logFailure } from '@/pl-base/utils/log'
import { MIB, sliceFileUpload } from '@/pl-base/utils/sliceFile'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { fromDate } from '@/utils/date'
import { conversations, forget, isOwn, remember } from './conversations'

export const upload = reactive({
  running: false,
  /** In percent, of the one that is on its way. */
  arrived: 0,
  /** Recordings of the user signed in that have not arrived. */
  left: 0,
})

const waiting = () => conversations().filter(conversation => conversation.file && isOwn(conversation))
const count = () => void (upload.left = waiting().length)

/** The server takes this form: no zeros lead. */
const timeText = (time: number) => fromDate(time, 'yyyy-MM-dd hh:mm:ss').replace(/\b0(\d)/g, '$1')

/** Sent once, however often the server has to be told of it. */
async function store(conversation: Conversation): Promise<Conversation> {
  if (conversation.stored)
    return conversation
  const file = await keptRecording(conversation.file!)
  if (!file) {
    forget(conversation)
    throw new Error('the recording is gone')
  }
  const { data: stored } = await sliceFileUpload({ file, fileSize: MIB, retry: 4, stepCallback: share => upload.arrived = Math.floor(Number(share) * 100) })
  if (!stored)
    throw new Error('the recording was not sent')
  return remember({ ...conversation, stored })
}

async function send(waiting: Conversation): Promise<void> {
  const conversation = await store(waiting)
  // Whoever has signed in meanwhile must not come by it.
  if (!isOwn(conversation))
    throw new Error('its owner has left')
  const { estateId, tenantId, startTime, ms = 0, stored } = conversation
  const reply = await appUploadApi({ estateId, tenantId, recordTime: timeText(startTime), duration: ms, fileUrl: stored!.previewUrl, ...stored! })
  if (!succeeded(reply))
    throw reply
  forget(conversation)
  const file = await keptRecording(conversation.file!).catch(() => undefined)
  file?.remove()
}

async function sendAll(isAsked: boolean): Promise<void> {
  const tried = new Set<string>()
  let failed = false
  const next = () => waiting().find(({ id }) => !tried.has(id))
  for (let conversation = next(); conversation; conversation = next()) {
    tried.add(conversation.id)
    Object.assign(upload, { running: true, arrived: 0 })
    await send(conversation).catch((error) => {
      logFailure('phone record', error)
      failed = true
    })
  }
  if (upload.running && (isAsked || !failed))
    toast({ title: failed ? '上传失败' : '上传成功', mask: true })
  upload.running = false
  count()
}

/** How long a server that was away is left alone, in ms. */
const PAUSE = 5 * 60000
let sending: Promise<void> | undefined
let again: ReturnType<typeof setTimeout>

/** What cannot be sent now stays, and is tried again and again; nobody hears of that unless they asked for it. */
export function sendConversations(isAsked = true): Promise<void> {
  count()
  return sending ??= oneWindow('send phone recordings', () => sendAll(isAsked)).finally(() => {
    sending = undefined
    clearTimeout(again)
    if (upload.left)
      again = setTimeout(sendConversations, PAUSE, false)
  })
}

let lastUser = ''
afterJump(() => {
  const { id = '' } = isInside() ? getUserInfoSync() : {}
  if (id && id !== lastUser)
    sendConversations()
  lastUser = id
  count()
})
onNetwork(({ connected }) => connected && sendConversations(false))
onAppShow(() => void sendConversations(false))
