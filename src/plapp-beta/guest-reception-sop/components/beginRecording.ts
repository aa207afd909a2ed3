import type { Stage } from '@/work/keptSounds/stageSounds'
import { waitForUser } from '@/kit/app'
import { toast } from '@/kit/feedback'
import { isNative } from '@/kit/native'
import { askPermission } from '@/kit/permissions'
import { BUSY } from '@/kit/sound/microphone'
import { manifest } from '@/pl-base/manifest'
import { logFailure } from '@/pl-base/utils/log'
import { discardRecording, recordStage } from '@/work/keptSounds/meetingSound'

/** If the recorder has not started after this many ms, the attempt counts as failed. */
export const START_TIMEOUT_MS = 4000

/** After this many ms, a user who comes back to the phone hardly expects it to begin to record. */
const MAX_ABSENCE_MS = 10 * 60000

/** `askedAt`: when the user asked for the recording. Returns false if nothing is recorded. A toast has then told the user why, unless the meeting was closed meanwhile. */
export async function beginRecording(stage: Stage, askedAt: number, isClosed: () => boolean): Promise<boolean> {
  // Phones let no app begin to record in the background. The user may have locked the phone while the first stage was being uploaded.
  if (isNative)
    await waitForUser()
  if (Date.now() - askedAt > MAX_ABSENCE_MS) {
    toast({ title: '录音未开始，请点击继续', duration: 3000 })
    return false
  }
  // The time that the user takes to answer the question does not count.
  if (await askPermission('microphone') !== 'granted') {
    toast({ title: `前往"${manifest.name}"权限管理中开启"麦克风"权限`, mask: true, duration: START_TIMEOUT_MS })
    return false
  }
  if (isClosed())
    return false
  let isLate = false
  const begun = recordStage(stage).then(() => (isLate || isClosed()) && discardRecording())
  const waited = new Promise<never>((_, reject) => setTimeout(() => {
    isLate = true
    reject(new Error('late'))
  }, START_TIMEOUT_MS))
  try {
    await Promise.race([begun, waited])
    return true
  }
  catch (error) {
    logFailure('meeting record', error)
    toast({ title: (error as Error).message === BUSY ? '麦克风正在使用中，请稍后再试' : '开始录音失败', mask: true })
    return false
  }
}
