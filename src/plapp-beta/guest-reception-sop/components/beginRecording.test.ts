import { expect, it, vi } from 'vitest'
import { recordStage } from '@/work/keptSounds/meetingSound'
import { beginRecording } from './beginRecording'

const phone = vi.hoisted(() => ({ unlock: () => {} }))
vi.mock('@/kit/native', () => ({ isNative: true }))
vi.mock('@/kit/app', () => ({ waitForUser: () => new Promise<void>(resolve => phone.unlock = resolve) }))
vi.mock('@/kit/feedback', () => ({ toast: () => {} }))
vi.mock('@/kit/permissions', () => ({ askPermission: async () => 'granted' }))
vi.mock('@/work/keptSounds/meetingSound', () => ({ recordStage: vi.fn(async () => {}) }))

it('begins to record only when the user has unlocked the phone', async () => {
  const begun = beginRecording({ tavoId: '1', visitId: '2', stage: 1 }, Date.now(), () => false)
  await new Promise(resolve => setTimeout(resolve))
  expect(recordStage).not.toHaveBeenCalled()
  phone.unlock()
  expect(await begun).toBe(true)
  expect(recordStage).toHaveBeenCalledOnce()
})

it('does not begin to record when the user comes back hours later', async () => {
  vi.mocked(recordStage).mockClear()
  const begun = beginRecording({ tavoId: '1', visitId: '2', stage: 1 }, Date.now() - 5 * 3600000, () => false)
  phone.unlock()
  expect(await begun).toBe(false)
  expect(recordStage).not.toHaveBeenCalled()
})
