import type { PluginListenerHandle } from '@capacitor/core'
import type { LocalFile } from '../files'
import type { StartTake } from './recorder'
import { CapacitorAudioRecorder as recorder, RecordingStatus } from '@capgo/capacitor-audio-recorder'
import { onAppShow } from '../app'
import { toFile } from '../files'
import { platform } from '../native'
import { keepRecording } from './keptRecordings'
import { readPhoneFile } from './phoneShelf'
import { QUALITY } from './recorder'

const NOTICE_ID = 1

/** Android records behind a locked screen only for a service that says so. */
async function showNotice(text: string): Promise<() => void> {
  const { ForegroundService, ServiceType } = await import('@capawesome-team/capacitor-android-foreground-service')
  await ForegroundService.startForegroundService({ id: NOTICE_ID, title: text, body: '', smallIcon: 'ic_stat_microphone', serviceType: ServiceType.Microphone })
  return () => ForegroundService.stopForegroundService()
}

export const isRunning = async () => (await recorder.getRecordingStatus()).status !== RecordingStatus.Inactive

/** A phone call pauses the recorder of an iPhone, which does not always go on by itself. */
async function goOn(): Promise<void> {
  if ((await recorder.getRecordingStatus()).status === RecordingStatus.Paused)
    await recorder.resumeRecording()
}

async function read(uri: string): Promise<LocalFile> {
  return toFile(await readPhoneFile(uri), uri.split('/').pop()!)
}

export const startTake: StartTake = async ({ finished, failed }, { notice, keepAs }, running) => {
  const hideNotice = notice && platform === 'android' ? await showNotice(notice) : () => {}
  const heard: PluginListenerHandle[] = []
  const stopWatching = onAppShow(() => void goOn().catch(error => console.warn('recorder', error)))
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
  )
  if (!running) {
    await recorder.startRecording(QUALITY).catch((reason) => {
      letGo()
      throw reason
    })
  }
  return {
    stop,
    cancel: () => {
      letGo()
      recorder.cancelRecording()
    },
  }
}
