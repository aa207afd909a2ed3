import type { Plugin, PluginListenerHandle } from '@capacitor/core'
import type { LocalFile } from '../files'
import type { StartTake } from './recorder'
import { CapacitorAudioRecorder as recorder, RecordingStatus } from '@capgo/capacitor-audio-recorder'
import { onAppShow } from '../app'
import { toFile } from '../files'
import { platform } from '../native'
import { keepRecording } from './keptRecordings'
import { readPhoneFile } from './phoneShelf'
import { QUALITY } from './recorder'

/** What plays has the first: its notice would take the place of this one. */
const NOTICE_ID = 2

/** Android records behind a locked screen only for a service that says so. */
async function showNotice(text: string): Promise<() => void> {
  const { ForegroundService, ServiceType } = await import('@capawesome-team/capacitor-android-foreground-service')
  await ForegroundService.startForegroundService({ id: NOTICE_ID, title: text, body: '', smallIcon: 'ic_stat_microphone', serviceType: ServiceType.Microphone })
  return () => ForegroundService.stopForegroundService()
}

export const isRunning = async () => (await recorder.getRecordingStatus()).status !== RecordingStatus.Inactive

/** The plugin sends more events than its types name. */
const interruptions = recorder as unknown as Plugin

async function read(uri: string): Promise<LocalFile> {
  return toFile(await readPhoneFile(uri), uri.split('/').pop()!)
}

export const startTake: StartTake = async ({ finished, failed, paused }, { notice, keepAs }, running) => {
  const hideNotice = notice && platform === 'android' ? await showNotice(notice) : () => {}
  const heard: PluginListenerHandle[] = []
  /** A phone call pauses the recorder of an iPhone, which does not go on by itself when the call was declined. */
  const goOn = async () => {
    try {
      if ((await recorder.getRecordingStatus()).status === RecordingStatus.Paused)
        await recorder.resumeRecording()
      paused(false)
    }
    catch (error) {
      paused(true)
      console.warn('recorder', error)
    }
  }
  const stopWatching = onAppShow(goOn)
  const letGo = () => {
    stopWatching()
    heard.forEach(handle => handle.remove())
    hideNotice()
  }
  const fail = (reason: unknown) => {
    letGo()
    failed(reason)
  }
  const stop = () => void recorder.stopRecording().catch(fail)

  heard.push(
    await recorder.addListener('recordingStopped', ({ uri = '', duration }) => {
      letGo()
      finished(keepAs ? keepRecording(`${keepAs}.m4a`, uri) : read(uri), duration || undefined)
    }),
    // What was taken until then may still be there: stopping gives it out.
    await recorder.addListener('recordingError', stop),
    await interruptions.addListener('recordingInterruptionBegan', () => paused(true)),
    await interruptions.addListener('recordingInterruptionEnded', goOn),
  )
  if (!running) {
    await recorder.startRecording(QUALITY).catch((reason) => {
      letGo()
      throw reason
    })
  }
  else {
    await goOn()
  }
  return {
    stop,
    cancel: () => {
      letGo()
      recorder.cancelRecording()
    },
  }
}
