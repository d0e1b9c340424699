/**
 * Goes all ways to money, once for each answer that gets lost, is refused or comes late on the way: `npm run ways`. The same
 * order must go out each time. `npm run ways -- mall 8` tries those whose name holds this, on 8 phones side by side.
 */
import { fork, type ChildProcess } from 'node:child_process'
import { preview } from 'vite'
import { localServer } from '../server/plugin.ts'
import { findTokenOf } from '../server/sessions.ts'
import { ways } from '../tests/ways.ts'
import { launch } from './chromium.ts'
import { newPhone } from './phone.ts'
import { faults, learn, tryCase, type Case } from './tryWay.ts'

type Learned = Awaited<ReturnType<typeof learn>>
interface Job {
  /** Its place in the list. */
  way: number
  case?: Case
  deeds?: Learned['deeds']
}

const inChild = process.send?.bind(process)
if (inChild) await holdPhone(inChild)
else await tryAll()

/** Each phone has a town of its own, in a process of its own. */
async function holdPhone(answer: (result: unknown) => unknown) {
  const server = await preview({
    configFile: false,
    build: { outDir: 'node_modules/.cache/town' },
    preview: { port: 0 },
    plugins: [localServer()],
  })
  const app = server.resolvedUrls!.local[0]!
  const browser = await launch()
  const open = ({ as }: { as: string }) => newPhone(browser, app, findTokenOf(as))
  process.on('message', async (job: Job) => {
    const way = ways[job.way]!
    const work = job.case ? tryCase(open, way, job.case, job.deeds!) : learn(open, way)
    const result = await work.catch((error) =>
      job.case ? String(error) : { deeds: [], paths: [], stuck: String(error) },
    )
    answer(result ?? '')
  })
  process.on('disconnect', () => process.exit())
  answer('ready')
}

async function tryAll() {
  const words = process.argv.slice(2)
  const count = Number(words.find(Number)) || 4
  const names = words.filter((word) => !Number(word))
  const unknown = names.find((word) => !ways.some(({ name }) => name.includes(word)))
  if (unknown) {
    console.info(`No way is called "${unknown}". There are:\n${ways.map(({ name }) => name).join('\n')}`)
    process.exit(1)
  }
  const jobs: Job[] = ways.flatMap(({ name }, way) =>
    names.length && !names.some((one) => name.includes(one)) ? [] : [{ way }],
  )
  const wrong: string[] = []
  let tried = 0
  let underWay = 0
  const idle: ChildProcess[] = []
  const tell = (job: Job, what: string) => {
    const line = [ways[job.way]!.name, job.case?.path, job.case?.fault, what].filter(Boolean).join(' · ')
    wrong.push(line)
    console.info(line)
  }
  function take(job: Job, result: unknown) {
    if (job.case) {
      tried++
      if (result) tell(job, String(result))
      return
    }
    const { deeds, paths, stuck } = result as Learned
    if (stuck || !deeds.length) return tell(job, `nobody gets there: stuck at ${stuck ?? 'the end'}`)
    const { to, fields } = deeds.at(-1)!
    console.info(`${ways[job.way]!.name}: ${paths.length} answers before ${to} ${JSON.stringify(fields).slice(0, 160)}`)
    jobs.push(...paths.flatMap((path) => faults.map((fault) => ({ way: job.way, case: { path, fault }, deeds }))))
  }

  await new Promise<void>((done) => {
    const goOn = () => {
      while (idle.length && jobs.length) {
        const phone = idle.pop()!
        const job = jobs.shift()!
        underWay++
        phone.once('message', (result) => {
          underWay--
          idle.push(phone)
          take(job, result)
          goOn()
        })
        phone.send(job)
      }
      if (!jobs.length && !underWay) done()
    }
    for (let n = 0; n < count; n++) {
      const phone = fork(import.meta.filename)
      phone.once('message', () => {
        idle.push(phone)
        goOn()
      })
    }
  })
  for (const phone of idle) phone.disconnect()
  console.info(`${tried} cases on ${ways.length} ways, ${wrong.length} go wrong`)
  process.exitCode = wrong.length ? 1 : 0
}
