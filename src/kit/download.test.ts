import { expect, it, vi } from 'vitest'
import { download } from './download'

vi.stubGlobal('location', { href: 'https://site.example/' })
vi.mock('./network', () => ({ transfer: async () => ({ status: 200, data: new Blob(['<!DOCTYPE html><title>Wi-Fi</title>']) }) }))

it('takes the page on which a Wi-Fi wants a sign-in for no picture', async () => {
  await expect(download('/files/plan.png')).rejects.toMatchObject({ code: '200' })
  await expect(download('/files/page.html')).resolves.toMatchObject({ name: 'page.html' })
})
