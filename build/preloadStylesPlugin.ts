import type { Plugin } from 'vite'

/**
 * Defines `window.applyStyles`. Also applies the styles as soon as the browser has preloaded them, because slow phones
 * need some time for this and are still waiting for the app's code. Like the functions in `prefetchPlugin.ts`, this one
 * runs as an inline script, so it can't use imports or newer syntax.
 */
function preloadStyles() {
  const preloadLink = document.querySelector<HTMLLinkElement>('link[as=style]')!
  let stylesApplied: Promise<unknown> | undefined

  function addStylesheet(resolve: () => void) {
    const link = document.createElement('link')
    link.rel = 'stylesheet'
    link.crossOrigin = ''
    link.href = preloadLink.href
    link.onload = resolve
    link.onerror = () => {
      link.remove()
      setTimeout(() => addStylesheet(resolve), 3000)
    }
    // Pages add their styles at the end of the head. These styles have to override the app's styles.
    preloadLink.after(link)
  }

  window.applyStyles = () => (stylesApplied = stylesApplied || new Promise<void>(addStylesheet))
  preloadLink.onload = window.applyStyles
}

/** Lets the browser show the launch logo before it has loaded the app's stylesheet. */
export const preloadStylesPlugin = (): Plugin => ({
  name: 'preload-styles',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler: (html) =>
      html.replace(
        /<link rel="stylesheet"(.*?)>/,
        (_link, attributes) => `<link rel="preload" as="style"${attributes}><script>(${preloadStyles})()</script>`,
      ),
  },
})
