import type { Rolldown } from 'vite'
import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { defineConfig, normalizePath } from 'vite'
import { localBackend } from './server/plugin.ts'
import { manifest } from './src/pl-base/manifest.ts'
import { menuTable } from './src/pl-base/menus/menuTable.ts'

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
  // What the login page needs has its own chunk. Otherwise that page would have to load other chunks, too.
  { name: 'start', tags: ['$initial'], priority: 2 },
  { name: 'phone', test: /@capacitor\/core/, priority: 2 },
  // Both files are loaded right after the login form. If they were in the chunk of the home pages, the home pages would be loaded, too.
  { ...partsOf('services', ['/pl-base/track/report.ts', '/pl-base/facade.ts']), priority: 2 },
  // The chat connects while the home pages are still loading.
  { ...partsOf('chat', ['/pl-base/chat/index.ts']), priority: 2 },
  { ...partsOf('home', menuTable.map(({ pagePath }) => `${pagePath}.vue`)), minShareCount: 3, priority: 1 },
  { name: 'shared', minShareCount: 8 },
]

const port = Number(process.env.PORT) || 5173

export default defineConfig(({ command }) => ({
  plugins: [vue({ features: { optionsAPI: false } }), tailwindcss(), localBackend()],
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      // `jspdf` imports the old `html2canvas`. Here it gets `html2canvas-pro`, which the app uses.
      'html2canvas': 'html2canvas-pro',
      // `markdown-it-attrs` requires the CommonJS version. If the app imported the other one, users would load both.
      'markdown-it': createRequire(import.meta.url).resolve('markdown-it'),
    },
  },
  define: {
    'import.meta.env.VITE_SONVERA_ENV': JSON.stringify(process.env.SONVERA_ENV ?? (command === 'build' ? 'prod' : 'local')),
    // For the titles in the HTML files.
    'import.meta.env.VITE_SONVERA_NAME': JSON.stringify(manifest.name),
  },
  server: { port, strictPort: true },
  preview: { port, strictPort: true },
  // Finds the packages of all pages when the development server starts. If Vite found one later, it would reload the open page.
  optimizeDeps: { entries: ['*.html', 'src/**/*.{ts,vue}', '!**/*.test.ts'] },
  // A browser that cannot preload modules loads them a little later, so the login page needs no polyfill.
  // The licences of the libraries ask for their notices wherever the app is delivered. Android leaves out files in the default folder, `.vite`.
  build: { target: 'es2022', license: { fileName: 'licenses.md' }, chunkSizeWarningLimit: 1200, modulePreload: { polyfill: false }, rolldownOptions: { output: { codeSplitting: { groups } } } },
}))
