import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { needsIdempotencyKey } from '../src/api/idempotency.ts'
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

/** The answers to what came with a key, for as long as a browser may still send it again. */
const answers = new Map<string, Promise<Response>>()

/** Does what has a key once. Whoever sends it again, even before it is done, gets the same answer. */
function once(request: Request) {
  const key = request.headers.get('idempotency-key')
  if (!key) return handle(request)
  const name = [key, request.headers.get('token'), request.url].join(' ')
  const known = answers.get(name)
  if (known) return known
  const reply = handle(request)
  answers.set(name, reply)
  setTimeout(() => answers.delete(name), 10 * 60_000).unref()
  return reply
}

async function answer(url: URL, request: IncomingMessage, response: ServerResponse) {
  const hasBody = request.method !== 'GET' && request.method !== 'HEAD'
  // What breaks off on its way here isn't done, and nobody waits for an answer.
  const body = hasBody ? await buffer(request).catch(() => null) : undefined
  if (body === null) return
  const { method, headers } = request
  const reply = await once(new Request(url, { method, headers: headers as Record<string, string>, body }))
  // An answer that is to get lost.
  if (reply.type === 'error') return void request.socket.destroy()
  if (needsIdempotencyKey(url.pathname)) response.setHeader('connection', 'close')
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  response.end(Buffer.from(await reply.clone().arrayBuffer()))
}
