import type { Plugin } from 'vite'
import { attachLocalServer } from './http.ts'

/** Runs the local server inside Vite's own server: during development, in browser tests and in previews. */
export function createLocalServerPlugin(): Plugin {
  return {
    name: 'local-server',
    configureServer(server) {
      attachLocalServer(server.middlewares, server.httpServer)
    },
    configurePreviewServer(server) {
      attachLocalServer(server.middlewares, server.httpServer)
    },
  }
}
