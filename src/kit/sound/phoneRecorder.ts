import type { Plugin, PluginListenerHandle } from '@capacitor/core'
import type { LocalFile } from '../files'
import type { StartRecorder } from './recorder'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { CapacitorAudioRecorder as recorder, RecordingStatus } from '@capgo/capacitor-audio-recorder'
import { onAppShow } from '../app'
import { toFile } from '../files'
import { platform } from '../native'
import { saveRecording } from './keptRecordings'
import { readPhoneFile } from './phoneStore'
import { QUALITY } from './recorder'

/** The player's notice has the id 1. With the same id, one notice would replace the other. */
const NOTICE_ID = 2

/** Android lets the app record while the phone is locked only if a notice shows this all the time. */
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

/** The recorder names each file after the second in which it starts, in the phone's local time. */
const getStartTime = (name: string) => Date.parse(name.replace(/^\D+(....)(..)(..)-(..)(..)(..).*/, '$1-$2-$3T$4:$5:$6'))

/**
 * Saves a recording that started between these times and was cut off when the app ended. Android closes its file, which
 * stays in the recorder's cache. An iPhone does not close the file, so the recording is lost.
 */
export async function recoverRecording(saveAs: string, from: number, to: number) {
  const { files } = await Filesystem.readdir({ path: 'capacitor-audio-recorder', directory: Directory.Cache })
  const ended = files.find(({ name }) => getStartTime(name) > from - 1000 && getStartTime(name) <= to)
  if (!ended)
    return undefined
  // A file that was not closed has no length and cannot be played. Then this rejects.
  const { url, remove } = await read(ended.uri)
  const sound = new Audio(url)
  await new Promise((resolve, reject) => Object.assign(sound, { onloadedmetadata: resolve, onerror: reject })).finally(remove)
  const { name } = await saveRecording(`${saveAs}.m4a`, ended.uri)
  return { file: name, ms: Math.round(sound.duration * 1000) }
}

export const startRecorder: StartRecorder = async ({ finished, failed, paused }, { notice, saveAs }, running) => {
  const hideNotice = notice && platform === 'android' ? await showNotice(notice) : () => {}
  const listeners: PluginListenerHandle[] = []
  /** A phone call pauses the recorder of an iPhone. If the user declines the call, the recorder does not continue by itself. */
  const resume = async () => {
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
  const stopWatching = onAppShow(resume)
  const cleanUp = () => {
    stopWatching()
    listeners.forEach(handle => handle.remove())
    hideNotice()
  }
  const fail = (reason: unknown) => {
    cleanUp()
    failed(reason)
  }
  const stop = () => void recorder.stopRecording().catch(fail)

  listeners.push(
    await recorder.addListener('recordingStopped', ({ uri = '', duration }) => {
      cleanUp()
      finished(saveAs ? saveRecording(`${saveAs}.m4a`, uri) : read(uri), duration || undefined)
    }),
    // The sound that was recorded before the error may still be there: `stop` delivers it.
    await recorder.addListener('recordingError', stop),
    await interruptions.addListener('recordingInterruptionBegan', () => paused(true)),
    await interruptions.addListener('recordingInterruptionEnded', resume),
  )
  if (!running) {
    await recorder.startRecording(QUALITY).catch((reason) => {
      cleanUp()
      throw reason
    })
  }
  else {
    await resume()
  }
  return {
    stop,
    cancel: () => {
      cleanUp()
      recorder.cancelRecording()
    },
  }
}
