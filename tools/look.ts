import { mkdirSync } from 'node:fs'
import process from 'node:process'
import { createServer } from 'vite'
import { launch, phone, skipIntroduction, withStatusBar } from '../e2e/browser'
import { signIn } from '../e2e/signIn'

/**
 * Opens a page with the local back end, and writes a screenshot:
 *   npm run look -- "/pages/message/index" [--as 13600002104] [--tap "文字"]… [--out shots/name.png]
 *   npm run look -- "/gallery.html#/AppButton"
 * Uses the server that runs at PORT, else starts one.
 */
const [address = '/', ...options] = process.argv.slice(2)
const valuesOf = (name: string) => options.flatMap((option, at) => option === name ? options[at + 1]! : [])
const [who] = valuesOf('--as')
const [out = `shots/${address.replace(/\W+/g, '-').replace(/^-|-$/g, '') || 'start'}.png`] = valuesOf('--out')

const url = `http://localhost:${process.env.PORT ?? 5173}`
const isServerRunning = await fetch(url).then(() => true, () => false)
const server = isServerRunning ? undefined : await createServer({ logLevel: 'error' }).then(server => server.listen())

const browser = await launch()
const context = await withStatusBar(await browser.newContext(phone))
await skipIntroduction(context)
const page = await context.newPage()
page.on('console', message => ['error', 'warning'].includes(message.type()) && console.warn(`[${message.type()}] ${message.text()} ${message.location().url}`))
page.on('pageerror', error => console.error('[error]', error))

const isGallery = address.startsWith('/gallery')
await page.goto(isGallery ? url + address : url)
if (address !== '/' && !isGallery) {
  await signIn(page, who)
  await page.waitForURL(current => !current.hash.includes('/login/'))
  await page.evaluate(address => void (location.hash = address), address)
}
await page.waitForLoadState('networkidle')
await page.waitForTimeout(600)
for (const text of valuesOf('--tap')) {
  await page.getByText(text).or(page.getByRole('button', { name: text })).locator('visible=true').first().click()
  await page.waitForTimeout(600)
}
mkdirSync('shots', { recursive: true })
await page.screenshot({ path: out })
console.info(out, page.url())
await browser.close()
await server?.close()
process.exit()
