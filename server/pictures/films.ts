import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { storeFile } from '../files.ts'

const here = fileURLToPath(import.meta.url)

/** Short films of the project's own, kept as records name them: /film/barn.mp4. */
for (const name of ['barn', 'noodles']) {
  const { buffer } = new Uint8Array(readFileSync(here.replace('films.ts', `${name}.mp4`)))
  storeFile(`film/${name}.mp4`, 'video/mp4', buffer)
}
