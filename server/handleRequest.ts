import { catalogue } from '../src/api/catalogue.ts'
import { refuse, type Context, type Fields, type Handler, type Reply } from './area.ts'
import { areas } from './areas.ts'
import { handleUpload, serveStoredFile } from './files.ts'
import { drawPicture } from './pictures/drawPicture.ts'
import { findPersonIdByToken } from './sessions.ts'
import { controlHandlers } from './controls.ts'
import { consumeFaultsFor, corruptPayload, recordRequest, type Fault } from './faults.ts'
import { findPersonById } from './data/people.ts'

const handlers = new Map<string, Handler>()
function registerHandler(path: string, handler: Handler) {
  if (handlers.has(path)) throw new Error(`Two areas handle ${path}`)
  handlers.set(path, handler)
}
for (const { byPath = {}, ...groups } of areas) {
  for (const [path, handler] of Object.entries(byPath)) registerHandler(path, handler)
  for (const [group, methods] of Object.entries(groups)) {
    const paths = catalogue[group as keyof typeof catalogue] as Record<string, string>
    for (const [method, handler] of Object.entries(methods)) registerHandler(paths[method]!, handler as Handler)
  }
}

/** Whether the local server handles a URL path. Vite handles all other paths. */
export const isServerPath = (path: string) =>
  /^\/((api|butler|index|admin|img|emoji|standin|h5\/static)\/|upload$)/.test(path)

/** Handles a request to any of the servers that the local server replaces, and simulates the faults set by tests. */
export async function handleRequest(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  if (pathname.startsWith('/standin/')) return handleControlRequest(pathname, request)

  const fault = consumeFaultsFor(pathname)
  if (fault.delay) await waitForDelay(fault.delay)
  if (fault.lose) return createLostResponse(fault)
  if (fault.refuse) return Response.json(refuse(fault.refuse))
  const response = await routeRequest(pathname, request)
  if (fault.drop) return createLostResponse(fault)
  return corruptResponse(response, pathname, fault)
}

const waitForDelay = (delay: number | Promise<unknown>) =>
  typeof delay === 'number' ? new Promise((resolve) => setTimeout(resolve, delay)) : delay

async function handleControlRequest(path: string, request: Request) {
  const fields = await parseFields(request)
  const context: Context = { request, me: findSender(request, fields) }
  const reply = controlHandlers[path]?.(fields, context) ?? refuse(path)
  return Response.json(reply)
}

/**
 * Simulates a lost response. `Response.error()` breaks the connection, but browsers may then repeat the request by
 * themselves. If the fault affects only a few requests, the repeated one might succeed. Send incomplete JSON instead.
 */
function createLostResponse(fault: Partial<Fault>) {
  const isLimited = fault.times !== undefined
  return isLimited ? new Response('{') : Response.error()
}

async function corruptResponse(response: Response, path: string, { damage, fields, keeps = [] }: Partial<Fault>) {
  const isJson = response.headers.get('content-type')?.includes('json')
  if (!damage || !isJson) return response
  const corrupt = (payload: unknown) => {
    let corruptedPayload = payload
    for (const corruption of damage) corruptedPayload = corruptPayload(corruptedPayload, corruption, path, fields)
    if (!keeps.length || !payload || typeof payload !== 'object') return corruptedPayload
    const intactFields = Object.entries(payload).filter(([fieldName]) => keeps.includes(fieldName))
    return { ...(corruptedPayload as object), ...Object.fromEntries(intactFields) }
  }
  const { code, msg, data } = (await response.json()) as Reply
  return Response.json({ code, msg: corrupt(msg), data: corrupt(data) })
}

async function routeRequest(path: string, request: Request): Promise<Response> {
  if (path === '/upload') return handleUpload(request)
  if (path.startsWith('/img/')) {
    const storedFile = serveStoredFile(path.slice('/img/'.length))
    return storedFile ?? servePicture(replaceOperatorUrl(path.slice('/img'.length), request))
  }
  if (path.startsWith('/emoji/')) return servePicture(path)
  if (path.startsWith('/h5/')) return servePicture(path.slice('/h5'.length))
  return handleApiRequest(path, request)
}

async function handleApiRequest(path: string, request: Request): Promise<Response> {
  const fields = await parseFields(request)
  const me = findSender(request, fields)
  const receivedRequest = { time: Date.now(), path, fields, personId: me?.id }
  const handler = handlers.get(path)
  if (!handler) {
    console.warn(`No handler for ${path}`)
    recordRequest({ ...receivedRequest, code: 404 })
    return createJsonResponse(refuse('这项服务还没有开放', 404))
  }
  const reply = await handler(fields, { request, me })
  if (reply instanceof Response) return reply
  recordRequest({ ...receivedRequest, code: reply.code })
  return createJsonResponse(reply)
}

/** Creates the response for a reply. Browser tests read error messages from its `refused` header. */
function createJsonResponse(reply: Reply) {
  const isSuccess = [1, 200].includes(reply.code)
  return Response.json(reply, {
    headers: isSuccess ? {} : { refused: encodeURIComponent(String(reply.msg)) },
  })
}

/** Returns the parameters from the URL's query and from the request's JSON or form. */
async function parseFields(request: Request): Promise<Fields> {
  const fields: Fields = Object.fromEntries(new URL(request.url).searchParams)
  const contentType = request.headers.get('content-type') ?? ''
  if (contentType.includes('json')) {
    Object.assign(fields, await request.json().catch(() => ({})))
  } else if (contentType.includes('form')) {
    Object.assign(fields, Object.fromEntries(await request.formData().catch(() => [])))
  }
  return fields
}

/**
 * Finds the user who sent a request. The app sends the token in the header and usually also in the fields. If the two
 * differ, the request counts as sent by a guest.
 */
function findSender(request: Request, fields: Fields) {
  const headerToken = request.headers.get('token') ?? ''
  const token = String(fields.token ?? headerToken)
  if (headerToken && headerToken !== token) return undefined
  return findPersonById(findPersonIdByToken(token))
}

/**
 * Replaces the operator's website with the local server in the path of a QR code. The app only recognizes links to its
 * own site.
 */
const replaceOperatorUrl = (picturePath: string, { url }: Request) =>
  picturePath.replace(encodeURIComponent('https://qinghe.example'), encodeURIComponent(new URL(url).origin))

function servePicture(path: string) {
  const svg = drawPicture(path)
  if (!svg) return new Response(null, { status: 404 })
  return new Response(svg, { headers: { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=86400' } })
}
