import { expect, it, vi } from 'vitest'
import { setSender } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { navigate } from '@/kit/pages'
import { openInSisterApp } from './sisterAppPages'

vi.mock('@/kit/feedback', () => ({ toast: vi.fn() }))
vi.mock('@/kit/pages', () => ({ navigate: vi.fn(), whileHere: (task: unknown) => task }))
vi.mock('@/pl-base/menus', () => ({ getCVNTab: () => ({ pagePath: '/tab' }) }))
vi.mock('@/pl-base/utils/storage', () => ({ getUserInfoSync: () => ({ id: '101', phone: '136', tenant: { id: '301' } }), getEstateInfoSync: () => ({ id: '501' }) }))

it('opens a customer in the sister app\'s tab only if that app knows the customer', async () => {
  setSender(async () => ({ code: '1', data: null }))
  await openInSisterApp('follow', 't7')
  expect([vi.mocked(toast).mock.lastCall, vi.mocked(navigate).mock.lastCall]).toEqual([['获取cusId失败'], undefined])

  setSender(async () => ({ code: '0', data: 'c7' }))
  await openInSisterApp('follow', 't7')
  expect(navigate).toHaveBeenCalledWith('/tab', expect.objectContaining({ cusId: 'c7', userId: '101', redirect: '/plapp-cvn/plappPage/pages/visitorFollowUp/index?oppId=t7' }))
})
