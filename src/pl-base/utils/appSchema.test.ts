import { beforeEach, expect, it, vi } from 'vitest'
import { hasApp, launchApp, openUrl, system } from '@/kit/device'
import { createAppSchemaJumpFn } from './appSchema'

vi.mock('@/kit/device', () => ({ system: {}, hasApp: vi.fn(), launchApp: vi.fn(), openUrl: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

const jump = createAppSchemaJumpFn({ pname: 'com.other', iosMarketUrl: 'itms-apps://other', androidMarketUrl: 'https://other.example' })
const schema = 'other://?pathType=detail&oppId=7'

it.each([
  ['the installed app on Android', { platform: 'android', installed: true, launches: true, opened: [schema] }],
  ['the store on Android if the app is missing', { platform: 'android', installed: false, launches: false, opened: ['https://other.example'] }],
  ['the installed app on iOS', { platform: 'ios', installed: false, launches: true, opened: [schema] }],
  ['the store on iOS if the app does not open', { platform: 'ios', installed: false, launches: false, opened: [schema, 'itms-apps://other'] }],
  ['nothing in a browser', { platform: 'web', installed: false, launches: false, opened: [] }],
] as const)('opens %s', async (_, { platform, installed, launches, opened }) => {
  system.platform = platform
  vi.mocked(hasApp).mockResolvedValue(installed)
  vi.mocked(launchApp).mockResolvedValue(launches)
  await jump({ schema })
  expect([...vi.mocked(launchApp).mock.calls, ...vi.mocked(openUrl).mock.calls].flat()).toEqual(opened)
})
