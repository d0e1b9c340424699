/** Checks formatting, lint rules and types at the same time. Run it with `npm run check`. */
import { spawn } from 'node:child_process'
import { rmSync } from 'node:fs'
import { createServer } from 'vite'

// The type check needs a current list of the components that templates can use without an import. A Vite server creates
// the list when it starts, but only if the file is missing.
rmSync('src/components.d.ts', { force: true })
const server = await createServer({
  logLevel: 'error',
  cacheDir: 'node_modules/.cache/check',
  server: { middlewareMode: true },
})
await server.close()

/** Runs a command and prints its output if it fails. Returns the exit code. */
function runCheck(command) {
  return new Promise((resolve) => {
    const childProcess = spawn(command, { shell: true })
    let output = ''
    for (const stream of [childProcess.stdout, childProcess.stderr]) stream.on('data', (text) => (output += text))
    childProcess.on('close', (exitCode) => {
      console.info(`${exitCode ? '✗' : '✓'} ${command}`)
      if (exitCode) console.info(output)
      resolve(exitCode)
    })
  })
}

const exitCodes = await Promise.all(
  [
    'oxfmt --check .',
    'eslint --concurrency=auto --cache --cache-location node_modules/.cache/eslint',
    'vue-tsc --noEmit --incremental --tsBuildInfoFile node_modules/.cache/types.tsbuildinfo',
  ].map(runCheck),
)
process.exit(exitCodes.some(Boolean) ? 1 : 0)
