import type { Plugin, Rolldown } from 'vite'

const last = (file: string) => file.replace(/.*\//, '')

/**
 * Browsers fetch no more than six files at a time, so the styles that belong to one file of code alone come within it. Whoever
 * would fetch them with that is sent to styles that are there.
 */
function putStylesInCode(bundle: Rolldown.OutputBundle, chunks: Rolldown.OutputChunk[], there: string) {
  const users = new Map<string, Rolldown.OutputChunk[]>()
  for (const chunk of chunks) {
    for (const style of chunk.viteMetadata!.importedCss) users.set(style, [...(users.get(style) ?? []), chunk])
  }
  const moved = new Set<string>()
  for (const [style, [chunk, ...others]] of users) {
    const asset = bundle[style]
    if (others.length || style === there || asset?.type !== 'asset') continue
    const css = JSON.stringify(String(asset.source).trim())
    chunk!.code += `\n;document.head.appendChild(document.createElement("style")).textContent=${css}`
    delete bundle[style]
    moved.add(last(style))
  }
  for (const chunk of chunks) {
    chunk.code = chunk.code.replace(/"([^"]*\/)([^"/]+\.css)"/g, (text, folder, style) =>
      moved.has(style) ? `"${folder}${last(there)}"` : text,
    )
  }
}

const entry = /\(\)\s*=>\s*(\w+)\(\(\)\s*=>\s*import\([`"]\.\/([^`"]+\.js)[`"]\),\s*__vite__mapDeps\(\[([\d,]+)\]\)\)/g

/** Names what several pages share by number, and says only once how a page is fetched. */
function shorten({ code, dynamicImports }: Rolldown.OutputChunk, there: string[]) {
  const names = /\.f\s*=\s*\[(.*?)\]/.exec(code)?.[1]
  const entries = [...code.matchAll(entry)]
  // A page that comes with the first files is written in another form, and needs nothing shortened.
  const listed = dynamicImports.filter((file) => !there.includes(last(file)))
  if (!names || entries.length < listed.length)
    throw new Error(
      'Vite writes the list of pages in another way than build/pageList.ts can read. Does `base` begin with a slash?',
    )
  const all = JSON.parse(`[${names}]`) as string[]
  const folder = all[0]!.slice(0, -last(all[0]!).length)
  const pages = entries.map(([text, fetch, name, needs]) => {
    const files = needs!.split(',').map((at) => last(all[Number(at)]!))
    return { text, fetch, name, needs: files.filter((file) => file !== name && !there.includes(file)) }
  })
  const shared = [...new Set(pages.flatMap(({ needs }) => needs))]
  const short = new Map(
    pages.map(({ text, name, needs }) => [
      text,
      `$page("${name!.slice(0, -3)}",[${needs.map((file) => shared.indexOf(file)).join()}])`,
    ]),
  )
  return `${code.replace(entry, (text) => short.get(text)!).replace(/^const __vite__mapDeps.*?;\n/, '')}
const $shared=${JSON.stringify(shared)};
function $page(name,needs){return()=>${pages[0]!.fetch}(()=>import("./"+name+".js"),[name+".js"].concat(needs.map(at=>$shared[at])).map(file=>"${folder}"+file),import.meta.url)}
const __vite__mapDeps=()=>[];`
}

/** Nobody gets a page without the list that says where the code of each lies, and on a far network all wait for it. */
export function compactPageList(): Plugin {
  return {
    name: 'page-list',
    enforce: 'post',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((one) => one.type === 'chunk')
        const named = (wanted: string) => chunks.find(({ name }) => name === wanted)!
        const { fileName, imports, viteMetadata } = named('first')
        const [styles = ''] = viteMetadata!.importedCss
        putStylesInCode(bundle, chunks, styles)
        const list = named('every-page')
        list.code = shorten(list, [fileName, ...imports, styles].map(last))
      },
    },
  }
}
