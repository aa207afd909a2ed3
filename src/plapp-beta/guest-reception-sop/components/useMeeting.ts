import type { MeetingType } from '@/api/assessmentMeeting'
import type { DizevId, TavoId } from '@/api/customerDetail'
import { computed, reactive, ref, watch } from 'vue'
import { entryTypes, fetchDizevSopSubmitApi, fetchLastDizevSopApi, fetchSopDetailV2Api } from '@/api/assessmentMeeting'
import { succeeded, wasProcessed } from '@/api/endpoint'
import { toast, withLoading } from '@/kit/feedback'
import { onUnload, pageStack } from '@/kit/pages'
import { recording } from '@/kit/sound/recorder'
import { windowTexts } from '@/kit/storage'
import { customReport } from '@/pl-base/track'
import { discardRecording, endRecording, meetingSound, sendSound } from '@/work/keptSounds/meetingSound'
import { removeSound } from '@/work/keptSounds/sending'
import { findSound, isSameStage, stageSounds } from '@/work/keptSounds/stageSounds'
import { beginRecording } from './beginRecording'
import { useSeconds } from './useSeconds'

/** `id` is the customer's in the customer book; `stage` counts from 1. */
export interface MeetingQuery { id: TavoId, customerId: DizevId, visitId: string, stage?: string, type?: string, sopId?: string }

