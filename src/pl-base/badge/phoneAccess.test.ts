import { expect, it, vi } from 'vitest'
import { system } from '@/kit/device'
import { prepareBluetooth } from './phoneAccess'

const fake = vi.hoisted(() => ({ initialize: vi.fn(), ask: vi.fn(async () => 'refused'), toast: vi.fn(), comeBack: () => {} }))
vi.mock('@capacitor-community/bluetooth-le', () => ({ BleClient: fake }))
vi.mock('@/kit/native', () => ({ platform: 'android', isNative: true }))
vi.mock('@/kit/permissions', () => ({ checkPermission: async () => 'undecided', askPermission: fake.ask }))
vi.mock('@/kit/feedback', () => ({ toast: fake.toast }))
vi.mock('@/kit/app', () => ({ onAppShow: (fn: () => void) => fake.comeBack = fn }))

const isRefused = () => prepareBluetooth().then(() => false, ({ message }: Error) => message === 'Bluetooth refused')

it('after a refusal, does not ask for Bluetooth again until the user returns to the app', async () => {
  system.romName = '15'
  fake.initialize.mockRejectedValueOnce(new Error('Permission denied.'))
  expect([await isRefused(), await isRefused()]).toEqual([true, true])
  expect(fake.initialize).toHaveBeenCalledOnce()
  fake.comeBack()
  expect([await isRefused(), await isRefused()]).toEqual([false, false])
  expect(fake.initialize).toHaveBeenCalledTimes(2)
})

it('asks for location access first on older phones, and names the missing permission', async () => {
  system.romName = '11'
  fake.initialize.mockClear()
  expect([await isRefused(), await isRefused()]).toEqual([true, true])
  expect([fake.ask.mock.calls, fake.toast.mock.calls]).toEqual([[['location']], [['请打开定位权限']]])
  expect(fake.initialize).not.toHaveBeenCalled()
})
