import type { Server } from 'node:http'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

// Times are written without a zone: the back end lives where its phones do.
process.env.TZ = 'Asia/Shanghai'

type Backend = typeof import('./index')

/** Serves the local back end at the app's own address, in development and in preview alike. */
export function localBackend(): Plugin {
  async function serve(server: ViteDevServer | PreviewServer): Promise<string[]> {
    const { module, dependencies } = await runnerImport<Backend>(fileURLToPath(new URL('./index.ts', import.meta.url)), {
      resolve: { alias: { '@': fileURLToPath(new URL('../src', import.meta.url)) } },
    })
    const middleware: Connect.NextHandleFunction = (request, response, next) => {
      module.handle(request, response).then(answered => answered || next(), next)
    }
    server.middlewares.use(middleware)
    ;(server.httpServer as Server | null)?.on('upgrade', module.openSocket)
    return dependencies
  }
  return {
    name: 'local-backend',
    async configureServer(server) {
      // A change of the back end starts it anew, with fresh facts.
      server.config.configFileDependencies.push(...await serve(server))
    },
    async configurePreviewServer(server) {
      await serve(server)
    },
  }
}
