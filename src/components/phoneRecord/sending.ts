import type { Conversation } from './conversations'
import { reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { appUploadApi } from '@/api/visitManager'
import { toast } from '@/kit/feedback'
import { onNetwork } from '@/kit/network'
import { afterJump } from '@/kit/pages'
import { keptRecording } from '@/kit/sound/keptRecordings'
import { isInside } from '@/pl-base/session/waiting'
import { MIB, sliceFileUpload } from '@/pl-base/utils/sliceFile'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { fromDate } from '@/utils/date'
import { conversations, forget, isOwn } from './conversations'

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

async function send(conversation: Conversation): Promise<boolean> {
  const file = await keptRecording(conversation.file!)
  if (!file) {
    forget(conversation)
    return false
  }
  const { data: stored } = await sliceFileUpload({ file, fileSize: MIB, retry: 4, stepCallback: share => upload.arrived = Math.floor(Number(share) * 100) })
  // Whoever has signed in meanwhile must not come by it.
  if (!stored || !isOwn(conversation))
    return false
  const { estateId, tenantId, startTime, ms = 0 } = conversation
  const taken = succeeded(await appUploadApi({ estateId, tenantId, recordTime: timeText(startTime), duration: ms, fileUrl: stored.previewUrl, ...stored }))
  if (taken) {
    forget(conversation)
    file.remove()
  }
  return taken
}

async function sendAll(): Promise<void> {
  const tried = new Set<string>()
  let failed = false
  const next = () => waiting().find(({ id }) => !tried.has(id))
  for (let conversation = next(); conversation; conversation = next()) {
    tried.add(conversation.id)
    Object.assign(upload, { running: true, arrived: 0 })
    failed = !await send(conversation).catch(() => false) || failed
  }
  if (upload.running)
    toast({ title: failed ? '上传失败' : '上传成功', mask: true })
  upload.running = false
  count()
}

let sending: Promise<void> | undefined

/** What cannot be sent now stays, and is sent when its owner asks, when the network returns and after the next start. */
export function sendConversations(): Promise<void> {
  count()
  return sending ??= sendAll().finally(() => sending = undefined)
}

let lastUser = ''
afterJump(() => {
  const { id = '' } = isInside() ? getUserInfoSync() : {}
  if (id && id !== lastUser)
    sendConversations()
  lastUser = id
  count()
})
onNetwork(({ connected }) => connected && sendConversations())
