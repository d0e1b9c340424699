import { readdirSync, readFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { configDefaults, defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/**
 * What opens every page, or pays in every way, takes longest, so it begins first. Files share a process only if they follow
 * each other.
 */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const isLong = ({ moduleId }: TestSpecification) => /\/(pages|damaged\w*|forms|ways)\.test\.ts$/.test(moduleId)
    const sorted = (await super.sort(files)).toSorted((a, b) => a.project.name.localeCompare(b.project.name))
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))]
  }
}

const unit = {
  environment: 'happy-dom',
  setupFiles: ['build/unit-setup.ts'],
  // What a test has begun to load still ends after it, which takes a busy machine its time.
  testTimeout: 20_000,
  hookTimeout: 60_000,
  server: { deps: { inline: ['vant'] } },
}
/** A replaced module stays so for its whole process. All other unit tests share one, and load the app once. */
const alone = ['src', 'server', 'build']
  .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`))
  .filter((file) => file.endsWith('.test.ts') && readFileSync(file, 'utf8').includes('vi.mock('))
  .map((file) => file.replaceAll('\\', '/'))

/** Unit tests stand beside what they test; `tests/` runs the built app, mostly in a real browser. */
export default defineConfig({
  test: {
    sequence: { sequencer: LongestFirst },
    // More would only make each of them late: the phones of one file keep several cores busy.
    maxWorkers: availableParallelism(),
    projects: [
      {
        extends: './vite.config.ts',
        test: {
          ...unit,
          name: 'unit',
          isolate: false,
          include: ['{src,server,build}/**/*.test.ts'],
          exclude: [...configDefaults.exclude, ...alone],
        },
      },
      { extends: './vite.config.ts', test: { ...unit, name: 'unit alone', include: alone } },
      {
        resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
        test: {
          name: 'browser',
          include: ['tests/**/*.test.ts'],
          isolate: false,
          setupFiles: ['tests/each.ts'],
          globalSetup: 'tests/build.ts',
          // On a cold, busy machine the first start of the app alone takes many seconds.
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
})
