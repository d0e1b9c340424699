import { resetTables } from '../server/tables.ts'
import { receivedRequests, resetFaults, setFault } from '../server/faults.ts'
import { needsIdempotencyKey } from '../src/api/idempotency.ts'
import type { Stored } from '../src/common/storage.ts'
import { pageUrl, type QueryValues } from '../src/runtime/pageUrl.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import type { Phone } from './phone.ts'

/** A tap on what bears these words, a field with what is typed there, or whatever else a finger does. */
export type Step = string | readonly [field: string | RegExp, text: string] | ((phone: Phone) => Promise<unknown>)

/** How somebody comes to paying or ordering something. */
export interface Way {
  name: string
  as: string
  path: PagePath
  query?: QueryValues
  /** What earlier pages have left on his phone. */
  kept?: Partial<Stored>
  /** All that he does; the last step hands the order over. */
  steps: Step[]
  /** Closes what comes up by itself and lies over the page. */
  away?: string
}

/** What can happen to an answer, once. */
export const faults = ['lost', 'refused', 'late'] as const
export interface Case {
  /** Whose answer it is. */
  path: string
  fault: (typeof faults)[number]
}

/** One thing that was getMockCalls over: to the server, or to a payment app. */
interface Deed {
  to: string
  fields: Record<string, unknown>
}

declare global {
  /** What the page has said in passing, or asked. */
  var said: string[]
  /** How often something has changed on the screen. */
  var changes: number
}

function listen() {
  globalThis.said = []
  globalThis.changes = 0
  const look = () => {
    globalThis.changes++
    for (const one of document.querySelectorAll('.van-toast, .van-dialog')) {
      const words = one.textContent!.trim()
      if (words && globalThis.said.at(-1) !== words) globalThis.said.push(words)
    }
  }
  const what = { childList: true, characterData: true, attributeFilter: ['aria-busy', 'class'] }
  new MutationObserver(look).observe(document, { subtree: true, ...what })
}

/** What pays has that in its path, and so have a few that only ask. */
const isDeed = (path: string) => needsIdempotencyKey(path) && !/\/(get|search)|List/.test(path)

/** All that was ordered and paid so far, but for what names the login. */
async function deedsOf({ page }: Phone): Promise<Deed[]> {
  const apps = await page.evaluate(() => {
    const { getMockCalls } =
      (window as unknown as { lumaro?: { getMockCalls(service: string): object[] } }).lumaro ?? {}
    return (getMockCalls?.('miniProgram') ?? []).map((fields) => ({ to: '微信小程序', fields }))
  })
  const calls = receivedRequests.filter(({ path }) => isDeed(path)).map(({ path, fields }) => ({ to: path, fields }))
  return [...calls, ...apps].map(({ to, fields }) => {
    const { token: _, path = '', ...rest } = fields as Record<string, unknown>
    const query = Object.fromEntries(new URLSearchParams(String(path).split('?')[1]))
    delete query.token
    return { to, fields: { ...rest, ...query } }
  })
}

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

const nameOf = (step: Step) => (typeof step === 'function' ? step.name : String(step))

async function take(phone: Phone, step: Step) {
  try {
    if (typeof step === 'function') await step(phone)
    else if (typeof step === 'string') await phone.tap(step)
    else await phone.type(step[0], step[1])
    return true
  } catch {
    return false
  }
}

/** Whether anything still comes by itself. Frames tell, not seconds: a busy machine draws them late. */
async function stirs({ page, waiting }: Phone, held: number, frames: number) {
  if (waiting > held) return true
  return page.evaluate(async (count) => {
    const before = globalThis.changes
    for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame)
    return globalThis.changes > before
  }, frames)
}

/** How often one tries again before one gives up. */
const patience = 4

interface Outcome {
  deeds: Deed[]
  /** What the page has said meanwhile. */
  said: string[]
  /** What had to be done again. */
  again: Step[]
  /** Where it doesn't go on. */
  stuck?: string
}

/**
 * Goes the way as fast as a finger can, until what is `expected` has been getMockCalls over; without that it waits at each step
 * for all that comes. Where nothing goes on by itself, `arrive` lets the late answer come. Then one taps again, as people do.
 */
