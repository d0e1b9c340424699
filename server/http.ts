import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { neverTwice } from '../src/api/neverTwice.ts'
import { attachChat, type Upgrades } from './chat.ts'
import { handle, serves } from './handle.ts'

type Next = (error?: unknown) => void
interface Middlewares {
  use(middleware: (request: IncomingMessage, response: ServerResponse, next: Next) => void): unknown
}

/** Puts the local server in front of whatever serves the pages. Tests have no port, and so no chat. */
export function attach(middlewares: Middlewares, server: Upgrades | null) {
  if (server) attachChat(server)
  middlewares.use((request, response, next) => {
    const url = new URL(request.url ?? '/', `http://${request.headers.host ?? 'localhost'}`)
    // Tells the app that this server is behind its page, and a browser may play a phone. All ports of a host share their
    // cookies, so each has one of its own.
    if (request.headers.accept?.includes('text/html')) {
      response.setHeader('set-cookie', `lumaro-town${url.port}=${url.host}; Path=/; SameSite=Lax`)
    }
    if (!serves(url.pathname)) return next()
    answer(url, request, response).catch(next)
  })
}

async function answer(url: URL, request: IncomingMessage, response: ServerResponse) {
  const hasBody = request.method !== 'GET' && request.method !== 'HEAD'
  const reply = await handle(
    new Request(url, {
      method: request.method,
      headers: request.headers as Record<string, string>,
      body: hasBody ? (Readable.toWeb(request) as ReadableStream) : undefined,
      duplex: 'half',
    } as RequestInit),
  )
  // An answer that is to get lost.
  if (reply.type === 'error') return void request.socket.destroy()
  if (neverTwice(url.pathname)) response.setHeader('connection', 'close')
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  response.end(Buffer.from(await reply.arrayBuffer()))
}
