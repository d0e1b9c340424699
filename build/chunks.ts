import { resolve } from 'node:path'

interface Modules {
  getModuleInfo(id: string): { importedIds: readonly string[]; importers: readonly string[] } | null
}

/** As the build names them: with "/", on Windows too. */
const roots = ['src/main.ts', 'src/pages/tabBar/index/index.vue'].map((file) => resolve(file).replaceAll('\\', '/'))

/**
 * Names the file for whatever the home tab needs, so that the app's first load is one file: on a far network each
 * small one costs as much time as a large one. What grows with every page has no place in it.
 */
export function entryChunk() {
  let needed: Set<string> | undefined
  return (id: string, modules: Modules) => {
    if (!needed) {
      needed = new Set(roots)
      // The set grows while it is walked.
      for (const one of needed) {
        // The kit's list of all its parts; what is used of them comes along by itself.
        if (/vant\/es\/index\b/.test(one)) continue
        for (const next of modules.getModuleInfo(one)?.importedIds ?? []) needed.add(next)
      }
    }
    return needed.has(id) ? 'first' : null
  }
}

/** What grows with every page comes once the home tab stands: the list of pages first, since no page can be asked for without. */
export function pageListChunk(id: string) {
  if (/\/src\/runtime\/page(s|Files)\.ts$/.test(id)) return 'every-page'
  return /\/src\/api\/(catalogue|idempotency)\.ts$/.test(id) ? 'catalogue' : null
}

const isIcon = (id: string) => /virtual:icon/.test(id)
/** Nearly every page of matchmaking and freight needs most of its areas, so they come in one file. */
const areaOf = (id: string) => /\/src\/areas\/(dating|freight|\w+(?:\/\w+)?)\//.exec(id)?.[1]?.replace('/', '-')

/** Who draws with an icon: areas, pages, or the shared parts of screens. */
const usersOf = (id: string, modules: Modules) =>
  new Set(
    (modules.getModuleInfo(id)?.importers ?? []).map((one) => areaOf(one) ?? /\/src\/pages\/.*/.exec(one)?.[0] ?? ''),
  )

/**
 * The styles of the shared parts of screens, and the icons that several areas use, weigh less than the time that a file for
 * each of them costs. What an area or a page alone draws with comes with it.
 */
export function sharedStylesChunk(id: string, modules: Modules) {
  const users = isIcon(id) ? usersOf(id, modules) : new Set<string>()
  const isShared = users.size > 1 || users.has('') || /\/src\/components\/.*type=style|styles\/rich/.test(id)
  return isShared ? 'looks' : null
}

const smallParts = /\/src\/(?!areas|pages|.*(LineChart|PlaceMap|sanitizeHtml)\b)|vant\/es/

/**
 * What a few pages share, and what one area borrows from another: far more files than weight. Those that bring a large
 * library along come by themselves.
 */
export function sharedCodeChunk(id: string, modules: Modules) {
  const own = areaOf(id)
  const isLent = own && modules.getModuleInfo(id)?.importers.some((one) => (areaOf(one) ?? own) !== own)
  return smallParts.test(id) || isLent ? 'core' : null
}

/** What the pages of one area share. Large libraries that only some of them need stay out of it. */
export const areaChunk = (id: string, modules: Modules) =>
  areaOf(isIcon(id) ? [...(modules.getModuleInfo(id)?.importers ?? [])][0]! : id) ?? null
