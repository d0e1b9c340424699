import { catalogue } from '../src/api/catalogue.ts'
import { mayChangeData } from '../src/api/idempotency.ts'
import { refuse, type Context, type Fields, type Handler, type Reply } from './area.ts'
import { areas } from './areas.ts'
import { controlHandlers } from './controls.ts'
import { findPersonById } from './data/people.ts'
import {
  consumeFaultsFor,
  corruptPayload,
  findReplyBeforeChange,
  recordChange,
  recordRequest,
  replaceLatestReply,
  type Fault,
} from './faults.ts'
import { handleUpload, serveStoredFile } from './files.ts'
import { drawPicture } from './pictures/drawPicture.ts'
import { findPersonIdByToken } from './sessions.ts'

/** The handlers of all areas, keyed by URL path. */
const handlers = new Map<string, Handler>()

function registerHandler(path: string, handler: Handler) {
  if (handlers.has(path)) throw new Error(`Two areas handle ${path}`)
  handlers.set(path, handler)
}

for (const { byPath = {}, ...groups } of areas) {
  for (const [path, handler] of Object.entries(byPath)) registerHandler(path, handler)
  for (const [group, methods] of Object.entries<Record<string, unknown>>(groups)) {
    const paths = catalogue[group as keyof typeof catalogue] as Record<string, string>
    for (const [method, handler] of Object.entries(methods)) registerHandler(paths[method]!, handler as Handler)
  }
}

const localServerFolders = ['/api/', '/butler/', '/index/', '/admin/', '/img/', '/emoji/', '/standin/', '/h5/static/']

/** Whether the local server handles requests to this path. Vite handles all others. */
export function isLocalServerPath(path: string) {
  return path === '/upload' || localServerFolders.some((folder) => path.startsWith(folder))
}

/** Handles a request to any of the servers that the local server replaces. Simulates the faults that tests have set. */
export async function handleRequest(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  if (pathname.startsWith('/standin/')) return handleControlRequest(pathname, request)

  const fault = consumeFaultsFor(pathname)
  if (fault.delay) await waitForDelay(fault.delay)
  // `lose` drops the request before the server processes it, and `drop` only drops the response.
  if (fault.lose) return createLostResponse(fault)
  if (fault.refuse) return Response.json(refuse(fault.refuse))
  const response = await routeRequest(pathname, request, fault)
  if (fault.drop) return createLostResponse(fault)
  return corruptResponse(response, pathname, fault)
}

/** Waits for a number of milliseconds, or until a promise resolves. */
async function waitForDelay(delay: number | Promise<unknown>) {
  if (typeof delay === 'number') await new Promise((resolve) => setTimeout(resolve, delay))
  else await delay
}

/** Handles requests that control the local server, for example to reset the sample data before a test. */
async function handleControlRequest(path: string, request: Request) {
  const fields = await parseRequestFields(request)
  const context: Context = { request, me: findSignedInUser(request, fields) }
  const handler = controlHandlers[path]
  const unknownPathError = refuse(path)
  const reply = handler ? handler(fields, context) : unknownPathError
  // The mock payment apps also send their payments to this server.
  if (mayChangeData(path)) recordChange(context.me?.id)
  return Response.json(reply)
}

/**
 * Simulates a lost response by breaking the connection. Browsers may then retry the request by themselves. If the fault
 * affects only a few requests, such a retry could succeed and hide the fault. In this case, returns incomplete JSON
 * instead, which browsers don't retry.
 */
function createLostResponse(fault: Partial<Fault>) {
  const affectsAllRequests = fault.times === undefined
  const incompleteJson = '{'
  return affectsAllRequests ? Response.error() : new Response(incompleteJson)
}

