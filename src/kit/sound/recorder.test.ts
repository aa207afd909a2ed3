import type { RecorderListeners, StartRecorder } from './recorder'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { record, recording, resumeRecording } from './recorder'

const startRecorder = vi.fn<StartRecorder>()
const isRunning = vi.fn(async () => false)
let leavePage: (jump: { kind: string }) => void
vi.mock('./browserRecorder', () => ({ startRecorder: (...input: Parameters<StartRecorder>) => startRecorder(...input), isRunning: () => isRunning() }))
vi.mock('./player', () => ({ pausePlayback: () => {} }))
vi.mock('../pages', () => ({ beforeJump: (fn: typeof leavePage) => {
  leavePage = fn
  return () => {}
} }))
vi.mock('../permissions', () => ({ askPermission: async () => 'granted' }))

const file = { name: 'recording.webm' } as never
const done = vi.fn()
const failed = vi.fn()
const cancel = vi.fn()
let device: RecorderListeners

beforeEach(() => {
  vi.useFakeTimers()
  startRecorder.mockImplementation(async (listeners) => {
    device = listeners
    return { stop: () => listeners.finished(file), cancel }
  })
})
afterEach(() => {
  vi.clearAllMocks()
})

it('stops at the time limit, and only its own caller can stop it earlier', async () => {
  const activeRecording = await record({ maxSeconds: 3, done })
  await vi.advanceTimersByTimeAsync(2000)
  expect(recording).toEqual({ running: true, paused: false, seconds: 2 })
  await expect(record({ maxSeconds: 3, done })).rejects.toThrow('busy')
  expect(recording.running).toBe(true)
  await vi.advanceTimersByTimeAsync(5000)
  activeRecording.stop()
  expect(done.mock.calls).toEqual([[{ file, ms: 3000 }]])

  await record({ maxSeconds: 3, done })
  activeRecording.stop()
  activeRecording.cancel()
  expect(recording.running).toBe(true)
  device.finished(file)
})

it('measures the length correctly when the phone\'s clock is changed', async () => {
  const activeRecording = await record({ maxSeconds: 60, done })
  vi.setSystemTime(Date.now() + 4 * 3600000)
  await vi.advanceTimersByTimeAsync(1000)
  expect(recording).toMatchObject({ running: true, seconds: 1 })
  vi.setSystemTime(Date.now() - 9 * 3600000)
  await vi.advanceTimersByTimeAsync(1000)
  activeRecording.stop()
  await vi.advanceTimersByTimeAsync(0)
  expect(done.mock.calls).toEqual([[{ file, ms: 2000 }]])
})

it('does not count the time of a phone call', async () => {
  const activeRecording = await record({ maxSeconds: 4, done })
  await vi.advanceTimersByTimeAsync(1000)
  device.paused(true)
  await vi.advanceTimersByTimeAsync(60000)
  expect(recording).toEqual({ running: true, paused: true, seconds: 1 })
  device.paused(false)
  await vi.advanceTimersByTimeAsync(1000)
  device.paused(true)
  activeRecording.stop()
  await vi.advanceTimersByTimeAsync(0)
  expect(done.mock.calls).toEqual([[{ file, ms: 2000 }]])
  expect(recording.paused).toBe(false)
})

it('cancels a recording when its page closes, but not when another page opens', async () => {
  const begun = record({ maxSeconds: 3, done })
  leavePage({ kind: 'back' })
  await expect(begun).rejects.toThrow('given up')
  expect(cancel).toHaveBeenCalledOnce()
  await record({ maxSeconds: 3, done })
  leavePage({ kind: 'navigate' })
  expect(recording.running).toBe(true)
  leavePage({ kind: 'redirect' })
  expect(recording.running).toBe(false)
  expect(done).not.toHaveBeenCalled()
})

it('can record again after a refusal, and reports a failed recording', async () => {
  startRecorder.mockRejectedValueOnce(new Error('refused'))
  await expect(record({ maxSeconds: 3, done })).rejects.toThrow('refused')
  await record({ maxSeconds: 3, done, failed })
  device.failed('full')
  await record({ maxSeconds: 3, done, failed })
  device.finished(Promise.reject(new Error('unreadable')))
  await vi.advanceTimersByTimeAsync(0)
  expect(failed.mock.calls).toEqual([['full'], [new Error('unreadable')]])
  expect(done).not.toHaveBeenCalled()
})

it('continues a recording that went on while the app restarted', async () => {
  expect(await resumeRecording(5, { maxSeconds: 9, done })).toBeUndefined()
  isRunning.mockResolvedValueOnce(true)
  await resumeRecording(5, { maxSeconds: 9, done })
  await vi.advanceTimersByTimeAsync(1000)
  expect(recording.seconds).toBe(6)
  await vi.advanceTimersByTimeAsync(3000)
  expect(done.mock.calls).toEqual([[{ file, ms: 9000 }]])
})
