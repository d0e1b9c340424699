import { catalogue } from '../src/api/catalogue.ts'
import { refuse, type Fields, type Handler } from './area.ts'
import { areas } from './areas.ts'
import { draw } from './pictures/draw.ts'
import { personOf } from './sessions.ts'
import { personById } from './town/people.ts'

const handlers = new Map<string, Handler>()
for (const { byPath = {}, ...groups } of areas) {
  for (const [path, handler] of Object.entries(byPath)) handlers.set(path, handler)
  for (const [group, methods] of Object.entries(groups)) {
    const paths = catalogue[group as keyof typeof catalogue] as Record<string, string>
    for (const [method, handler] of Object.entries(methods)) handlers.set(paths[method]!, handler as Handler)
  }
}

export const serves = (path: string) => /^\/(api|index|img)\//.test(path)

/** Answers any request to the servers that this one stands in for. */
export async function handle(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  if (pathname.startsWith('/img/')) return picture(pathname.slice('/img'.length))
  const handler = handlers.get(pathname)
  if (!handler) {
    console.warn(`nobody answers ${pathname}`)
    return Response.json(refuse('这项服务还没有开放'))
  }
  const fields = await fieldsOf(request)
  const reply = await handler(fields, { request, me: personById(personOf(tokenOf(request, fields))) })
  return reply instanceof Response ? reply : Response.json(reply)
}

async function fieldsOf(request: Request): Promise<Fields> {
  const fields: Fields = Object.fromEntries(new URL(request.url).searchParams)
  const type = request.headers.get('content-type') ?? ''
  if (type.includes('json')) Object.assign(fields, await request.json().catch(() => ({})))
  else if (type.includes('form')) Object.assign(fields, Object.fromEntries(await request.formData()))
  return fields
}

/** The token comes in the header and, but for uploads, in the fields too; two that differ are none. */
function tokenOf(request: Request, fields: Fields): string {
  const header = request.headers.get('token') ?? ''
  const field = String(fields.token ?? header)
  return header && header !== field ? '' : field
}

function picture(path: string) {
  const drawn = draw(path)
  if (!drawn) return new Response(null, { status: 404 })
  return new Response(drawn, { headers: { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=86400' } })
}
