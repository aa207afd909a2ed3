import { expect, it, vi } from 'vitest'
import { get, openStorage } from './storage'

const { common, keychain } = vi.hoisted(() => ({ common: new Map<string, string>(), keychain: new Map<string, string>() }))
vi.stubGlobal('localStorage', {})
vi.mock('./native', () => ({ isNative: true }))
vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    keys: async () => ({ keys: [...common.keys()] }),
    get: async ({ key }: { key: string }) => ({ value: common.get(key) }),
  },
}))
vi.mock('@aparajita/capacitor-secure-storage', () => ({
  KeychainAccess: {},
  SecureStorage: {
    setDefaultKeychainAccess: () => {},
    getItem: async (key: string) => keychain.get(key) ?? null,
    removeItem: async (key: string) => keychain.delete(key),
  },
}))

it('keeps the user signed in, but drops a login from an earlier installation', async () => {
  const open = () => openStorage({ secret: ['token'], survivesClear: () => false })
  keychain.set('token', '"former"')
  await open()
  expect(get('token')).toBeUndefined()

  keychain.set('token', '"known"')
  common.set('curPage', '"home"')
  await open()
  expect(get('token')).toBe('known')

  // After a restart, the phone may keep the app from reading its preferences for a while.
  common.clear()
  await open()
  expect(keychain.has('token')).toBe(true)
})
