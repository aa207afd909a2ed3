import { availableParallelism } from 'node:os'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

// On CI, a failed journey is tried once more, because the machine may be slow. Elsewhere, look into a journey that fails now and then: the app may have a fault.
const retry = process.env.CI ? 1 : 0
const setupFiles = './tools/setClock.ts'
// No test imports a page. But `--changed` and `vitest related` read all pages, to find out which file imports which.
const plugins = [vue()]
const resolve = { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } }

export default defineConfig({
  test: {
    // Each journey keeps a browser busy. At most 8 run at once, because a container may report many more processors than it can use.
    maxWorkers: Math.min(8, Math.round(availableParallelism() * 0.9)),
    // Many tests cause errors on purpose, which the app then logs. `--silent=false` shows what passed tests print.
    silent: 'passed-only',
    projects: [
      { plugins, resolve, test: { name: 'rules', setupFiles, include: ['{src,server,tools}/**/*.test.ts'], testTimeout: 30000 } },
      { plugins, resolve, test: { name: 'journeys', setupFiles, include: ['e2e/**/*.test.ts'], globalSetup: './e2e/setup.ts', retry, testTimeout: 120000, hookTimeout: 60000, expect: { poll: { timeout: 10000 } } } },
    ],
  },
})
