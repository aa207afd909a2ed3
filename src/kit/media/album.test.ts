import { expect, it, vi } from 'vitest'
import { toFile } from '../files'
import { saveToAlbum } from './album'

const savePhoto = vi.hoisted(() => vi.fn())
vi.mock('../native', () => ({ isNative: true, platform: 'android' }))
vi.mock('@capacitor/app', () => ({ App: { getInfo: async () => ({ name: 'Sonvera' }) } }))
vi.mock('@capacitor-community/media', () => ({ Media: { getAlbums: async () => ({ albums: [{ name: 'Sonvera', identifier: '/ours' }] }), savePhoto } }))

it.each([['text/xml', 'image/jpeg'], ['image/png', 'image/png']])('saves a picture of type %s as %s', async (type, saved) => {
  const picture = { ...toFile(new Blob(['pixels']), 'photo'), dataUrl: async () => `data:${type};base64,cGl4ZWxz` }
  await saveToAlbum(picture)
  expect(savePhoto).toHaveBeenLastCalledWith({ path: `data:${saved};base64,cGl4ZWxz`, albumIdentifier: '/ours' })
})
