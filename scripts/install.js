/** Installs the packages when there are none, or when the list of them has changed since. */
import { spawnSync } from 'node:child_process'
import { statSync } from 'node:fs'

const changed = (file) => statSync(new URL(`../${file}`, import.meta.url), { throwIfNoEntry: false })?.mtimeMs ?? 0

if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) {
  console.info('Installing packages …')
  const cwd = new URL('..', import.meta.url)
  const { status } = spawnSync('npm ci --no-audit --no-fund --loglevel=error', { cwd, shell: true, stdio: 'inherit' })
  process.exit(status ?? 1)
}
