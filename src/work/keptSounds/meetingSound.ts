import type { Stage, StageSound } from './stageSounds'
import { shallowReactive } from 'vue'
import { toast } from '@/kit/feedback'
import { pageStack } from '@/kit/pages'
import { beforeSignOut } from '@/pl-base/session/leave'
import { logFailure } from '@/pl-base/utils/log'
import { keepSending, uploadSound } from './sending'
import { soundRecorder } from './soundRecorder'
import { belongsToUser } from './soundStore'
import { stageSounds } from './stageSounds'

/** The stage of an assessment meeting that the phone records now. The recording goes on when the user leaves the meeting's page. */
export const meetingSound = shallowReactive({ running: undefined as StageSound | undefined })

const recorder = soundRecorder('meeting', stageSounds, {
  onStart: sound => meetingSound.running = sound,
  onSaved: () => meetingSound.running = undefined,
  onLost: () => {
    meetingSound.running = undefined
    toast({ title: '录音已中断，未能保存', mask: true })
  },
})

/** Rejects like `record`. */
export const recordStage = (stage: Stage): Promise<void> => recorder.begin(stage)

/** Resolves once the running recording is stored on the phone, or lost. */
export const endRecording = async (): Promise<void> => meetingSound.running && recorder.stop()
// When the user signs out, the recording has to end: no page could end it afterwards.
beforeSignOut(endRecording)

export function discardRecording(): void {
  const { running } = meetingSound
  meetingSound.running = undefined
  if (running)
    recorder.discard(running)
}

const getUnsentSounds = () => stageSounds.all().filter(sound => sound.file && !sound.stored && belongsToUser(sound))

/** Uploads a recording and returns the id of its file. If the upload fails, returns undefined, and the app tries again later. */
export function sendSound(sound: StageSound): Promise<string | undefined> {
  return uploadSound(stageSounds, sound)
    .then(({ stored }) => stored.fileId, error => void logFailure('meeting record', error))
}

/** Uploads recordings in the background, so that the user need not wait for them in the meeting. */
keepSending('send meeting sounds', async () => {
  for (const sound of getUnsentSounds())
    await sendSound(sound)
}, () => getUnsentSounds().length)

/** After a restart of the app, the phone may still record a meeting whose page is no longer open. Only then may the user open the page again: a second page would start the meeting again. */
export function hasLostPage(tavoId: string): boolean {
  const isOpen = pageStack().some(({ path }) => path === '/plapp-beta/guest-reception-sop/index')
  return meetingSound.running?.tavoId === tavoId && !isOpen
}

const outcomeTexts = {
  running: '盘客录音仍在进行，请返回盘客继续',
  ended: '盘客录音已自动结束，请返回盘客继续',
  lost: '盘客录音已中断，未能保存',
}

/** After a restart of the app: takes over a recording that the phone has continued. */
export const resumeMeetingSound = () => recorder.resume(outcome => toast({ title: outcomeTexts[outcome], duration: 3000 }))
