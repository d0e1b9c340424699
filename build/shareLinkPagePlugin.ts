import type { Plugin } from 'vite'

/** The path in all shared links and printed QR codes. */
const shareLinkPath = 'index/school/index'

/**
 * Copies the HTML page to the path that shared links and printed QR codes open. A plain web server only finds a page
 * if there is a file at its path.
 */
export function shareLinkPagePlugin(): Plugin {
  return {
    name: 'share-link-page',
    enforce: 'post',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const page = bundle['index.html']
        if (page?.type !== 'asset') throw new Error("The build hasn't created index.html.")
        this.emitFile({ type: 'asset', fileName: `${shareLinkPath}/index.html`, source: page.source })
      },
    },
  }
}
