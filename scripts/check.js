/** Format, style and types, side by side. */
import { spawn } from 'node:child_process'
import { rmSync } from 'node:fs'
import { createServer } from 'vite'

// The list of parts that templates use without an import: the server writes it when there is none.
rmSync('src/components.d.ts', { force: true })
const server = await createServer({
  logLevel: 'error',
  cacheDir: 'node_modules/.cache/check',
  server: { middlewareMode: true },
})
await server.close()

const checks = [
  'oxfmt --check .',
  'eslint --concurrency=auto --cache --cache-location node_modules/.cache/eslint',
  'vue-tsc --noEmit --incremental --tsBuildInfoFile node_modules/.cache/types.tsbuildinfo',
]
const results = await Promise.all(
  checks.map(
    (command) =>
      new Promise((done) => {
        const child = spawn(command, { shell: true })
        let output = ''
        for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text))
        child.on('close', (code) => {
          console.info(`${code ? '✗' : '✓'} ${command}`)
          if (code) console.info(output)
          done(code)
        })
      }),
  ),
)
process.exit(results.some(Boolean) ? 1 : 0)
