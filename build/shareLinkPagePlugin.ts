import type { Plugin } from 'vite'

/** The path in the URLs of all shared links and printed QR codes. */
const shareLinkPath = 'index/school/index'

/**
 * Copies the app's HTML page to the path that shared links and printed QR codes open. Without this copy, a plain web
 * server would find no file at that path.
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
