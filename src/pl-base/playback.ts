import { backgroundPlayer } from '@/kit/sound/background'
import { customReport } from './track'

/** The recording that is playing. For other sounds, `audioInfo` is empty, and their playback is not reported. */
export const playback = { audioInfo: {} as { id?: string, audioName?: string } }

/** Call this before a sound plays. `title` is shown on the lock screen. `audioInfo` is passed only for a recording. */
export function setNowPlaying(title: string, audioInfo: typeof playback.audioInfo = {}): void {
  playback.audioInfo = audioInfo
  backgroundPlayer.title = title
}

/** When playing began; 0 while nothing plays. */
let playStartTime = 0
/** The recording that has begun to play. When another one replaces it, `audioInfo` changes before this one stops. */
let started = playback.audioInfo

function report(button_title: string, more = {}): void {
  const { id, audioName } = started
  if (id)
    customReport('button_click', { audio_id: id, audio_name: audioName, button_title, ...more })
}

backgroundPlayer.title = '正在播放'
backgroundPlayer.on('play', () => {
  playStartTime = Date.now()
  started = playback.audioInfo
  report('录音详情:开始播放录音')
})

const endings = { pause: '录音详情:暂停播放录音', stop: '录音详情:停止播放录音', ended: '录音详情:结束播放录音' } as const

for (const [event, title] of Object.entries(endings) as [keyof typeof endings, string][]) {
  backgroundPlayer.on(event, () => {
    if (!playStartTime)
      return
    report(title, { record_play_duration: Math.trunc((Date.now() - playStartTime) / 1000) })
    playStartTime = 0
  })
}

export { backgroundPlayer }
