import type { Conversation } from './conversations'
import type { Take } from '@/kit/sound/recorder'
import { reactive, watch } from 'vue'
import { toast } from '@/kit/feedback'
import { overlay } from '@/kit/overlays'
import { BUSY } from '@/kit/sound/microphone'
import { record, resumeRecording } from '@/kit/sound/recorder'
import { isDoneElsewhere } from '@/kit/windows'
import { manifest } from '@/pl-base/manifest'
import { beforeSignOut } from '@/pl-base/session/leave'
import { logFailure } from '@/pl-base/utils/log'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { conversations, forget, isOwn, remember } from './conversations'
import { sendConversations, upload } from './sending'

/** A conversation recorded with the phone's own microphone, wherever in the app the user goes meanwhile. */
export const phoneRecord = reactive({
  phase: 'idle' as 'idle' | 'preparing' | 'recording' | 'finishing',
  /** Which panel is open; folded away, a recording or an upload still shows as a small tag. */
  panel: '' as '' | 'recorder' | 'upload',
  /** What is being recorded. */
  current: undefined as Conversation | undefined,
})

const LONGEST = 180 * 60

const placePanel = overlay(() => import('./PhoneRecord.vue'))
let take: Take | undefined

export async function openPhoneRecorder(): Promise<void> {
  await placePanel()
  phoneRecord.panel = 'recorder'
}

const nameOf = ({ id }: Conversation) => `phone-${id}`

function optionsFor(conversation: Conversation): Parameters<typeof record>[0] {
  return {
    max: LONGEST,
    keep: true,
    keepAs: nameOf(conversation),
    notice: '正在录音中,不要关闭应用',
    done: ({ file, ms }) => finish({ ...conversation, file: file.name, ms }),
    failed: (error) => {
      logFailure('phone record', error)
      forget(conversation)
      Object.assign(phoneRecord, { phase: 'idle', panel: '', current: undefined })
      toast({ title: '录音失败，未能保存', mask: true })
    },
  }
}

function goOn(conversation: Conversation, begun: Take): void {
  take = begun
  remember(conversation)
  Object.assign(phoneRecord, { phase: 'recording', current: conversation })
}

export async function startPhoneRecord(): Promise<void> {
  const { id: userId = '', name: userName = '' } = getUserInfoSync()
  const { id: estateId, tenantId } = getEstateInfoSync()
  const conversation = { id: String(Date.now()), userId, userName, estateId, tenantId, startTime: Date.now() }
  phoneRecord.phase = 'preparing'
  try {
    const begun = await record(optionsFor(conversation))
    conversation.startTime = Date.now()
    goOn(conversation, begun)
  }
  catch (error) {
    logFailure('phone record', error)
    phoneRecord.phase = 'idle'
    const { message } = error as Error
    const reasons: Record<string, string> = { refused: `前往"${manifest.name}"权限管理中开启"麦克风"权限`, [BUSY]: '麦克风正在使用中' }
    // After a refusal for good the user has been shown the way to the settings.
    if (message !== 'forever')
      toast({ title: reasons[message] ?? '开始录音失败', mask: true })
  }
}

export function stopPhoneRecord(): void {
  phoneRecord.phase = 'finishing'
  take?.stop()
}

function finish(conversation: Conversation): void {
  remember(conversation)
  const own = isOwn(conversation)
  Object.assign(phoneRecord, { phase: 'idle', panel: own ? 'upload' : '', current: undefined })
  if (own)
    sendConversations()
  else
    toast({ title: `录音已保存，${conversation.userName}登录后上传`, mask: true })
}

/** After a new start of the app: takes over what the phone still records, and shows what has not been uploaded. */
export async function carryOn(): Promise<void> {
  const running = conversations().find(({ file }) => !file)
  if (running) {
    const begun = await resumeRecording(Math.max(0, Date.now() - running.startTime) / 1000, optionsFor(running)).catch(error => logFailure('resume', error))
    if (begun) {
      goOn(running, begun)
    }
    else if (!await isDoneElsewhere(nameOf(running))) {
      forget(running)
      toast({ title: '手机录音已中断，未能保存', duration: 3000 })
    }
  }
  await placePanel()
}

/** Whoever signs out on purpose takes nothing of theirs along half done; what takes too long waits for their return. */
async function finishBeforeSignOut(): Promise<void> {
  if (phoneRecord.phase === 'recording' && isOwn(phoneRecord.current!)) {
    const ended = new Promise<void>((resolve) => {
      const stop = watch(() => phoneRecord.phase, phase => phase === 'idle' && resolve(stop()))
    })
    stopPhoneRecord()
    await ended
  }
  const sent = sendConversations()
  if (!upload.left)
    return
  const { answer, confirm } = await import('../popup/confirm')
  await Promise.race([sent, confirm({ title: '正在上传手机录音', text: '上传完成后退出登录', cancelText: '', confirmText: '稍后上传' })])
  answer(false)
}
beforeSignOut(finishBeforeSignOut)
