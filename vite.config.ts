import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { localBackend } from './server/plugin.ts'

const port = Number(process.env.PORT) || 5173

export default defineConfig(({ command, isPreview }) => ({
  plugins: [vue({ features: { optionsAPI: false } }), tailwindcss(), localBackend()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  define: { 'import.meta.env.VITE_SONVERA_ENV': JSON.stringify(process.env.SONVERA_ENV ?? (command === 'build' && !isPreview ? 'prod' : 'local')) },
  server: { port, strictPort: true },
  preview: { port, strictPort: true },
  // Everything lazily loaded is found at start: finding it later would reload the page under the user's hands.
  optimizeDeps: { entries: ['*.html', 'src/**/*.{ts,vue}', '!**/*.test.ts'] },
  // A browser that cannot preload modules loads them a little later; the login page need not carry a stand-in.
  build: { target: 'es2022', chunkSizeWarningLimit: 1200, modulePreload: { polyfill: false } },
}))
