import type { Rolldown } from 'vite'
import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { defineConfig, normalizePath } from 'vite'
import { localBackend } from './server/plugin.ts'
import { menuTable } from './src/pl-base/session/menuTable.ts'

/** Puts these files and all that they import into one chunk. */
function partsOf(group: string, files: string[]): Rolldown.CodeSplittingGroup {
  const parts = new Set<string>()
  return {
    debugName: group,
    name(id, modules) {
      const add = (part: string) => {
        if (parts.has(part))
          return
        parts.add(part)
        modules.getModuleInfo(part)?.importedIds.forEach(add)
      }
      if (!parts.size)
        files.forEach(file => add(normalizePath(fileURLToPath(new URL(`./src${file}`, import.meta.url)))))
      return parts.has(id) ? group : null
    },
  }
}

/** Few large chunks: on a phone's connection many small files load more slowly than a few large ones. */
const groups: Rolldown.CodeSplittingGroup[] = [
  // What the login page needs has a chunk of its own, or that page would have to load the others, too.
  { name: 'start', tags: ['$initial'], priority: 2 },
  { name: 'phone', test: /@capacitor\/core/, priority: 2 },
  // Both are fetched right after the login form. In a chunk with the home pages, they would load those as well.
  { ...partsOf('services', ['/pl-base/track/report.ts', '/pl-base/facade.ts']), priority: 2 },
  // It signs in while the home pages are still on their way.
  { ...partsOf('chat', ['/pl-base/chat/index.ts']), priority: 2 },
  { ...partsOf('home', menuTable.map(({ pagePath }) => `${pagePath}.vue`)), minShareCount: 3, priority: 1 },
  { name: 'shared', minShareCount: 8 },
]

/** Hides one warning: some files import the chat at once, and others with `import()`. That is on purpose, because the login fetches it ahead. */
const onLog: Rolldown.InputOptions['onLog'] = (level, log, handle) => log.code !== 'INEFFECTIVE_DYNAMIC_IMPORT' && handle(level, log)

const port = Number(process.env.PORT) || 5173

export default defineConfig(({ command }) => ({
  plugins: [vue({ features: { optionsAPI: false } }), tailwindcss(), localBackend()],
  // `jspdf` imports the old `html2canvas`. It gets the one that the app uses.
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)), 'html2canvas': 'html2canvas-pro' } },
  define: { 'import.meta.env.VITE_SONVERA_ENV': JSON.stringify(process.env.SONVERA_ENV ?? (command === 'build' ? 'prod' : 'local')) },
  server: { port, strictPort: true },
  preview: { port, strictPort: true },
  // Everything lazily loaded is found at start: finding it later would reload the page under the user's hands.
  optimizeDeps: { entries: ['*.html', 'src/**/*.{ts,vue}', '!**/*.test.ts'] },
  // A browser that cannot preload modules loads them a little later, so the login page needs no polyfill.
  build: { target: 'es2022', chunkSizeWarningLimit: 1200, modulePreload: { polyfill: false }, rolldownOptions: { onLog, output: { codeSplitting: { groups } } } },
}))
