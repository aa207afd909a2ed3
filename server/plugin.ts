import type { Server } from 'node:http'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

type Backend = typeof import('./index')

/** Serves the local back end at the app's own address, in development and in preview alike. */
export function localBackend(): Plugin {
  async function serve(server: ViteDevServer | PreviewServer): Promise<string[]> {
    const { module, dependencies } = await runnerImport<Backend>(fileURLToPath(new URL('./index.ts', import.meta.url)), {
      resolve: { alias: { '@': fileURLToPath(new URL('../src', import.meta.url)) } },
    })
    const middleware: Connect.NextHandleFunction = async (request, response, next) => {
      if (!await module.handle(request, response))
        next()
    }
    server.middlewares.use(middleware)
    const listening = server.httpServer as Server | null
    if (listening) {
      module.protectServer(listening)
      listening.on('upgrade', (request, socket, head) => {
        // Vite reports changes to open pages over its own WebSocket.
        const isForVite = request.headers['sec-websocket-protocol']?.startsWith('vite-')
        if (!module.openSocket(request, socket, head) && !isForVite)
          socket.destroy()
      })
    }
    return dependencies
  }
  return {
    name: 'local-backend',
    async configureServer(server) {
      // When the back end's code changes, the server restarts with fresh demo data.
      server.config.configFileDependencies.push(...await serve(server))
      // Open pages never need to send anything over this socket, and a message that Vite can't read would end the process.
      server.ws.on('connection', client => client.removeAllListeners('message'))
    },
    async configurePreviewServer(server) {
      await serve(server)
    },
  }
}
