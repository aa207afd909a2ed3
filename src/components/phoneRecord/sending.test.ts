import type { Conversation } from './conversations'
import { expect, it, vi } from 'vitest'
import { carryWith } from '@/api/endpoint'
import { appUploadApi } from '@/api/visitManager'
import { openAppStorage, setEstateInfoSync, setLoginInfoSync, setToken } from '@/pl-base/utils/storage'
import { conversations } from './conversations'
import { sendConversations, upload } from './sending'

const remove = vi.fn()
const sliceFileUpload = vi.hoisted(() => vi.fn())
vi.mock('@/pl-base/utils/sliceFile', () => ({ MIB: 1, sliceFileUpload }))
vi.mock('@/kit/sound/keptRecordings', () => ({ keptRecording: async () => ({ remove }) }))
vi.mock('@/kit/pages', () => ({ afterJump: () => {}, pageStack: () => [] }))
vi.mock('@/kit/feedback', () => ({ toast: () => {} }))
vi.stubGlobal('localStorage', Object.create({ setItem() {}, removeItem() {} }))
vi.stubGlobal('navigator', {})

function signIn(id: string, estateId = '504') {
  setLoginInfoSync({ userinfo: { id } } as never)
  setEstateInfoSync({ id: estateId })
}

it('sends a recording once, tells the server until it has heard, and gives it to nobody else and to no other project', async () => {
  await openAppStorage()
  setToken('known')
  signIn('101')
  conversations.remember({ id: '1', userId: '101', estateId: '501', file: 'talk.webm', ms: 9000, startTime: 0 } as Conversation)

  sliceFileUpload.mockResolvedValueOnce({ code: '7', msg: 'no' })
  await sendConversations()
  expect([upload.left, remove.mock.calls.length]).toEqual([1, 0])

  const told: unknown[] = []
  const talk = { fileId: 'f1', estateId: '501' }
  let isLost = true
  carryWith(async ({ url, input }) => {
    if (url === appUploadApi.path)
      told.push(input)
    return { code: isLost ? '-98' : '0', data: null }
  })
  sliceFileUpload.mockImplementationOnce(async () => {
    signIn('102')
    return { code: '0', data: { fileId: 'f1', uploadId: 'u1', previewUrl: '/f1' } }
  })
  await sendConversations()
  expect(told).toEqual([])

  signIn('101')
  await sendConversations()
  expect([told, upload.left, remove.mock.calls.length]).toMatchObject([[talk], 1, 0])
  isLost = false
  await Promise.all([sendConversations(), sendConversations()])
  expect([told, conversations.all(), remove.mock.calls.length]).toMatchObject([[talk, talk], [], 1])
  expect(sliceFileUpload).toHaveBeenCalledTimes(2)
})
