import type { Stage, StageSound } from './stageSounds'
import type { RecordOptions, Take } from '@/kit/sound/recorder'
import { shallowReactive, watch } from 'vue'
import { toast } from '@/kit/feedback'
import { keptRecording } from '@/kit/sound/keptRecordings'
import { record, resumeRecording } from '@/kit/sound/recorder'
import { isDoneElsewhere } from '@/kit/windows'
import { logFailure } from '@/pl-base/utils/log'
import { MIB, sliceFileUpload } from '@/pl-base/utils/sliceFile'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { forgetSound, rememberSound, stageSounds } from './stageSounds'

/** The meeting that the phone records. It outlives its page: who comes back finds it running, or kept. */
export const meetingSound = shallowReactive({ running: undefined as StageSound | undefined })

const LONGEST = 180 * 60
let take: Take | undefined

const nameOf = ({ id }: StageSound) => `meeting-${id}`

function optionsFor(sound: StageSound): RecordOptions {
  return {
    max: LONGEST,
    keep: true,
    keepAs: nameOf(sound),
    notice: '正在录音中,不要关闭应用',
    done: ({ file, ms }) => {
      rememberSound({ ...sound, file: file.name, seconds: Math.round(ms / 1000) })
      meetingSound.running = undefined
    },
    failed: (error) => {
      logFailure('meeting record', error)
      forgetSound(sound)
      meetingSound.running = undefined
      toast({ title: '录音已中断，未能保存', mask: true })
    },
  }
}

function goOn(sound: StageSound, begun: Take): void {
  take = begun
  meetingSound.running = rememberSound(sound)
}

/** Rejects like `record`. */
export async function recordStage(stage: Stage): Promise<void> {
  const sound: StageSound = { ...stage, id: String(Date.now()), userId: getUserInfoSync().id ?? '', startTime: Date.now() }
  const begun = await record(optionsFor(sound))
  goOn({ ...sound, startTime: Date.now() }, begun)
}

/** Resolves once what runs is kept, or lost. */
export async function endRecording(): Promise<void> {
  if (!meetingSound.running)
    return
  const ended = new Promise<void>((resolve) => {
    const stop = watch(() => meetingSound.running, running => running || resolve(stop()))
  })
  take?.stop()
  await ended
}

/** Nobody is to hear it. */
export function dropRecording(): void {
  const { running } = meetingSound
  if (!running)
    return
  take?.cancel()
  forgetSound(running)
  meetingSound.running = undefined
}

/** Gives the id of the stored file; nothing when it could not be sent, and then it waits for the next try. */
export async function sendSound(sound: StageSound): Promise<string | undefined> {
  if (sound.fileId)
    return sound.fileId
  const file = await keptRecording(sound.file!)
  if (!file)
    return void forgetSound(sound)
  const { data } = await sliceFileUpload({ file, fileSize: MIB })
  return data ? rememberSound({ ...sound, fileId: data.fileId }).fileId : undefined
}

/** The server has it. */
export async function clearSound(sound: StageSound): Promise<void> {
  forgetSound(sound)
  const file = await keptRecording(sound.file!)
  file?.remove()
}

/** After a new start of the app: takes over what the phone still records. */
export async function carryOnMeeting(): Promise<void> {
  for (const sound of stageSounds().filter(({ file }) => !file)) {
    const begun = await resumeRecording(Math.max(0, Date.now() - sound.startTime) / 1000, optionsFor(sound)).catch(error => logFailure('resume', error))
    if (begun)
      goOn(sound, begun)
    else if (await isDoneElsewhere(nameOf(sound)))
      continue
    else
      forgetSound(sound)
    toast({ title: begun ? '盘客录音仍在进行，请返回盘客继续' : '盘客录音已中断，未能保存', duration: 3000 })
  }
}
