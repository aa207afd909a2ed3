import { expect, it, vi } from 'vitest'
import './background'

const handlers = vi.hoisted<Record<string, () => void>>(() => ({}))
const player = vi.hoisted(() => ({ paused: true, on: (event: string, fn: () => void) => handlers[event] = fn }))
vi.mock('./player', () => ({ createPlayer: () => player }))
const setPlaybackState = vi.hoisted(() => vi.fn())
vi.mock('@capgo/capacitor-media-session', () => ({
  MediaSession: { setMetadata: () => {}, setPositionState: () => {}, setActionHandler: () => {}, setPlaybackState },
}))

async function firePlayerEvent(event: string, ms = 100): Promise<void> {
  player.paused = event !== 'play'
  handlers[event]!()
  await vi.advanceTimersByTimeAsync(ms)
}

it('keeps the phone\'s media controls while one sound follows another', async () => {
  vi.useFakeTimers()
  await firePlayerEvent('play')
  await firePlayerEvent('ended')
  await firePlayerEvent('stop')
  await firePlayerEvent('play', 3000)
  await firePlayerEvent('ended', 3000)
  expect(setPlaybackState.mock.calls.map(([{ playbackState }]) => playbackState)).toEqual(['playing', 'playing', 'none'])
})
