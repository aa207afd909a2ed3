import type { Stage } from '@/work/keptSounds/stageSounds'
import { toast } from '@/kit/feedback'
import { askPermission } from '@/kit/permissions'
import { BUSY } from '@/kit/sound/microphone'
import { manifest } from '@/pl-base/manifest'
import { logFailure } from '@/pl-base/utils/log'
import { discardRecording, recordStage } from '@/work/keptSounds/meetingSound'

/** A recorder that has not begun after so many ms never will. */
export const START_TIMEOUT_MS = 4000

/** False: nothing is recorded, for a reason that the user has heard. */
export async function beginRecording(stage: Stage): Promise<boolean> {
  // How long people think about the question does not count.
  if (await askPermission('microphone') !== 'granted') {
    toast({ title: `前往"${manifest.name}"权限管理中开启"麦克风"权限`, mask: true, duration: START_TIMEOUT_MS })
    return false
  }
  let isLate = false
  const begun = recordStage(stage).then(() => isLate && discardRecording())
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
    toast({ title: (error as Error).message === BUSY ? '麦克风正在使用中' : '开始录音失败', mask: true })
    return false
  }
}
