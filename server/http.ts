import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { needsIdempotencyKey } from '../src/api/idempotency.ts'
import { acceptChatConnections, type UpgradeEmitter } from './chat.ts'
import { handleRequest, isLocalServerPath } from './handleRequest.ts'

type Next = (error?: unknown) => void
interface Middlewares {
  use(middleware: (request: IncomingMessage, response: ServerResponse, next: Next) => void): unknown
}

/**
 * Adds the local server to Vite's web server, which serves the app's pages. Pass null as `httpServer` if the web server
 * doesn't listen on a port, as in unit tests. The chat isn't available in this case.
 */
export function attachLocalServer(middlewares: Middlewares, httpServer: UpgradeEmitter | null) {
  if (httpServer) acceptChatConnections(httpServer)
  middlewares.use((request, response, next) => {
    const url = new URL(request.url ?? '/', `http://${request.headers.host ?? 'localhost'}`)
    // This cookie tells the app that it may use the sample data and mock the phone's features. Its name contains the
    // port, because all ports of a host share their cookies.
    if (request.headers.accept?.includes('text/html')) {
      response.setHeader('set-cookie', `lumaro-town${url.port}=${url.host}; Path=/; SameSite=Lax`)
    }
    if (!isLocalServerPath(url.pathname)) return next()
    respond(url, request, response).catch(next)
  })
}

/** Responses to requests with an idempotency key. Kept for as long as a browser may retry the request. */
const responsesToRepeat = new Map<string, Promise<Response>>()
const retryPeriod = 10 * 60 * 1000

/**
 * Handles a request, unless a request with the same idempotency key has been handled before. In this case, returns the
 * earlier response, even if the earlier request is still being processed.
 */
function handleRequestOnce(request: Request) {
  const idempotencyKey = request.headers.get('idempotency-key')
  if (!idempotencyKey) return handleRequest(request)
  const cacheKey = [idempotencyKey, request.headers.get('token'), request.url].join(' ')
  const previousResponse = responsesToRepeat.get(cacheKey)
  if (previousResponse) return previousResponse
  const response = handleRequest(request)
  responsesToRepeat.set(cacheKey, response)
  setTimeout(() => responsesToRepeat.delete(cacheKey), retryPeriod).unref()
  return response
}

async function respond(url: URL, incoming: IncomingMessage, outgoing: ServerResponse) {
  const { method, headers } = incoming
  const hasBody = method !== 'GET' && method !== 'HEAD'
  const body = hasBody ? await buffer(incoming).catch(() => null) : undefined
  const isConnectionBroken = body === null
  if (isConnectionBroken) return
  const response = await handleRequestOnce(
    new Request(url, { method, headers: headers as Record<string, string>, body }),
  )
  const shouldLoseResponse = response.type === 'error'
  if (shouldLoseResponse) {
    incoming.socket.destroy()
    return
  }
  // Browsers may resend a request by themselves if a reused connection breaks, so don't let them reuse this connection.
  if (needsIdempotencyKey(url.pathname)) outgoing.setHeader('connection', 'close')
  outgoing.writeHead(response.status, Object.fromEntries(response.headers))
  outgoing.end(Buffer.from(await response.clone().arrayBuffer()))
}
