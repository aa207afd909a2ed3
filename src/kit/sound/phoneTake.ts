import type { StartTake } from './recorder'
import { Capacitor } from '@capacitor/core'
import { CapacitorAudioRecorder as recorder } from '@capgo/capacitor-audio-recorder'
import { platform } from '../native'
import { download } from '../network'

const NOTICE_ID = 1

/** Android records behind a locked screen only for a service that says so. */
async function showNotice(text: string): Promise<() => void> {
  const { ForegroundService, ServiceType } = await import('@capawesome-team/capacitor-android-foreground-service')
  await ForegroundService.startForegroundService({ id: NOTICE_ID, title: text, body: '', smallIcon: 'ic_stat_microphone', serviceType: ServiceType.Microphone })
  return () => ForegroundService.stopForegroundService()
}

export const startTake: StartTake = async (finished, notice) => {
  const hideNotice = notice && platform === 'android' ? await showNotice(notice) : () => {}
  const letGo = () => {
    recorder.removeAllListeners()
    hideNotice()
  }
  await recorder.addListener('recordingStopped', ({ uri }) => {
    letGo()
    finished(download(Capacitor.convertFileSrc(uri!)))
  })
  await recorder.startRecording()
  return {
    stop: () => void recorder.stopRecording(),
    cancel: () => {
      letGo()
      recorder.cancelRecording()
    },
  }
}
