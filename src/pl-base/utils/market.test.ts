import { beforeEach, expect, it, vi } from 'vitest'
import { launchApp, openUrl, system } from '@/kit/device'
import { gotoMarket } from './market'

vi.mock('@/kit/device', () => ({ system: {}, launchApp: vi.fn(async () => true), openUrl: vi.fn(async () => true) }))
beforeEach(() => void vi.clearAllMocks())

const app = { iosAppStoreId: '42', androidPkgName: 'com.a' }
it.each([
  ['an iPhone', { platform: 'ios', brand: 'Apple' }, true, ['itms-apps://itunes.apple.com/cn/app/id42'], []],
  ['a phone whose maker has an app store', { platform: 'android', brand: 'HUAWEI' }, true, ['appmarket://details?id=com.a'], []],
  ['a phone whose app store was removed', { platform: 'android', brand: 'vivo' }, false, ['vivomarket://details?id=com.a'], [expect.stringMatching(/^https:.*com\.a$/)]],
  ['any other phone', { platform: 'android', brand: 'Nokia' }, true, [], [expect.stringMatching(/^https:.*com\.a$/)]],
  ['a browser (neither)', { platform: 'web', brand: '' }, true, [], []],
])('opens the right app store or website on %s', async (_, phone, answers, launched, opened) => {
  Object.assign(system, phone)
  vi.mocked(launchApp).mockResolvedValue(answers)
  await gotoMarket(app)
  expect([vi.mocked(launchApp).mock.calls.flat(), vi.mocked(openUrl).mock.calls.flat()]).toEqual([launched, opened])
})
