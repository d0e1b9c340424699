import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/** Returns a hash that allows an inline script to run, in the format of a Content Security Policy. */
const hashScript = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/**
 * Adds a Content Security Policy to the app's HTML page, so that injected scripts can't run. It allows the app's own
 * files, the inline scripts that are already in the page, and the script that WeChat provides for web pages.
 */
export function addContentSecurityPolicy(html: string) {
  const inlineScripts = [...html.matchAll(/<script>([^]*?)<\/script>/g)].map(([, script]) => script!)
  const allowedScripts = [
    "'self'",
    ...inlineScripts.map(hashScript),
    'https://res.wx.qq.com',
    // The QR code scanner uses WebAssembly. Web views before Chrome 97 run WebAssembly only if `eval` is allowed.
    "'unsafe-eval'",
  ]
  const policy = `script-src ${allowedScripts.join(' ')}; object-src 'none'; base-uri 'self'`
  const metaTag = `<meta http-equiv="Content-Security-Policy" content="${policy}" />`
  // The policy only applies to scripts below its tag, so insert the tag before the first script.
  return html.replace('<script', (firstScript) => metaTag + firstScript)
}

export const contentSecurityPolicyPlugin = (): Plugin => ({
  name: 'content-security-policy',
  apply: 'build',
  transformIndexHtml: { order: 'post', handler: addContentSecurityPolicy },
})
