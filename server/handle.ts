import { catalogue } from '../src/api/catalogue.ts'
import { refuse, type Area, type Handler } from './area.ts'
import { start } from './areas/start.ts'

/** Every area's endpoints. */
const areas: Area[] = [start]

const handlers = new Map<string, Handler>()
for (const area of areas) {
  for (const [group, methods] of Object.entries(area)) {
    for (const [method, handler] of Object.entries(methods)) {
      const paths = catalogue[group as keyof typeof catalogue] as Record<string, string>
      handlers.set(paths[method]!, handler as Handler)
    }
  }
}

export const serves = (path: string) => path.startsWith('/api/') || path.startsWith('/index/')

export async function handle(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  const handler = handlers.get(pathname)
  if (!handler) {
    console.warn(`nobody answers ${pathname}`)
    return Response.json(refuse('这项服务还没有开放'))
  }
  const fields = (await request.json().catch(() => ({}))) as Record<string, unknown>
  return Response.json(await handler(fields, { userId: 0, request }))
}
