import { expect, it } from 'vitest'
import { pageTable } from '@/pageTable'
import { openSignedIn, shown, useApp } from './app'

useApp()

const built = Object.keys(import.meta.glob('../src/{pl-base/pages,pages,plapp-*}/**/*.vue')).map(file => file.slice('../src'.length, -'.vue'.length))

/** Pages that open nothing by themselves: without their query they have nothing to show, or lead on at once. */
const leadOn = ['/pl-base/pages/login/smsLogin']

it.each(Object.keys(pageTable).filter(path => built.includes(path) && !leadOn.includes(path)))('opens %s', async (path) => {
  const page = await openSignedIn(path)
  await shown(page, path)
  await page.waitForLoadState('networkidle')
  expect(await page.locator(`[data-path="${path}"]`).textContent()).not.toBe('')
})
