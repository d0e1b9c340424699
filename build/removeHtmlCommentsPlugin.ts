import type { Plugin } from 'vite'

/** Removes the comments from the HTML page and its inline scripts, so that the page downloads faster. */
export const removeHtmlCommentsPlugin = (): Plugin => ({
  name: 'remove-html-comments',
  apply: 'build',
  transformIndexHtml: (html) => html.replace(/^\s*(\/\/.*|<!--[^]*?-->)\n/gm, ''),
})
