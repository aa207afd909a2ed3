import { expect, it, vi } from 'vitest'
import './background'

const heard = vi.hoisted<Record<string, () => void>>(() => ({}))
const player = vi.hoisted(() => ({ paused: true, on: (event: string, fn: () => void) => heard[event] = fn }))
vi.mock('./player', () => ({ createPlayer: () => player }))
const told = vi.hoisted(() => vi.fn())
vi.mock('@capgo/capacitor-media-session', () => ({
  MediaSession: { setMetadata: () => {}, setPositionState: () => {}, setActionHandler: () => {}, setPlaybackState: told },
}))

async function happen(event: string, ms = 100): Promise<void> {
  player.paused = event !== 'play'
  heard[event]!()
  await vi.advanceTimersByTimeAsync(ms)
}

it('leaves the phone its player while one sound follows another', async () => {
  vi.useFakeTimers()
  await happen('play')
  await happen('ended')
  await happen('stop')
  await happen('play', 3000)
  await happen('ended', 3000)
  expect(told.mock.calls.map(([{ playbackState }]) => playbackState)).toEqual(['playing', 'playing', 'none'])
})
