import { expect, it, vi } from 'vitest'
import { download } from './download'
import { refreshCachedFile, transfer } from './network'

vi.stubGlobal('location', { href: 'https://site.example/' })
vi.mock('./network', () => ({
  transfer: vi.fn(async () => ({ status: 200, data: new Blob(['<!DOCTYPE html><title>Wi-Fi</title>']) })),
  refreshCachedFile: vi.fn(async () => {}),
}))

it('takes the page on which a Wi-Fi wants a sign-in for no picture', async () => {
  await expect(download('/files/plan.png')).rejects.toMatchObject({ code: '200' })
  await expect(download('/files/page.html')).resolves.toMatchObject({ name: 'page.html' })
})

it('asks anew for what the cache does not let it read', async () => {
  vi.mocked(transfer).mockRejectedValueOnce({ message: '网络错误' })
  await expect(download('/files/page.html')).resolves.toMatchObject({ name: 'page.html' })
  expect(refreshCachedFile).toHaveBeenCalledWith('/files/page.html')
})
