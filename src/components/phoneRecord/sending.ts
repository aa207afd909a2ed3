import type { Conversation } from './conversations'
import { reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { appUploadApi } from '@/api/visitManager'
import { toast } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'
import { fromDate } from '@/utils/date'
import { clearSound, keepSending, storeSound } from '../keptSounds/sending'
import { isOwn } from '../keptSounds/soundShelf'
import { conversations } from './conversations'

export const upload = reactive({
  running: false,
  /** In percent, of the one that is on its way. */
  arrived: 0,
  /** Recordings of the user signed in that have not arrived. */
  left: 0,
})

const waiting = () => conversations.all().filter(conversation => conversation.file && isOwn(conversation))

/** The server takes this form: no zeros lead. */
const timeText = (time: number) => fromDate(time, 'yyyy-MM-dd hh:mm:ss').replace(/\b0(\d)/g, '$1')

async function send(waiting: Conversation): Promise<void> {
  const conversation = await storeSound(conversations, waiting, share => upload.arrived = Math.floor(Number(share) * 100))
  // Whoever has signed in meanwhile must not come by it.
  if (!isOwn(conversation))
    throw new Error('its owner has left')
  const { estateId, tenantId, startTime, ms = 0, stored } = conversation
  const reply = await appUploadApi({ estateId, tenantId, recordTime: timeText(startTime), duration: ms, fileUrl: stored.previewUrl, ...stored })
  if (!succeeded(reply))
    throw reply
  await clearSound(conversations, conversation)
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
}

export const sendConversations = keepSending('send phone recordings', sendAll, () => upload.left = waiting().length)
