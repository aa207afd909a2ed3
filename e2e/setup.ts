import { rmSync } from 'node:fs'
import process from 'node:process'
import { build } from 'vite'

/** Here a journey that fails leaves a picture of each open page. */
export const failedShots = 'shots/failed'

/** Builds the app once for all journeys. Each test file has its own browser and back end. */
export default async function setup() {
  rmSync(failedShots, { recursive: true, force: true })
  process.env.SONVERA_ENV = 'local'
  process.env.VITE_SONVERA_DEVELOPER_CODES = 'sesame=/pl-base/pages/devPage/index?type=back'
  // Vitest has set `test`, with which Vite would build Vue's development version. Users get the other one.
  process.env.NODE_ENV = 'production'
  const outDir = '.cache/journeys'
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  // The gallery is built separately, so that the app is split into the same files as for its users.
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: false, rolldownOptions: { input: 'gallery.html' } } })
  process.env.NODE_ENV = 'test'
}
