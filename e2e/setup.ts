import type { TestProject } from 'vitest/node'
import process from 'node:process'
import { chromium } from 'playwright-core'
import { build } from 'vite'
import { launchOptions } from './browser'

declare module 'vitest' {
  interface ProvidedContext { browser: string }
}

/** One bundle and one browser for all journeys; each file has a back end of its own. */
export default async function setup({ provide }: TestProject) {
  process.env.SONVERA_ENV = 'local'
  await build({ logLevel: 'warn', build: { outDir: '.cache/journeys', emptyOutDir: true, rolldownOptions: { input: ['index.html', 'gallery.html'] } } })
  const browser = await chromium.launchServer(launchOptions)
  provide('browser', browser.wsEndpoint())
  return () => browser.close()
}
