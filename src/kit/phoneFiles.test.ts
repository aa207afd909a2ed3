import { expect, it, vi } from 'vitest'
import { download, removeOldFiles } from './phoneFiles'

const fetched = vi.hoisted(() => ({ path: '' }))
const cache = vi.hoisted(() => new Map<string, object>())
vi.mock('./native', () => ({ isNative: true, platform: 'android' }))
vi.mock('@capacitor/core', () => ({ Capacitor: { convertFileSrc: (uri: string) => uri.replace('file://', '') }, registerPlugin: () => ({}) }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    getUri: async ({ path }: { path: string }) => ({ uri: `file:///cache/${encodeURIComponent(path)}` }),
    readdir: async () => ({ files: [...cache].map(([name, file]) => ({ name, ...file })) }),
    deleteFile: async ({ path }: { path: string }) => cache.delete(path),
  },
}))
vi.mock('@capacitor/file-transfer', () => ({ FileTransfer: { downloadFile: async ({ path }: { path: string }) => fetched.path = path } }))

it('finds a downloaded file on Android, whatever characters its name contains', async () => {
  const address = await download('https://site.example/1', '楼盘 100%.pdf')
  expect(fetched.path).toBe(`file://${decodeURIComponent(address)}`)
})

it('removes only the files of former days from the cache', async () => {
  const [now, before] = [Date.now(), Date.now() - 25 * 3600000]
  cache.set('shared.pdf', { type: 'file', mtime: now })
  cache.set('photo.jpg', { type: 'file', mtime: before })
  cache.set('capacitor-audio-recorder', { type: 'directory', mtime: before })
  await removeOldFiles()
  expect([...cache.keys()]).toEqual(['shared.pdf', 'capacitor-audio-recorder'])
})
