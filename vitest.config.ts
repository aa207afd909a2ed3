import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

const resolve = { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } }

export default defineConfig({
  test: {
    projects: [
      { resolve, test: { name: 'rules', include: ['{src,server,tools}/**/*.test.ts'] } },
      { resolve, test: { name: 'journeys', fileParallelism: true, include: ['e2e/**/*.test.ts'], globalSetup: './e2e/setup.ts', testTimeout: 30000, hookTimeout: 60000 } },
    ],
  },
})
