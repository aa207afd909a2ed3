import { expect, it, vi } from 'vitest'
import { download } from './phoneFiles'

const fetched = vi.hoisted(() => ({ path: '' }))
vi.mock('./native', () => ({ isNative: true, platform: 'android' }))
vi.mock('@capacitor/core', () => ({ Capacitor: { convertFileSrc: (uri: string) => uri.replace('file://', '') }, registerPlugin: () => ({}) }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: { getUri: async ({ path }: { path: string }) => ({ uri: `file:///cache/${encodeURIComponent(path)}` }) },
}))
vi.mock('@capacitor/file-transfer', () => ({ FileTransfer: { downloadFile: async ({ path }: { path: string }) => fetched.path = path } }))

it('finds a downloaded file on Android, whatever characters its name contains', async () => {
  const address = await download('https://site.example/1', '楼盘 100%.pdf')
  expect(fetched.path).toBe(`file://${decodeURIComponent(address)}`)
})
