import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/**
 * Says in the page which scripts may run, whatever else comes to stand there: the app's files, those in the page itself by
 * their hashes, and WeChat's. Web views before Chrome 97 let the code reader run only where `eval` may.
 */
export const addContentSecurityPolicy = (page: string) =>
  page.replace('<script', (first) => {
    const hashes = [...page.matchAll(/<script>([^]*?)<\/script>/g)].map(
      ([, script]) => `'sha256-${createHash('sha256').update(script!).digest('base64')}'`,
    )
    const scripts = ["'self'", ...hashes, 'https://res.wx.qq.com', "'unsafe-eval'"].join(' ')
    const policy = `script-src ${scripts}; object-src 'none'; base-uri 'self'`
    return `<meta http-equiv="Content-Security-Policy" content="${policy}" />${first}`
  })

export const contentSecurityPolicy = (): Plugin => ({
  name: 'own-scripts',
  apply: 'build',
  transformIndexHtml: { order: 'post', handler: addContentSecurityPolicy },
})
