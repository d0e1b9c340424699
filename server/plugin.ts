import type { Plugin } from 'vite'
import { attach } from './http.ts'

/** The local server runs in the same process, behind the pages, in `npm start`, in tests and in previews. */
export function localServer(): Plugin {
  return {
    name: 'local-server',
    configureServer(server) {
      attach(server.middlewares, server.httpServer)
    },
    configurePreviewServer(server) {
      attach(server.middlewares, server.httpServer)
    },
  }
}