/** Corrupts a JSON response as specified by `fault`. Other responses, such as pictures, stay unchanged. */
async function corruptResponse(response: Response, path: string, fault: Partial<Fault>) {
  const { damage: corruptions, fields: onlyFields, keeps: intactFieldNames = [] } = fault
  const isJson = response.headers.get('content-type')?.includes('json')
  if (!corruptions || !isJson) return response

  const corrupt = (payload: unknown) => {
    let corruptedPayload = payload
    for (const corruption of corruptions) {
      corruptedPayload = corruptPayload(corruptedPayload, corruption, path, onlyFields)
    }
    if (!intactFieldNames.length || !payload || typeof payload !== 'object') return corruptedPayload
    const intactFields = Object.entries(payload).filter(([fieldName]) => intactFieldNames.includes(fieldName))
    return { ...(corruptedPayload as object), ...Object.fromEntries(intactFields) }
  }
  const { code, msg, data } = (await response.json()) as Reply
  return Response.json({ code, msg: corrupt(msg), data: corrupt(data) })
}

/** Handles uploads, files, pictures and API requests. */
async function routeRequest(path: string, request: Request, fault: Partial<Fault>): Promise<Response> {
  if (path === '/upload') return handleUpload(request)
  if (path.startsWith('/img/')) {
    const storedFile = serveStoredFile(path.slice('/img/'.length))
    if (storedFile) return storedFile
    // All other paths belong to pictures that the server draws for the sample data.
    const picturePath = path.slice('/img'.length)
    return serveDrawnPicture(replaceOperatorUrlInQrCode(picturePath, request))
  }
  if (path.startsWith('/emoji/')) return serveDrawnPicture(path)
  // The paths in `appPictures` begin with /static, without /h5.
  if (path.startsWith('/h5/')) return serveDrawnPicture(path.slice('/h5'.length))
  return handleApiRequest(path, request, fault)
}

/** Calls the handler for an API request, and adds the request to the log that tests read. */
async function handleApiRequest(path: string, request: Request, fault: Partial<Fault>): Promise<Response> {
  const fields = await parseRequestFields(request)
  const me = findSignedInUser(request, fields)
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
  if (mayChangeData(path)) {
    recordChange(me?.id)
  } else {
    const staleReply = findReplyBeforeChange(receivedRequest)
    if (staleReply) return createJsonResponse(JSON.parse(staleReply) as Reply)
  }
  const previousReply = replaceLatestReply(receivedRequest, reply)
  return createJsonResponse(fault.stale ? (JSON.parse(previousReply) as Reply) : reply)
}

/** Converts a reply to an HTTP response. The `refused` header contains the error message for browser tests. */
function createJsonResponse(reply: Reply) {
  // Most API methods report success with code 1, and a few with 200.
  const isSuccess = reply.code === 1 || reply.code === 200
  const headers: Record<string, string> = isSuccess ? {} : { refused: encodeURIComponent(String(reply.msg)) }
  return Response.json(reply, { headers })
}

/** Returns a request's parameters from its URL and from its body, which contains JSON or a form. */
async function parseRequestFields(request: Request): Promise<Fields> {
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
 * Finds the signed-in user who sent a request. The app sends the login token in a header, and usually also as a field.
 * Returns undefined if the two tokens differ, so that the user counts as a guest.
 */
function findSignedInUser(request: Request, fields: Fields) {
  const headerToken = request.headers.get('token') ?? ''
  const token = String(fields.token ?? headerToken)
  if (headerToken && headerToken !== token) return undefined
  return findPersonById(findPersonIdByToken(token))
}

/**
 * Makes a QR code link to the local server instead of the operator's website, because the app only recognizes links to
 * the site that it runs on. The picture's path contains the link.
 */
function replaceOperatorUrlInQrCode(picturePath: string, request: Request) {
  const operatorUrl = 'https://qinghe.example'
  const localServerUrl = new URL(request.url).origin
  return picturePath.replace(encodeURIComponent(operatorUrl), encodeURIComponent(localServerUrl))
}

const oneDayInSeconds = 24 * 3600

/** Draws the picture for a path, and returns it as a response that browsers may cache for a day. */
function serveDrawnPicture(path: string) {
  const svg = drawPicture(path)
  if (!svg) return new Response(null, { status: 404 })
  return new Response(svg, {
    headers: { 'content-type': 'image/svg+xml', 'cache-control': `max-age=${oneDayInSeconds}` },
  })
}
