import { expect, it, vi } from 'vitest'
import { toFile } from './files'
import { download, open, removeOldFiles } from './phoneFiles'

const fetched = vi.hoisted(() => ({ path: '' }))
const cache = vi.hoisted(() => new Map<string, object>())
vi.mock('./native', () => ({ isNative: true, platform: 'android' }))
const phone = vi.hoisted(() => ({ opened: '', unlock: () => {} }))
vi.mock('./app', () => ({ waitForUser: () => new Promise<void>(resolve => phone.unlock = resolve) }))
vi.mock('./phoneHttp', () => ({ toBase64: async () => '' }))
vi.mock('@capacitor/file-viewer', () => ({ FileViewer: { openDocumentFromLocalPath: async ({ path }: { path: string }) => phone.opened = path } }))
vi.mock('@capacitor/core', () => ({ Capacitor: { convertFileSrc: (uri: string) => uri.replace('file://', '') }, registerPlugin: () => ({}) }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    writeFile: async ({ path }: { path: string }) => ({ uri: `file:///cache/${path}` }),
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

it('opens a document that has come while the phone was locked only when the user is back', async () => {
  const opened = open(toFile(new Blob(['plan']), 'plan.pdf'))
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(phone.opened).toBe('')
  phone.unlock()
  await opened
  expect(phone.opened).toBe('file:///cache/plan.pdf')
})
