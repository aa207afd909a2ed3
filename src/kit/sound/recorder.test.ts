import type { StartTake } from './recorder'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { cancelRecording, record, recording, stopRecording } from './recorder'

const startTake = vi.fn<StartTake>()
vi.mock('./browserTake', () => ({ startTake: (...input: Parameters<StartTake>) => startTake(...input) }))
vi.mock('./player', () => ({ hush: () => {} }))
vi.mock('../pages', () => ({ beforeJump: () => {} }))
vi.mock('../permissions', () => ({ askPermission: async () => 'granted' }))

const file = { name: 'recording.webm' } as never
const done = vi.fn()
const cancel = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  startTake.mockImplementation(async finished => ({ stop: () => finished(file), cancel }))
})
afterEach(() => {
  vi.clearAllMocks()
})

it('ends by itself, and tells so once', async () => {
  await record({ max: 3, done })
  await vi.advanceTimersByTimeAsync(2000)
  expect(recording).toEqual({ running: true, seconds: 2 })
  await expect(record({ max: 3, done })).rejects.toThrow('busy')
  await vi.advanceTimersByTimeAsync(5000)
  stopRecording()
  expect(done.mock.calls).toEqual([[{ file, ms: 3000 }]])
  expect(recording.running).toBe(false)
})

it('records nothing for whoever lets go before the phone has agreed', async () => {
  const begun = record({ max: 3, done })
  stopRecording()
  await expect(begun).rejects.toThrow('given up')
  expect(cancel).toHaveBeenCalledOnce()
  await record({ max: 3, done })
  cancelRecording()
  await vi.advanceTimersByTimeAsync(5000)
  expect(done).not.toHaveBeenCalled()
})

it('frees the microphone after a refusal', async () => {
  startTake.mockRejectedValueOnce(new Error('refused'))
  await expect(record({ max: 3, done })).rejects.toThrow('refused')
  await record({ max: 3, done })
  cancelRecording()
})
