import { resolve } from 'node:path'

/*
 * The functions in this file decide which modules the build combines into one file, called a chunk. Each of them
 * returns the name of a module's chunk, or null to leave the module to the next function in `vite.config.ts`.
 */

/** The bundler's information about all modules. */
interface ModuleGraph {
  getModuleInfo(id: string): { importedIds: readonly string[]; importers: readonly string[] } | null
}

/** The module that starts the app and shows the home tab. The bundler uses "/" in module ids, even on Windows. */
const startModule = resolve('src/main.ts').replaceAll('\\', '/')

/** Returns the ids of a module, and of all modules that it imports directly or indirectly. */
function collectImportedModules(moduleId: string, modules: ModuleGraph) {
  const collectedIds = new Set([moduleId])
  // The loop also visits the modules that it adds to the set.
  for (const id of collectedIds) {
    // Skip the imports of Vant's index, which imports every component. The bundler adds those that the app uses.
    const isVantIndex = /vant\/es\/index\b/.test(id)
    if (isVantIndex) continue
    for (const importedId of modules.getModuleInfo(id)?.importedIds ?? []) collectedIds.add(importedId)
  }
  return collectedIds
}

/**
 * Creates a function that puts everything the home tab needs into a single chunk. On a slow network, each additional
 * file delays the first screen, however small the file is.
 */
export function createStartChunkNamer() {
  let startChunkModules: Set<string> | undefined
  return (id: string, modules: ModuleGraph) => {
    startChunkModules ??= collectImportedModules(startModule, modules)
    return startChunkModules.has(id) ? 'first' : null
  }
}

/**
 * Keeps the lists of all pages and all API methods out of the first chunk, because they grow with every new page. They
 * load after the home tab is visible. The page list has a small chunk of its own, because no other page can open before
 * it has loaded.
 */
export function findPageListChunkName(id: string) {
  const isPageList = /\/src\/runtime\/page(s|Files)\.ts$/.test(id)
  if (isPageList) return 'every-page'
  const isApiMethodList = /\/src\/api\/(catalogue|idempotency)\.ts$/.test(id)
  return isApiMethodList ? 'catalogue' : null
}

const isIconModule = (id: string) => /virtual:icon/.test(id)

/**
 * Returns the name of the area that contains a module, such as `city-forum`. All areas of `dating` count as one, and so
 * do those of `freight`, because nearly every dating or freight page needs most of them.
 */
const findAreaName = (id: string) => /\/src\/areas\/(dating|freight|\w+(?:\/\w+)?)\//.exec(id)?.[1]?.replace('/', '-')

const findPagePath = (id: string) => /\/src\/pages\/.*/.exec(id)?.[0]

/** Returns whether an icon is used by several areas or pages, or by shared code. */
function isSharedIcon(id: string, modules: ModuleGraph) {
  const importers = modules.getModuleInfo(id)?.importers ?? []
  const users = new Set(importers.map((importer) => findAreaName(importer) ?? findPagePath(importer) ?? 'shared code'))
  return users.size > 1 || users.has('shared code')
}

/**
 * Puts the styles of shared components, and icons that several areas use, into one chunk. These files are so small that
 * loading them separately would take longer than loading them all.
 */
export function findSharedStylesChunkName(id: string, modules: ModuleGraph) {
  const isSharedStylesheet = /\/src\/components\/.*type=style|styles\/rich/.test(id)
  const isShared = isIconModule(id) ? isSharedIcon(id, modules) : isSharedStylesheet
  return isShared ? 'looks' : null
}

/** Matches the ids of shared modules, except for those that import a large library. These keep their own chunks. */
const smallSharedModule = /\/src\/(?!areas|pages|.*(LineChart|PlaceMap|sanitizeHtml)\b)|vant\/es/

/** Puts shared code, and code of one area that another area uses, into one chunk instead of many small ones. */
export function findSharedCodeChunkName(id: string, modules: ModuleGraph) {
  const area = findAreaName(id)
  const importers = modules.getModuleInfo(id)?.importers ?? []
  const isUsedByOtherArea = importers.some((importer) => {
    const importingArea = findAreaName(importer)
    return area && importingArea && importingArea !== area
  })
  return smallSharedModule.test(id) || isUsedByOtherArea ? 'core' : null
}

/** Gives each area a chunk for the code that its pages share. Large libraries keep their own chunks. */
export function findAreaChunkName(id: string, modules: ModuleGraph) {
  // An icon has no file in an area's folder, so put it into the chunk of the area that uses it.
  const moduleId = isIconModule(id) ? modules.getModuleInfo(id)?.importers[0] : id
  return (moduleId && findAreaName(moduleId)) ?? null
}
