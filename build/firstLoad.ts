import { resolve } from 'node:path'

interface Modules {
  getModuleInfo(id: string): { importedIds: readonly string[]; importers: readonly string[] } | null
}

const roots = ['src/main.ts', 'src/pages/tabBar/index/index.vue'].map((file) => resolve(file))

/**
 * Names the file for whatever the home tab needs, so that the app's first load is one file: on a far network each
 * small one costs as much time as a large one. What grows with every page has no place in it.
 */
export function firstLoad() {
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

const lists = ['runtime/pageFiles', 'runtime/pages', 'api/catalogue', 'api/neverTwice'].map((file) =>
  resolve(`src/${file}.ts`),
)
/** What grows with every page comes in one file, too, once the home tab stands. */
export const growsWithPages = (id: string) => lists.includes(id)

/**
 * The icons and styles of all parts of screens weigh less than the time that a file for each of them costs. What a page
 * alone draws with comes with the page.
 */
export function looks(id: string, modules: Modules) {
  const importers = /virtual:icon/.test(id) ? (modules.getModuleInfo(id)?.importers ?? []) : []
  const isShared = importers.length > 1 || importers.some((one) => !one.includes('/src/pages/'))
  return isShared || /\/src\/(areas|components)\/.*type=style|styles\/rich/.test(id) ? 'looks' : null
}

/** What a few pages share: far more files than weight. Those that bring a large library along come by themselves. */
export const smallParts = /\/src\/(?!areas|pages|.*(LineChart|PlaceMap|clean)\b)|vant\/es/

/** What the pages of one area share. Large libraries that only some of them need stay out of it. */
export const ofArea = (id: string) => /\/src\/areas\/(\w+(?:\/\w+)?)\//.exec(id)?.[1]?.replace('/', '-') ?? null
