/** Installs the npm packages if they are missing, or if `package-lock.json` has changed since the last installation. */
import { spawnSync } from 'node:child_process'
import { statSync } from 'node:fs'

const projectFolder = new URL('..', import.meta.url)
/** Returns the time at which a file was last changed, or 0 if there is no such file. */
const getChangeTime = (file) => statSync(new URL(file, projectFolder), { throwIfNoEntry: false })?.mtimeMs ?? 0

// npm writes the first of these files at the end of each installation.
if (getChangeTime('node_modules/.package-lock.json') < getChangeTime('package-lock.json')) {
  console.info('Installing npm packages …')
  const { status } = spawnSync('npm ci --no-audit --no-fund --loglevel=error', {
    cwd: projectFolder,
    shell: true,
    stdio: 'inherit',
  })
  process.exit(status ?? 1)
}
