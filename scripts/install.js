/** Installs the npm packages if they are missing, or if `package-lock.json` has changed since the last installation. */
import { spawnSync } from 'node:child_process'
import { statSync } from 'node:fs'

const projectFolder = new URL('..', import.meta.url)
/** Returns the time of a file's last change, or 0 if the file doesn't exist. */
const getChangeTime = (file) => statSync(new URL(file, projectFolder), { throwIfNoEntry: false })?.mtimeMs ?? 0

// npm writes `node_modules/.package-lock.json` at the end of each installation.
if (getChangeTime('node_modules/.package-lock.json') < getChangeTime('package-lock.json')) {
  console.info('Installing npm packages …')
  const { status } = spawnSync('npm ci --no-audit --no-fund --loglevel=error', {
    cwd: projectFolder,
    shell: true,
    stdio: 'inherit',
  })
  process.exit(status ?? 1)
}
