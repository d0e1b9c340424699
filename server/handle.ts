/*
 * Builds a table from URL path to handler while the module loads, then answers requests from it.
 * Control requests under /standin/ branch off first and meet no simulated faults. Other requests
 * pick up the faults set for their path, which can delay, lose or refuse them before a handler
 * runs, or drop or damage the answer afterwards. In between, the path selects an upload, a stored
 * file, a drawn picture or an API handler, and the reply of an API handler is logged before it
 * goes out.
 */
import { catalogue } from '../src/api/catalogue.ts'
import { refuse, type Fields, type Handler, type Reply } from './area.ts'
import { areas } from './areas.ts'
import { findStoredFile, upload } from './files.ts'
import { draw } from './pictures/draw.ts'
import { findPersonIdByToken } from './sessions.ts'
import { controlHandlers } from './controls.ts'
import { corruptPayload, takeFaultsFor, recordRequest } from './faults.ts'
import { findPersonById } from './data/people.ts'

const handlers = new Map<string, Handler>()
function add(path: string, handler: Handler) {
  // Stops the server at load time, because a second set() would silently replace the first area's
  // handler.
  if (handlers.has(path)) throw new Error(`Two areas answer ${path}`)
  handlers.set(path, handler)
}
// Keys in byPath are URL paths already. The remaining keys are group names, whose methods get
// their paths from the catalogue.
for (const { byPath = {}, ...groups } of areas) {
  for (const [path, handler] of Object.entries(byPath)) add(path, handler)
  for (const [group, methods] of Object.entries(groups)) {
    const paths = catalogue[group as keyof typeof catalogue] as Record<string, string>
    for (const [method, handler] of Object.entries(methods)) add(paths[method]!, handler as Handler)
  }
}

/**
 * The folders need their closing slash and upload must end the path: /api/x and /upload match,
 * /api and /upload/x do not.
 */
export const serves = (path: string) =>
  /^\/((api|butler|index|admin|img|emoji|standin|h5\/static)\/|upload$)/.test(path)

/** Answers any request to the servers that this one stands in for. */
export async function handle(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  if (pathname.startsWith('/standin/')) {
    const fields = await fieldsOf(request)
    return Response.json(
      controlHandlers[pathname]?.(fields, { request, me: sender(request, fields) }) ?? refuse(pathname),
    )
  }
  // Taken once per request, before serving, so one set of effects governs both the wait and the
  // answer.
  const { delay, lose, drop, times, ...effects } = takeFaultsFor(pathname)
  if (delay) await (typeof delay === 'number' ? new Promise((done) => setTimeout(done, delay)) : delay)
  // An answer that breaks off is lost for good: after none at all the browser may ask again by itself.
  const lost = () => (times === undefined ? Response.error() : new Response('{'))
  // Leaves before serve(), so no handler runs and nothing changes. With drop, the handler has done
  // its work and only the answer is missing.
  if (lose) return lost()
  if (effects.refuse) return Response.json(refuse(effects.refuse))
  const answer = await serve(pathname, request)
  if (drop) return lost()
  const { damage: ways, fields, keeps = [] } = effects
  // Pictures and files must leave here, since their bodies cannot be parsed as JSON.
  if (!ways || !answer.headers.get('content-type')?.includes('json')) return answer
  const { code, msg, data } = (await answer.json()) as Reply
  const spoil = (payload: unknown) => {
    // Each way works on the result of the one before, so their order can matter.
    const spoiled = ways.reduce((worse, way) => corruptPayload(worse, way, pathname, fields), payload)
    if (!keeps.length || !payload || typeof payload !== 'object') return spoiled
    // Takes the kept fields from the undamaged payload and lays them over the spoiled one. With
    // keeps ['id'], {id: 7, title: 'x'} still has id 7, whatever happened to title.
    const whole = Object.entries(payload).filter(([name]) => keeps.includes(name))
    return { ...(spoiled as object), ...Object.fromEntries(whole) }
  }
  return Response.json({ code, msg: spoil(msg), data: spoil(data) })
}

async function serve(path: string, request: Request): Promise<Response> {
  if (path === '/upload') return upload(request)
  if (path.startsWith('/img/')) {
    // A stored file wins over a drawn picture. For /img/a/b.png the store is asked for a/b.png,
    // while the drawing path keeps its slash: /a/b.png.
    return findStoredFile(path.slice('/img/'.length)) ?? picture(ownCodes(path.slice('/img'.length), request))
  }
  if (path.startsWith('/emoji/')) return picture(path)
  if (path.startsWith('/h5/')) return picture(path.slice('/h5'.length))

  // A request body can be read only once, so it is parsed after the upload branch, which receives
  // the request unread.
  const fields = await fieldsOf(request)
  const me = sender(request, fields)
  const call = { time: Date.now(), path, fields, personId: me?.id }
  const handler = handlers.get(path)
  if (!handler) {
    console.warn(`nobody answers ${path}`)
    recordRequest({ ...call, code: 404 })
    return json(refuse('这项服务还没有开放', 404))
  }
  const reply = await handler(fields, { request, me })
  // A handler that builds its own Response bypasses the log and the refused header.
  if (reply instanceof Response) return reply
  recordRequest({ ...call, code: reply.code })
  return json(reply)
}

/** Test phones read from the header that they were refused. */
const json = (reply: Reply) =>
  Response.json(reply, {
    headers: [1, 200].includes(reply.code) ? {} : { refused: encodeURIComponent(String(reply.msg)) },
  })

async function fieldsOf(request: Request): Promise<Fields> {
  const fields: Fields = Object.fromEntries(new URL(request.url).searchParams)
  const type = request.headers.get('content-type') ?? ''
  // Body fields override query fields of the same name: ?id=1 with the body {"id":2} gives 2. A
  // body that cannot be parsed adds nothing.
  if (type.includes('json')) Object.assign(fields, await request.json().catch(() => ({})))
  else if (type.includes('form')) Object.assign(fields, Object.fromEntries(await request.formData().catch(() => [])))
  return fields
}

/** The token comes in the header and, but for uploads, in the fields too; two that differ are none. */
function sender(request: Request, fields: Fields) {
  const header = request.headers.get('token') ?? ''
  const field = String(fields.token ?? header)
  // Header a without a field gives a, field b without a header gives b, and a with b gives nobody.
  return header && header !== field ? undefined : findPersonById(findPersonIdByToken(field))
}

/** Codes that lead to the operator's web address lead here, where the app looks for it. */
const ownCodes = (path: string, { url }: Request) =>
  path.replace(encodeURIComponent('https://qinghe.example'), encodeURIComponent(new URL(url).origin))

function picture(path: string) {
  const drawn = draw(path)
  if (!drawn) return new Response(null, { status: 404 })
  return new Response(drawn, { headers: { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=86400' } })
}