/** The stages of a meeting. The phone keeps the recording of a stage until the server has it. Until then, the stage stays open. */
export function useMeeting({ id: tavoId, visitId, stage, type, sopId = '' }: MeetingQuery) {
  const kind: MeetingType = type === String(entryTypes.recorded) ? entryTypes.recorded : entryTypes.timed
  const isRecorded = kind === entryTypes.recorded
  const timer = useSeconds()

  /** The page's address keeps the stage with which the meeting began. After a reload in the second stage, this window still knows the meeting. */
  const reloadKey = `meeting ${visitId} ${kind}`
  const reloadedId = windowTexts[reloadKey]

  const state = reactive({
    /** The index of the current stage, 0 or 1. 2: the page only shows the customer. -1: unknown. */
    step: reloadedId ? 1 : stage ? Number(stage) - 1 : -1,
    sopId: reloadedId ?? sopId,
    earlierSeconds: 0,
    ready: false,
  })
  const getCurrentStage = () => ({ tavoId, visitId, stage: state.step })
  const unsentSound = ref(isRecorded ? findSound(getCurrentStage()) : undefined)
  const isRunning = computed(() => meetingSound.running !== undefined && isSameStage(meetingSound.running, getCurrentStage()))
  // The recording may end by itself, for example when another app takes the microphone.
  watch(isRunning, now => now || (unsentSound.value = findSound(getCurrentStage())))
  const seconds = computed(() => {
    if (isRunning.value)
      return state.earlierSeconds + recording.seconds
    return state.earlierSeconds + (unsentSound.value ? Math.round((unsentSound.value.ms ?? 0) / 1000) : timer.seconds.value)
  })

  /** Deletes the phone's recording of a stage that is over or has not begun: the server has it, or it is from an earlier meeting. */
  function clearStage(stage: number): void {
    const left = isRecorded ? findSound({ ...getCurrentStage(), stage }) : undefined
    if (left)
      removeSound(stageSounds, left)
  }
  if (state.step === 1)
    clearStage(0)

  /** The page has closed, or the user has discarded the meeting. A recording that began now could not be ended any more. */
  let isClosed = false
  /** A notice may have closed this page, and the user has come back to the meeting on a new one. */
  const isOpenAgain = () => isClosed && pageStack().some(({ path, query }) => path.startsWith('/plapp-beta/guest-reception-sop') && query.visitId === visitId && query.type === type)
  /** When the user opened the meeting, or last asked for its next stage. That stage begins only after the upload, which stands still while the phone sleeps. */
  let askedAt = Date.now()
  const startRecording = async () => isRunning.value || await beginRecording(getCurrentStage(), askedAt, () => isClosed)

  /** Begins or continues the meeting at its current stage. False: it can't be recorded. */
  async function open(): Promise<boolean> {
    if (state.sopId) {
      const reply = await fetchSopDetailV2Api({ sopId: state.sopId })
      if (!succeeded(reply))
        return true
      state.earlierSeconds = Number(reply.data?.duration) || 0
    }
    state.ready = true
    if (state.step > 1)
      return true
    if (unsentSound.value) {
      // Otherwise the user would talk on, and believe that the phone records.
      toast({ title: '本阶段录音已结束，请点击继续', duration: 3000 })
      return true
    }
    return startStage()
  }

  async function startStage(): Promise<boolean> {
    if (isRecorded)
      return startRecording()
    timer.start()
    return true
  }

  /** The last report has failed, or the recording is from a page that has closed and may have reported it. */
  let hasFailed = Boolean(unsentSound.value)
  /** The server may have begun the meeting, and only its answer was lost. This finds the meeting's id; without it the app would begin a second one. False: the server didn't answer. */
  async function findStartedMeeting(): Promise<boolean> {
    const { data: last, ...reply } = await fetchLastDizevSopApi({ tavoId, type: kind })
    if (last?.stage === 1 && last.visitId === visitId)
      state.sopId = last.id
    return wasProcessed(reply)
  }

  async function reportStage(stage: number, fileId = '', duration = seconds.value): Promise<boolean> {
    const isNew = !state.sopId
    if (isNew && hasFailed && !await findStartedMeeting())
      return false
    const reply = await fetchDizevSopSubmitApi({
      ...state.sopId && { id: state.sopId },
      visitId,
      customerId: tavoId,
      type: kind,
      fileId,
      duration,
      stage,
    })
    hasFailed = !succeeded(reply)
    if (hasFailed)
      return false
    state.sopId = reply.data
    if (isNew)
      customReport('button_click', { button_title: '发起盘客', biz_id: state.sopId })
    return true
  }

  /** Returns the id of the stored recording. Undefined: the recording must be sent again, or was lost. */
  async function uploadRecording(): Promise<string | undefined> {
    await endRecording()
    const sound = unsentSound.value = findSound(getCurrentStage())
    const fileId = sound && await sendSound(sound)
    unsentSound.value = findSound(getCurrentStage())
    // The user may have closed the meeting during the upload. Then its recording is deleted, and the next meeting may already have a new one.
    if (unsentSound.value?.id !== sound?.id || isOpenAgain())
      return undefined
    if (!fileId && sound)
      toast('上传失败')
    return fileId
  }

  /** True once the server has the stage, with its recording. */
  async function finishStage(): Promise<boolean> {
    askedAt = Date.now()
    if (!state.ready) {
      await open()
      return false
    }
    if (isRecorded && !isRunning.value && !unsentSound.value) {
      if (await startRecording())
        toast('已重新开始录音')
      return false
    }
    const fileId = isRecorded ? await uploadRecording() : ''
    if (fileId === undefined || !await reportStage(state.step + 1, fileId))
      return false
    timer.stop()
    state.earlierSeconds = seconds.value
    timer.seconds.value = 0
    if (unsentSound.value && !isOpenAgain())
      removeSound(stageSounds, unsentSound.value)
    unsentSound.value = undefined
    return true
  }

  // When the page closes before the user has ended the stage or discarded the meeting, the recording ends and is kept. The user finds it when they come back.
  onUnload(() => {
    if (!isClosed && isRunning.value)
      endRecording()
    isClosed = true
    delete windowTexts[reloadKey]
  })

  return reactive({
    state,
    isRecorded,
    isRunning,
    isUploadPending: computed(() => Boolean(unsentSound.value) && !isRunning.value),
    seconds,
    open,
    finishStage: () => withLoading(finishStage, { mask: true }),
    nextStage: () => {
      state.step++
      windowTexts[reloadKey] = state.sopId
      clearStage(state.step)
      return startStage()
    },
    /** Searches need the meeting's id. A meeting that begins with its second stage has none yet, so its first stage is reported with 0 seconds. */
    ensureId: async () => state.sopId || await reportStage(1, '', 0) ? state.sopId : '',
    /** The user closes the meeting: its recording is deleted, whether it is still running or waits to be sent. */
    discard: () => {
      isClosed = true
      if (isRunning.value)
        discardRecording()
      if (unsentSound.value)
        removeSound(stageSounds, unsentSound.value)
    },
  })
}
