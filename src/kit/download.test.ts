import { expect, it, vi } from 'vitest'
import { download } from './download'
import { refreshCachedFile, transfer } from './network'

vi.stubGlobal('location', { href: 'https://site.example/' })
vi.mock('./network', () => ({
  transfer: vi.fn(async () => ({ status: 200, data: new Blob(['<!DOCTYPE html><title>Wi-Fi</title>']) })),
  refreshCachedFile: vi.fn(async () => {}),
}))

it('rejects a Wi-Fi login page that arrives instead of a picture', async () => {
  await expect(download('/files/plan.png')).rejects.toMatchObject({ code: '200' })
  await expect(download('/files/page.html')).resolves.toMatchObject({ name: 'page.html' })
})

it('loads a file again if the cached copy cannot be read', async () => {
  vi.mocked(transfer).mockRejectedValueOnce({ message: '网络错误' })
  await expect(download('/files/page.html')).resolves.toMatchObject({ name: 'page.html' })
  expect(refreshCachedFile).toHaveBeenCalledWith('/files/page.html')
})
