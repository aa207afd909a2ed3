import type { AddressInfo } from 'node:net'
import type { FileChooser, Page } from 'playwright-core'
import { Buffer } from 'node:buffer'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { expect, it } from 'vitest'
import { expectErrors, openApp, useApp } from './app'

useApp()

async function choose(page: Page, button: string, file: Parameters<FileChooser['setFiles']>[0]) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button }).last().dblclick({ delay: 60 })
  // Safari forgets a file field that isn't part of the page.
  expect(await (await chooser).element().evaluate(field => field.isConnected)).toBe(true)
  await (await chooser).setFiles(file)
}

it('crops the chosen profile picture to a square and uploads it', async () => {
  const page = await openApp('gallery.html#/Pictures')
  await page.getByRole('button', { name: '更换头像' }).first().click()
  await choose(page, '更换头像', 'public/logo.svg')
  await page.getByText('取消').click()
  expectErrors('net::ERR_FAILED')
  await page.route('**/file/upload:pre*', route => route.abort(), { times: 1 })
  await choose(page, '更换头像', 'public/logo.svg')
  await page.getByText('确定').click()
  await page.getByText('上传失败').waitFor()
  await choose(page, '更换头像', 'public/logo.svg')
  await page.getByText('确定').click({ trial: true }) // waits until the crop frame is ready
  await page.setViewportSize({ width: 812, height: 375 })
  const placeOf = (part: string) => page.locator(`.cropper-${part}`).boundingBox()
  await expect.poll(async () => (await placeOf('crop-box'))?.height).toBe(375 - 68 - 2 * 24)
  expect(await placeOf('canvas')).toEqual(await placeOf('crop-box'))
  await page.getByText('确定').click()
  const stored = page.locator('button img[src*="/uploads/"]')
  await stored.waitFor()
  const size = await stored.evaluate(async (face: HTMLImageElement) => {
    await face.decode()
    return [face.naturalWidth, face.naturalHeight]
  })
  expect(size).toEqual([400, 400])
  await page.locator('.picture-viewer').waitFor({ state: 'hidden' })
})

it('uploads a large file in several parts without changing a byte', async () => {
  const page = await openApp('gallery.html#/Pictures')
  const buffer = Buffer.from(Uint8Array.from({ length: 2 * 1024 * 1024 + 7 }, (_, at) => at * 31 % 253))
  await choose(page, 'choose and send', { name: 'large.jpg', mimeType: 'image/jpeg', buffer })
  const address = await page.getByText('/files/uploads/').textContent()
  const stored = await page.request.get(new URL(address!.trim(), page.url()).href)
  expect(stored.headers()['content-type']).toBe('image/jpeg')
  expect(buffer.equals(await stored.body())).toBe(true)
})

it('saves a poster as a picture, including images from another server', async () => {
  const server = createServer(({ headers: { origin } }, answer) => {
    answer.writeHead(200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=60', ...origin && { 'Access-Control-Allow-Origin': origin } })
    answer.end(readFileSync('server/files/faces/bob.svg'))
  }).listen()
  const page = await openApp('gallery.html#/Capture')
  await page.locator('img[src*=faces]').evaluate(async (face: HTMLImageElement, port) => {
    face.src = `http://127.0.0.1:${port}/`
    await face.decode()
  }, (server.address() as AddressInfo).port)
  // If the browser may not read the picture, it reports an error, and the test fails.
  await page.getByRole('button', { name: 'save' }).click()
  await page.getByText('save ✓').waitFor()
  server.close()
})

const hostile = [
  '<script>hits.push(1)</script>',
  '<img src="/files/none" onerror="hits.push(2)">',
  '<svg onload="hits.push(3)"><script>hits.push(3)</script></svg>',
  '<iframe srcdoc="<script>parent.hits.push(4)</script>"></iframe>',
  '<a href="javascript:hits.push(5)">link</a>',
  '<a href="&#106;ava\tscript:hits.push(6)">link</a>',
  '<a href="data:text/html,<script>opener.hits.push(7)</script>">link</a>',
  '<form action="/logout"><button>link</button></form>',
  '<details open ontoggle="hits.push(8)">x</details>',
  '<math><mtext><table><mglyph><style><!--</style><img title="--><img src=1 onerror=hits.push(9)>">',
  '<video><source onerror="hits.push(10)"></video>',
  '<style>* { display: none }</style>',
  '[link](javascript:hits.push(11))',
  '**x**{onclick="hits.push(12)" onpointerdown=hits.push(12)}',
  '![x](/files/none){onerror=hits.push(13)}',
]

it('removes scripts and unsafe links from formatted texts', async () => {
  expectErrors('status of 404')
  const page = await openApp('gallery.html#/RichText')
  const hits = await page.evaluateHandle(() => {
    const hits: string[] = []
    Object.assign(window, { hits, open: (url: string) => hits.push(url) })
    return hits
  })
  for (const [at, field] of ['markdown', 'html'].entries()) {
    const block = page.locator('.rich-text').nth(at)
    for (const text of hostile) {
      await page.getByLabel(field, { exact: true }).fill(text)
      const left = await block.evaluate((root) => {
        const parts = [...root.querySelectorAll<HTMLElement>('*')]
        parts.forEach(part => part.click())
        return parts.flatMap(part => [part.localName, ...part.getAttributeNames()])
      })
      expect(left.filter(name => /^(?:script|style$|iframe|svg|form|button|details|math|on|href)/.test(name)), text).toEqual([])
    }
  }
  await page.waitForTimeout(200)
  expect(await hits.jsonValue()).toEqual([])
})
