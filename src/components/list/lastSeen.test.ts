import { expect, it, vi } from 'vitest'
import { openAppStorage, setEstateInfoSync, setLoginInfoSync } from '@/pl-base/utils/storage'
import { lastSeen } from './lastSeen'

vi.stubGlobal('localStorage', Object.create({ setItem() {}, removeItem() {} }))

it('shows on one phone no user, and in no project, what another has seen there', async () => {
  await openAppStorage()
  function enter(phone: string, estateId: string) {
    setLoginInfoSync({ userinfo: { phone } } as never)
    setEstateInfoSync({ id: estateId })
    return lastSeen<string>('customers')
  }
  enter('13600002085', '501').keep('唐小曼')
  expect(enter('13600002104', '501').data).toBeUndefined()
  expect(enter('13600002085', '502').data).toBeUndefined()
  expect(enter('13600002085', '501').data).toBe('唐小曼')
})
