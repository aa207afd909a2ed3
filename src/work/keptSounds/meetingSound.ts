import type { Stage, StageSound } from './stageSounds'
import { shallowReactive } from 'vue'
import { toast } from '@/kit/feedback'
import { pageStack } from '@/kit/pages'
import { beforeSignOut } from '@/pl-base/session/leave'
import { logFailure } from '@/pl-base/utils/log'
import { keepSending, storeSound } from './sending'
import { soundRecorder } from './soundRecorder'
import { isOwn } from './soundShelf'
import { stageSounds } from './stageSounds'

/** The meeting that the phone records. It outlives its page: who comes back finds it running, or kept. */
export const meetingSound = shallowReactive({ running: undefined as StageSound | undefined })

const recorder = soundRecorder('meeting', stageSounds, {
  begun: sound => meetingSound.running = sound,
  kept: () => meetingSound.running = undefined,
  lost: () => {
    meetingSound.running = undefined
    toast({ title: '录音已中断，未能保存', mask: true })
  },
})

/** Rejects like `record`. */
export const recordStage = (stage: Stage): Promise<void> => recorder.begin(stage)

/** Resolves once what runs is kept, or lost. */
export const endRecording = async (): Promise<void> => meetingSound.running && recorder.stop()
// Its page may be lost, and nobody else could end it.
beforeSignOut(endRecording)

/** Nobody is to hear it. */
export function dropRecording(): void {
  const { running } = meetingSound
  meetingSound.running = undefined
  if (running)
    recorder.drop(running)
}

const unsent = () => stageSounds.all().filter(sound => sound.file && !sound.stored && isOwn(sound))

/** Gives the id of the stored file; nothing when it could not be sent, and then it waits for the next try. */
export function sendSound(sound: StageSound): Promise<string | undefined> {
  return storeSound(stageSounds, sound)
    .then(({ stored }) => stored.fileId, error => void logFailure('meeting record', error))
}

/** Whoever returns to their meeting finds its sound sent already. */
keepSending('send meeting sounds', async () => {
  for (const sound of unsent())
    await sendSound(sound)
}, () => unsent().length)

/** After a new start of the app a customer's meeting may go on without its page. Where that still stands, a second one would begin the meeting anew. */
export function hasLostPage(tavoId: string): boolean {
  const isOpen = pageStack().some(({ path }) => path === '/plapp-beta/guest-reception-sop/index')
  return meetingSound.running?.tavoId === tavoId && !isOpen
}

const fates = {
  running: '盘客录音仍在进行，请返回盘客继续',
  ended: '盘客录音已自动结束，请返回盘客继续',
  lost: '盘客录音已中断，未能保存',
}

/** After a new start of the app: takes over what the phone still records. */
export const carryOnMeeting = () => recorder.carryOn(fate => toast({ title: fates[fate], duration: 3000 }))
