import type { PhoneRecording } from './phoneRecordings'
import { beforeEach, expect, it, vi } from 'vitest'
import { appUploadApi } from '@/api/audio'
import { setSender } from '@/api/endpoint'
import { openAppStorage, setEstateInfoSync, setLoginInfoSync, setToken } from '@/pl-base/utils/storage'
import { phoneRecordings } from './phoneRecordings'
import { sendPhoneRecordings, upload } from './phoneSending'

const remove = vi.fn()
const sliceFileUpload = vi.hoisted(() => vi.fn())
vi.mock('@/pl-base/utils/sliceFile', () => ({ MIB: 1, sliceFileUpload }))
vi.mock('@/kit/sound/keptRecordings', () => ({ readSavedRecording: async () => ({ remove }) }))
const appShows = vi.hoisted(() => [] as (() => void)[])
vi.mock('@/kit/app', () => ({ onAppShow: (deed: () => void) => appShows.push(deed), onAppHide: () => {} }))
const afterJumps = vi.hoisted(() => [] as (() => void)[])
vi.mock('@/kit/pages', () => ({ afterJump: (deed: () => void) => afterJumps.push(deed), pageStack: () => [{ path: '/home' }] }))
vi.mock('@/kit/feedback', () => ({ toast: () => {} }))
vi.stubGlobal('localStorage', Object.create({ setItem() {}, removeItem() {} }))
vi.stubGlobal('navigator', {})

await openAppStorage()
beforeEach(() => {
  vi.useRealTimers()
  phoneRecordings.all().forEach(phoneRecordings.remove)
  setToken('known')
})

const jump = () => afterJumps.forEach(deed => deed())

function signIn(id: string, estateId = '504') {
  setLoginInfoSync({ userinfo: { id } } as never)
  setEstateInfoSync({ id: estateId })
}

it('uploads a recording once, and reports it for its owner until the server confirms', async () => {
  signIn('101')
  vi.clearAllMocks()
  phoneRecordings.save({ id: '1', userId: '101', estateId: '501', file: 'talk.webm', ms: 9000, startTime: 0 } as PhoneRecording)

  sliceFileUpload.mockResolvedValueOnce({ code: '-98', msg: '网络错误', data: { message: '网络错误' } })
  await sendPhoneRecordings()
  expect([upload.unsentCount, remove.mock.calls.length]).toEqual([1, 0])

  const told: unknown[] = []
  const talk = { fileId: 'f1', estateId: '501' }
  let isLost = true
  setSender(async ({ url, input }) => {
    if (url === appUploadApi.path)
      told.push(input)
    return { code: isLost ? '-98' : '0', data: null }
  })
  sliceFileUpload.mockImplementationOnce(async () => {
    signIn('102')
    return { code: '0', data: { fileId: 'f1', uploadId: 'u1', previewUrl: '/f1' } }
  })
  await sendPhoneRecordings()
  expect(told).toEqual([])

  signIn('101')
  await sendPhoneRecordings()
  expect([told, upload.unsentCount, remove.mock.calls.length]).toMatchObject([[talk], 1, 0])
  isLost = false
  await Promise.all([sendPhoneRecordings(), sendPhoneRecordings()])
  expect([told, phoneRecordings.all(), remove.mock.calls.length]).toMatchObject([[talk, talk], [], 1])
  expect(sliceFileUpload).toHaveBeenCalledTimes(2)
})

it('sends remaining recordings when their owner signs in again', async () => {
  setSender(async () => ({ code: '0', data: null }))
  signIn('101')
  jump()
  await sendPhoneRecordings()
  phoneRecordings.save({ id: '2', userId: '101', estateId: '501', file: 'talk.webm', ms: 9000, startTime: 0 } as PhoneRecording)
  setToken('')
  jump()
  sliceFileUpload.mockResolvedValueOnce({ code: '0', data: { fileId: 'f2', uploadId: 'u2', previewUrl: '/f2' } })
  setToken('new')
  jump()
  await vi.waitUntil(() => !phoneRecordings.all().length)
})

it('uploads a recording less and less often if the server refuses it', async () => {
  vi.useFakeTimers()
  signIn('101')
  sliceFileUpload.mockReset().mockResolvedValue({ code: '1', msg: '文件过大' })
  phoneRecordings.save({ id: '3', userId: '101', estateId: '501', file: 'talk.webm', ms: 9000, startTime: 0 } as PhoneRecording)
  for (let hour = 0; hour < 10; hour++) {
    appShows.forEach(deed => deed())
    await vi.advanceTimersByTimeAsync(3600000)
  }
  expect(sliceFileUpload.mock.calls.length).toBeLessThan(20)

  // After a new recording, the pauses begin anew.
  sliceFileUpload.mockClear()
  sendPhoneRecordings()
  await vi.advanceTimersByTimeAsync(6 * 60000)
  expect(sliceFileUpload).toHaveBeenCalledTimes(2)
})
