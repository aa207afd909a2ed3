import { availableParallelism } from 'node:os'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

// A slow CI machine may try a failed journey once more, and reports that. Elsewhere, look into a journey that fails now and then: the app may have a fault.
const retry = process.env.CI ? 1 : 0
const setupFiles = './tools/setClock.ts'
// No test imports a page, but `--changed` and `vitest related` read them all to see who imports whom.
const plugins = [vue()]
const resolve = { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } }

export default defineConfig({
  test: {
    // Each journey keeps a browser busy. A container may show many more processors than it may use.
    maxWorkers: Math.min(8, Math.round(availableParallelism() * 0.9)),
    projects: [
      { plugins, resolve, test: { name: 'rules', setupFiles, include: ['{src,server,tools}/**/*.test.ts'], testTimeout: 30000 } },
      { plugins, resolve, test: { name: 'journeys', setupFiles, include: ['e2e/**/*.test.ts'], globalSetup: './e2e/setup.ts', retry, testTimeout: 120000, hookTimeout: 60000, expect: { poll: { timeout: 10000 } } } },
    ],
  },
})
