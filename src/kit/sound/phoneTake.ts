import type { Plugin, PluginListenerHandle } from '@capacitor/core'
import type { LocalFile } from '../files'
import type { StartTake } from './recorder'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { CapacitorAudioRecorder as recorder, RecordingStatus } from '@capgo/capacitor-audio-recorder'
import { onAppShow } from '../app'
import { toFile } from '../files'
import { platform } from '../native'
import { keepRecording } from './keptRecordings'
import { readPhoneFile } from './phoneShelf'
import { QUALITY } from './recorder'

/** The notice of the player has the number 1. With the same number it would replace this one. */
const NOTICE_ID = 2

/** Android lets the app record while the phone is locked only if a notice says so all the time. */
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

/** The recorder names its files for the second in which they begin, by the phone's own clock. */
const startOf = (name: string) => Date.parse(name.replace(/^\D+(....)(..)(..)-(..)(..)(..).*/, '$1-$2-$3T$4:$5:$6'))

/**
 * Keeps what began between these times and ended with the app: Android closes such a file,
 * and the recorder leaves it in its cache. On an iPhone it is not closed, and lost.
 */
export async function keepEnded(keepAs: string, from: number, to: number) {
  const { files } = await Filesystem.readdir({ path: 'capacitor-audio-recorder', directory: Directory.Cache })
  const ended = files.find(({ name }) => startOf(name) > from - 1000 && startOf(name) <= to)
  if (!ended)
    return undefined
  // A file that was not closed has no length and cannot be played. Then this rejects.
  const { url, remove } = await read(ended.uri)
  const sound = new Audio(url)
  await new Promise((resolve, reject) => Object.assign(sound, { onloadedmetadata: resolve, onerror: reject })).finally(remove)
  const { name } = await keepRecording(`${keepAs}.m4a`, ended.uri)
  return { file: name, ms: Math.round(sound.duration * 1000) }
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
    // The sound that was recorded before the error may still be there: `stop` delivers it.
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
