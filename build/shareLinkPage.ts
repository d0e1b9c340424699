import type { Plugin } from 'vite'

/** Shared links and printed codes lead to this folder. A plain web server has a page only where a file lies. */
const folder = 'index/school/index'

export function shareLinkPage(): Plugin {
  return {
    name: 'shared-links',
    enforce: 'post',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const page = bundle['index.html']
        if (page?.type !== 'asset') throw new Error('The build has no page')
        this.emitFile({ type: 'asset', fileName: `${folder}/index.html`, source: page.source })
      },
    },
  }
}