async function go(phone: Phone, way: Way, expected?: Deed[], arrive?: () => void): Promise<Outcome> {
  const { steps } = way
  const outcome: Outcome = { deeds: [], said: [], again: [] }
  let tries = 0
  // What counts seconds is never still.
  const end = Date.now() + 60_000
  const takeIfThere = async (text: string) => (await phone.the(text).first().isVisible()) && take(phone, text)
  let { away } = way
  async function putAway() {
    if (!away || !(await takeIfThere(away))) return false
    away = undefined
    return true
  }
  async function stuckAt(step?: Step) {
    const screen = await phone.page.locator('body').innerText()
    return `"${step ? nameOf(step) : 'the end'}", on the screen: ${screen.replace(/\s+/g, ' ').slice(0, 300)}`
  }
  /** How much had been getMockCalls over before the last step. */
  let before = 0
  async function isOver() {
    outcome.deeds = await deedsOf(phone)
    return outcome.deeds.some(({ to }) => to === expected?.at(-1)?.to)
  }

  for (let at = 0; at <= steps.length;) {
    const step = steps[at]
    if (!expected) {
      await phone.settles()
      await phone.isDrawn()
      await putAway()
      if (at === steps.length - 1) before = (await deedsOf(phone)).length
    }
    if (step ? await take(phone, step) : await isOver()) at++
    else if (Date.now() < end && (await stirs(phone, arrive ? 1 : 0, step ? 30 : 90))) await pause(100)
    else if (!expected && !step) {
      if (outcome.deeds.length === before) outcome.stuck = await stuckAt()
      break
    } else if (await putAway()) continue
    else if (arrive) {
      arrive()
      arrive = undefined
    } else if (tries++ === patience) {
      outcome.stuck = await stuckAt(step)
      break
    } else if (await takeIfThere('重试')) outcome.said.push('重试')
    // What can't be tapped any more has worked, and only takes its time.
    else if (at && (await take(phone, steps[at - 1]!))) outcome.again.push(steps[at - 1]!)
  }
  outcome.said.push(...(await phone.page.evaluate(() => globalThis.said)))
  return outcome
}

/** Goes a way in a fresh town, with a phone that has just been taken out of the pocket. */
async function begin(phone: Phone, way: Way, expected?: Deed[], arrive?: () => void) {
  const { path, query, kept = {} } = way
  phone.limit = 1500
  phone.page.setDefaultTimeout(1500)
  await phone.skipPictures()
  await phone.page.addInitScript(listen)
  await phone.page.addInitScript((values) => {
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
  }, kept)
  await phone.page.goto(`${phone.app}#${pageUrl(path, query)}`)
  return go(phone, way, expected, arrive)
}

type OpenPhone = (person: { as: string }) => Promise<Phone>

/** Every start of the app asks for these, whatever follows: pictures, the phone's number for messages, a reservation. */
const ofEachStart = ['/api/index/GetHttpName', '/api/user/setCid', '/api/consume_subscribe/getBatch']

/** Goes a way with all answers there: what is ordered, and which answers are read before. */
export async function learn(open: OpenPhone, way: Way) {
  resetTables()
  resetFaults()
  const phone = await open(way)
  const { deeds, stuck, said, again } = await begin(phone, way)
  const paths = [...new Set(receivedRequests.map(({ path }) => path))].filter(
    (path) => !isDeed(path) && !ofEachStart.includes(path),
  )
  await phone.close()
  // Who had to tap twice may have ordered two.
  const where = stuck ?? (again.length ? `"${again.map(nameOf).join('", "')}", tapped twice` : undefined)
  return { deeds, paths, stuck: where && `${where} · said: ${said.join(' | ')}` }
}

/** Goes a way on which one answer fails once. Gives back what is wrong with what comes of it, or nothing. */
export async function tryCase(open: OpenPhone, way: Way, { path, fault }: Case, expected: Deed[]) {
  resetTables()
  resetFaults()
  let arrive: (() => void) | undefined
  if (fault === 'late') setFault({ path, times: 1, delay: new Promise<void>((done) => (arrive = done)) })
  else setFault({ path, times: 1, ...(fault === 'lost' ? { lose: true } : { refuse: '系统繁忙' }) })
  const phone = await open(way)
  const { deeds, said, again, stuck } = await begin(phone, way, expected, arrive)
  arrive?.()
  await phone.close()
  phone.errors.length = 0
  const words = [...new Set(said)].join(' | ')
  if (stuck) return `stuck at ${stuck} · said: ${words}`
  const other = differences(expected, deeds)
  if (other) return `${other} · said: ${words}`
  if (again.length && !words)
    return `says nothing, and goes on at the second tap on "${again.map(nameOf).join('", "')}"`
  return undefined
}

/** The hour goes on meanwhile, also in the numbers of orders, and each town has a port of its own. */
const lasting = (value: unknown) =>
  JSON.stringify(value).replace(/ \d\d:\d\d(:\d\d)?|\b1[78]\d{8}\b|(?<=\bQH)\d{12}|localhost:\d+/g, '…')

function differences(expected: Deed[], deeds: Deed[]) {
  const lines = (list: Deed[]) =>
    list.flatMap(({ to, fields }) => [to, ...Object.entries(fields).map(([key, value]) => `${key}=${lasting(value)}`)])
  const [wanted, found] = [lines(expected), lines(deeds)]
  const missing = wanted.filter((line) => !found.includes(line))
  const more = found.filter((line) => !wanted.includes(line))
  if (!missing.length && !more.length && wanted.length === found.length) return ''
  return `orders ${more.join(', ') || 'less or more'} in place of ${missing.join(', ')}`
}
