import { readdirSync, readFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { configDefaults, defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { shiftClock } from './scripts/shiftClock.ts'

/** Runs the slowest test files first, so that the other files can run beside them. */
class SlowestFirstSequencer extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const isSlow = ({ moduleId }: TestSpecification) => /\/(pages|damaged\w*|forms|ways)\.test\.ts$/.test(moduleId)
    // Keep the files of each project together, because Vitest only reuses a process for the next file of a project.
    const filesByProject = (await super.sort(files)).toSorted((a, b) => a.project.name.localeCompare(b.project.name))
    return [...filesByProject.filter(isSlow), ...filesByProject.filter((file) => !isSlow(file))]
  }
}

/** Returns how far a local time is ahead of the clock, in milliseconds. */
function getClockOffset(localTime: string) {
  const time = new Date(localTime.replace(' ', 'T'))
  // JavaScript accepts February 30 as March 2, so check whether the day is still the same.
  const isValid = /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(localTime) && time.getDate() === Number(localTime.slice(8, 10))
  if (!isValid) throw new Error(`TEST_TIME must be a local time such as "2027-02-28 23:45", not "${localTime}".`)
  return time.getTime() - Date.now()
}

/**
 * Returns the Node options of all test processes. If the environment variable TEST_TIME contains a local time, these
 * options set the clock to it. Node has to do this before it loads Vitest, because `vi.useRealTimers` restores the clock
 * that Vitest has found.
 */
function getNodeOptions() {
  const { TEST_TIME } = process.env
  if (!TEST_TIME) return []
  const code = `(${shiftClock})(${getClockOffset(TEST_TIME)})`
  return ['--import', `data:text/javascript,${encodeURIComponent(code)}`]
}
const execArgv = getNodeOptions()

const unitTestOptions = {
  execArgv,
  environment: 'happy-dom',
  setupFiles: ['build/unitTestSetup.ts'],
  testTimeout: 20_000,
  // After each test file, the setup file waits for modules that are still loading. This takes long on a busy machine.
  hookTimeout: 60_000,
  server: { deps: { inline: ['vant'] } },
}

/**
 * Unit tests that replace modules with `vi.mock`. A replaced module affects the whole process, so each of these test
 * files runs in a separate process. All other unit tests share processes, which only have to load the app once.
 */
const testsWithMockedModules = ['src', 'server', 'build']
  .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`))
  .filter((file) => file.endsWith('.test.ts') && readFileSync(file, 'utf8').includes('vi.mock('))
  .map((file) => file.replaceAll('\\', '/'))

/**
 * Unit tests are next to the files that they test. The tests in `tests/` run the built app, mostly in a real browser.
 */
export default defineConfig({
  test: {
    sequence: { sequencer: SlowestFirstSequencer },
    // More workers would only slow each other down, because a single browser test can already use several CPU cores.
    maxWorkers: availableParallelism(),
    projects: [
      {
        extends: './vite.config.ts',
        test: {
          ...unitTestOptions,
          name: 'unit',
          isolate: false,
          include: ['{src,server,build}/**/*.test.ts'],
          exclude: [...configDefaults.exclude, ...testsWithMockedModules],
        },
      },
      {
        extends: './vite.config.ts',
        test: { ...unitTestOptions, name: 'unit alone', include: testsWithMockedModules },
      },
      {
        resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
        test: {
          name: 'browser',
          execArgv,
          include: ['tests/**/*.test.ts'],
          isolate: false,
          setupFiles: ['tests/setup.ts'],
          globalSetup: 'tests/build.ts',
          // The longest tests take a minute on an idle machine, and more than two minutes if other processes use all
          // processors.
          testTimeout: 300_000,
          hookTimeout: 300_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
})
