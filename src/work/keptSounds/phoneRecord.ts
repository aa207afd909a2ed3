import type { PhoneRecording } from './phoneRecordings'
import { reactive } from 'vue'
import { toast } from '@/kit/feedback'
import { defineOverlay } from '@/kit/overlays'
import { BUSY } from '@/kit/sound/microphone'
import { loadRecorder } from '@/kit/sound/recorder'
import { manifest } from '@/pl-base/manifest'
import { beforeSignOut } from '@/pl-base/session/leave'
import { logFailure } from '@/pl-base/utils/log'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { phoneRecordings } from './phoneRecordings'
import { sendPhoneRecordings, upload } from './phoneSending'
import { soundRecorder } from './soundRecorder'
import { belongsToUser } from './soundStore'

/** A conversation that the phone itself records. The recording goes on while the user opens other pages. */
export const phoneRecord = reactive({
  phase: 'idle' as 'idle' | 'preparing' | 'recording' | 'finishing',
  /** The open panel. While it is closed, a running recording or upload is shown as a small tag. */
  panel: '' as '' | 'recorder' | 'upload',
  /** What is being recorded. */
  current: undefined as PhoneRecording | undefined,
})

const panel = () => import('@/components/sound/PhoneRecord.vue')
const mountPanel = defineOverlay(panel)

/** Loads the recorder's code early, so that the user can record without a network later. */
export const fetchPhoneRecorder = () => void Promise.all([panel(), loadRecorder()]).catch(() => {})

export async function openPhoneRecorder(): Promise<void> {
  await mountPanel()
  phoneRecord.panel = 'recorder'
}

const recorder = soundRecorder('phone', phoneRecordings, {
  onStart: current => Object.assign(phoneRecord, { phase: 'recording', current }),
  onSaved: finish,
  onLost: () => {
    Object.assign(phoneRecord, { phase: 'idle', panel: '', current: undefined })
    showEndDialog('录音失败', '录音未能保存')
  },
})

export async function startPhoneRecord(): Promise<void> {
  const { name: userName = '' } = getUserInfoSync()
  const { id: estateId, tenantId } = getEstateInfoSync()
  phoneRecord.phase = 'preparing'
  try {
    await recorder.begin({ userName, estateId, tenantId })
  }
  catch (error) {
    logFailure('phone record', error)
    phoneRecord.phase = 'idle'
    const { message } = error as Error
    const reasons: Record<string, string> = { refused: `前往"${manifest.name}"权限管理中开启"麦克风"权限`, [BUSY]: '麦克风正在使用中，请稍后再试' }
    // "forever": the user has refused the microphone for good, and has already been shown the way to the settings.
    if (message !== 'forever')
      toast({ title: reasons[message] ?? '开始录音失败', mask: true })
  }
}

export function stopPhoneRecord(): Promise<void> {
  phoneRecord.phase = 'finishing'
  return recorder.stop()
}

/** Shows a dialog if a recording is lost, or has ended by itself, for example because the microphone failed. With the phone in a pocket, the user would miss a toast. */
async function showEndDialog(title: string, text: string): Promise<void> {
  const { confirm } = await import('@/components/popup/confirm')
  confirm({ title, text, cancelText: '', confirmText: '知道了' })
}

function finish(recording: PhoneRecording): void {
  const isFromUser = belongsToUser(recording)
  if (isFromUser && phoneRecord.phase === 'recording')
    showEndDialog('录音已自动结束', '已录制的部分将自动上传')
  Object.assign(phoneRecord, { phase: 'idle', panel: isFromUser ? 'upload' : '', current: undefined })
  if (isFromUser)
    sendPhoneRecordings()
  else
    toast({ title: `录音已保存，${recording.userName}登录后上传`, mask: true })
}

/** After a restart of the app: takes over a recording that the phone has continued, and shows how many recordings have not been uploaded. */
export async function resumePhoneRecord(): Promise<void> {
  await recorder.resume((outcome) => {
    if (outcome !== 'running')
      toast({ title: outcome === 'ended' ? '手机录音已自动结束，将自动上传' : '手机录音已中断，未能保存', duration: 3000 })
    if (outcome === 'ended')
      sendPhoneRecordings()
  })
  await mountPanel()
}

/**
 * Before the user signs out, their recording ends and is uploaded. If they don't want to wait, the rest is
 * uploaded after their next login. Returns false if the user has closed the dialog, and stays signed in.
 */
async function finishBeforeSignOut(): Promise<boolean> {
  if (phoneRecord.phase === 'recording' && belongsToUser(phoneRecord.current!))
    await stopPhoneRecord()
  const sent = sendPhoneRecordings()
  if (!upload.unsentCount)
    return true
  const { answer, confirm } = await import('@/components/popup/confirm')
  const leaves = await Promise.race([sent.then(() => true), confirm({ title: '正在上传手机录音', text: '上传完成后将自动退出登录', cancelText: '', confirmText: '稍后上传' })])
  answer(false)
  return leaves
}
beforeSignOut(finishBeforeSignOut)
