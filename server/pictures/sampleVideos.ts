import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { storeFile } from '../files.ts'

const folder = dirname(fileURLToPath(import.meta.url))

// Importing this module stores the sample videos under the paths that the sample data uses, such as /film/barn.mp4.
for (const name of ['barn', 'noodles']) {
  const { buffer } = new Uint8Array(readFileSync(join(folder, `${name}.mp4`)))
  storeFile(`film/${name}.mp4`, 'video/mp4', buffer)
}
