import { expect, it, vi } from 'vitest'
import { customReport } from './track'

const heard: Record<string, () => void> = {}
vi.mock('@/kit/sound/background', () => ({ backgroundPlayer: { on: (event: string, fn: () => void) => heard[event] = fn } }))
vi.mock('./track', () => ({ customReport: vi.fn() }))

it('reports the start and the end of playback once, with the seconds played', async () => {
  vi.useFakeTimers()
  const { playback } = await import('./playback')
  playback.audioInfo = { id: '2001', audioName: '首访接待' }
  heard.pause!()
  heard.play!()
  vi.advanceTimersByTime(2900)
  // The user starts another recording.
  playback.audioInfo = { id: '2002', audioName: '复访接待' }
  heard.ended!()
  heard.stop!()
  const recording = { audio_id: '2001', audio_name: '首访接待' }
  expect(vi.mocked(customReport).mock.calls).toEqual([
    ['button_click', { ...recording, button_title: '录音详情:开始播放录音' }],
    ['button_click', { ...recording, button_title: '录音详情:结束播放录音', record_play_duration: 2 }],
  ])
})
