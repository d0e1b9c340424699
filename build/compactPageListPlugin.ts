import type { Plugin, Rolldown } from 'vite'

const getFileName = (path: string) => path.replace(/.*\//, '')

/** Returns the chunks that load each stylesheet, keyed by the stylesheet's path. */
function groupChunksByStylesheet(chunks: Rolldown.OutputChunk[]) {
  const chunksByStylesheet = new Map<string, Rolldown.OutputChunk[]>()
  for (const chunk of chunks) {
    for (const stylesheet of chunk.viteMetadata!.importedCss) {
      chunksByStylesheet.set(stylesheet, [...(chunksByStylesheet.get(stylesheet) ?? []), chunk])
    }
  }
  return chunksByStylesheet
}

/**
 * Moves each stylesheet that only one chunk needs into the code of that chunk. Browsers load no more than six files at
 * a time, so pages with fewer files open faster. Code that still refers to a removed stylesheet gets the URL of
 * `startStylesheet` instead, which has already loaded by then.
 */
function inlineStylesheets(bundle: Rolldown.OutputBundle, chunks: Rolldown.OutputChunk[], startStylesheet: string) {
  const inlinedFileNames = new Set<string>()
  for (const [stylesheet, [chunk, ...otherChunks]] of groupChunksByStylesheet(chunks)) {
    const asset = bundle[stylesheet]
    if (otherChunks.length || stylesheet === startStylesheet || asset?.type !== 'asset') continue
    const css = JSON.stringify(String(asset.source).trim())
    chunk!.code += `\n;document.head.appendChild(document.createElement("style")).textContent=${css}`
    delete bundle[stylesheet]
    inlinedFileNames.add(getFileName(stylesheet))
  }

  const stylesheetUrl = /"([^"]*\/)([^"/]+\.css)"/g
  for (const chunk of chunks) {
    chunk.code = chunk.code.replace(stylesheetUrl, (url, folder, fileName) =>
      inlinedFileNames.has(fileName) ? `"${folder}${getFileName(startStylesheet)}"` : url,
    )
  }
}

/**
 * Matches Vite's code for one page: `() => preload(() => import("./page.js"), __vite__mapDeps([1, 2]))`. The numbers
 * are indexes in a list of files that the page needs.
 */
const pageLoaderPattern =
  /\(\)\s*=>\s*(\w+)\(\(\)\s*=>\s*import\([`"]\.\/([^`"]+\.js)[`"]\),\s*__vite__mapDeps\(\[([\d,]+)\]\)\)/g

/**
 * Returns shorter code for the chunk with the page list, which contains a function for loading each page. The shorter
 * code calls `$page` for each page, and leaves out `startFiles`, because they have already loaded by then.
 */
function shortenPageList({ code, dynamicImports }: Rolldown.OutputChunk, startFiles: string[]) {
  const fileListText = /\.f\s*=\s*\[(.*?)\]/.exec(code)?.[1]
  const pageLoaders = [...code.matchAll(pageLoaderPattern)]
  if (!fileListText || pageLoaders.length < dynamicImports.length) {
    throw new Error(
      "build/compactPageListPlugin.ts can't read the page list that Vite has generated. Make sure that `base` starts " +
        'with a slash. If it does, adapt `pageLoaderPattern` to the code that this version of Vite generates.',
    )
  }

  const filePaths = JSON.parse(`[${fileListText}]`) as string[]
  const folder = filePaths[0]!.slice(0, -getFileName(filePaths[0]!).length)
  const pages = pageLoaders.map(([loaderCode, preloadFunction, pageFile, fileIndexes]) => {
    const files = fileIndexes!.split(',').map((index) => getFileName(filePaths[Number(index)]!))
    const neededFiles = files.filter((file) => file !== pageFile && !startFiles.includes(file))
    return { loaderCode, preloadFunction, pageName: pageFile!.slice(0, -'.js'.length), neededFiles }
  })
  const sharedFiles = [...new Set(pages.flatMap(({ neededFiles }) => neededFiles))]

  const shortLoaders = new Map<string, string>()
  for (const { loaderCode, pageName, neededFiles } of pages) {
    const fileIndexes = neededFiles.map((file) => sharedFiles.indexOf(file))
    shortLoaders.set(loaderCode, `$page("${pageName}",[${fileIndexes.join()}])`)
  }
  const shortCode = code
    .replace(pageLoaderPattern, (loaderCode) => shortLoaders.get(loaderCode)!)
    .replace(/^const __vite__mapDeps.*?;\n/, '')
  const { preloadFunction } = pages[0]!
  return `${shortCode}
const $shared=${JSON.stringify(sharedFiles)};
function $page(name,fileIndexes){
  return()=>{
    const files=[name+".js"].concat(fileIndexes.map(index=>$shared[index]));
    return ${preloadFunction}(()=>import("./"+name+".js"),files.map(file=>"${folder}"+file),import.meta.url)
  }
}`
}

/**
 * Makes the file with the page list smaller. The app has to load this file before it can open any page except the home
 * tab, so every kilobyte matters on a slow network.
 */
export function compactPageListPlugin(): Plugin {
  return {
    name: 'compact-page-list',
    enforce: 'post',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const getChunk = (chunkName: string) => chunks.find(({ name }) => name === chunkName)!

        const startChunk = getChunk('first')
        if (startChunk.imports.length) {
          throw new Error(
            `The home tab now also needs the file ${startChunk.imports.join()}. On a slow network, this delays the ` +
              'first screen by half a second. Usually, the reason is that `import()` or `import.meta.glob` loads a ' +
              'module that the home tab has already imported. Import this module normally instead.',
          )
        }
        const [startStylesheet = ''] = startChunk.viteMetadata!.importedCss
        inlineStylesheets(bundle, chunks, startStylesheet)

        const startFiles = [startChunk.fileName, startStylesheet].map(getFileName)
        const pageList = getChunk('every-page')
        pageList.code = shortenPageList(pageList, startFiles)
      },
    },
  }
}
