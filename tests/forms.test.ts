// @vitest-environment happy-dom
// @vitest-environment-options { "settings": { "enableIframePageLoading": true } }
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { VNode } from 'vue'
import type { Phone } from '../scripts/phone.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { setFault } from '../server/faults.ts'
import { openPlainPhone } from './plainPhone.ts'
import { keptFor, samples, visitorOf } from './samples.ts'
import { expectOnlyKnown, pagesToTry } from './tryAll.ts'

declare global {
  /** What the app writes down and takes up again, and all that lasts as it is now; see `build.ts`. */
  var lasting: {
    tellAll(): object
    takeAll(things: object): void
    whole(): [name: string, fields: Record<string, unknown>][]
  }
}

/** What the user has done on a page when the phone closes the app. */
interface Deeds {
  /** The fields that he has filled in, by their names. */
  typed: string[]
  /** The choice that he has tapped, counted from the top; -1 is none. */
  tapped: number
}

let phone: Phone

/** The app starts anew, with what it has written down. Nothing of the page that was open is left. */
async function restart(path: PagePath, left = '{}') {
  await phone?.relaunch('pages/my/give_bose/give_bose')
  phone = await openPlainPhone({ as: visitorOf(path) })
  lasting.takeAll(JSON.parse(left) as object)
}

async function open(path: PagePath, id?: string) {
  await phone.keep(keptFor(path))
  await phone.relaunch(path, samples[path], id)
}

const idOfPage = () => (history.state as { stack: [id: string][] }).stack[0]![0]

/** Each field of all that lasts on the page, as text: also what nobody sees, but is sent. */
function fieldsNow() {
  const start = `${idOfPage()} `
  const here = lasting.whole().filter(([name]) => name.startsWith(start))
  return new Map(
    here.flatMap(([name, fields]) =>
      Object.entries(fields).map(([field, value]) => [
        `${name.slice(start.length)} ${field}`,
        JSON.stringify(value) ?? 'nothing',
      ]),
    ),
  )
}

const visible = <Kind extends HTMLElement>(selector: string) =>
  [...document.querySelectorAll<Kind>(`[data-page]:not(.away) :is(${selector})`)].filter((one) => one.checkVisibility())

/** What can be typed into, by name. Secrets are never written down. */
function typable() {
  const found = new Map<string, HTMLInputElement>()
  for (const field of visible<HTMLInputElement>('textarea, input:not([type=password], [type=radio], [type=file])')) {
    const label = field.closest('label')?.querySelector('.name')?.textContent
    const name = [label, field.getAttribute('aria-label'), field.placeholder].filter(Boolean).join(' ')
    if (field.readOnly || field.disabled || /密码|验证|核验|口令/.test(name)) continue
    const same = [...found.keys()].filter((other) => other.replace(/ #\d+$/, '') === name).length
    found.set(same ? `${name} #${same}` : name, field)
  }
  return found
}

const choices = () =>
  visible<HTMLInputElement>('[role=radio], [role=checkbox], [aria-pressed], [type=radio], .van-rate__item')
const isChosen = (one: HTMLInputElement) =>
  one.checked || ['aria-checked', 'aria-pressed'].some((state) => one.getAttribute(state) === 'true')

async function act({ typed, tapped }: Deeds) {
  const fields = typable()
  for (const name of typed) {
    const field = fields.get(name)
    // It may have gone with what was typed before.
    if (!field?.isConnected) continue
    field.value = '67'
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  // What is typed reaches some forms by way of their page.
  if (typed.length) await phone.settles()
  if (tapped < 0) return
  choices()[tapped]?.click()
  await phone.settles()
}

/** Every second field, so that the others show what the server says. */
function everySecond(from: 0 | 1) {
  const names = [...typable().keys()]
  return names.length > 1 ? names.filter((_, at) => at % 2 === from) : names
}

/** The phone closes the app in the back. */
async function leave(deeds: Deeds) {
  await act(deeds)
  return { deeds, id: idOfPage(), left: JSON.stringify(lasting.tellAll()) }
}

/** Closed when all is there, and while its record is still on the way. */
async function leaveTwice(path: PagePath) {
  const tapped = choices().findIndex((one) => !isChosen(one))
  const late = await leave({ typed: everySecond(0), tapped })
  await restart(path)
  await phone.hold()
  await open(path)
  const early = await leave({ typed: everySecond(1), tapped: -1 })
  await phone.release()
  return { late, early }
}

/** All that a page draws, also what isn't to be seen: a closed pop-up leaves nothing there to tap. */
function* drawnIn(node: VNode): Generator<VNode> {
  yield node
  const parts = [node.component?.subTree, node.children].flat()
  for (const part of parts) if (part && typeof part === 'object' && 'type' in part) yield* drawnIn(part as VNode)
}

/** Opens all that can lie over the page, also where today no row stands whose button does. */
async function openSheets() {
  const { _vnode } = document.querySelector<Element & { _vnode: VNode }>('[data-page]:not(.away) .scroller > .content')!
  for (const { props } of [...drawnIn(_vnode)]) {
    if (props?.show === false) (props['onUpdate:show'] as ((shown: boolean) => void) | undefined)?.(true)
  }
  await phone.settles()
  return visible<HTMLTextAreaElement>('textarea').filter((area) => area.closest('.van-popup'))
}

/** Opens one page after the other, each in the hands of whom it is for. */
async function* openEach() {
  let holder = ''
  for (const path of pagesToTry()) {
    if (holder !== visitorOf(path) || !(await phone.isSignedIn())) await restart(path)
    holder = visitorOf(path)
    await open(path)
    yield path
  }
}

// A form that begins with the hour mustn't differ by the minute in which it was opened.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

test('a form that the phone has closed holds what was typed, and else what the server says now', async () => {
  const faults = new Set<string>()
  const pages: [PagePath, Awaited<ReturnType<typeof leaveTwice>>][] = []
  for await (const path of openEach()) {
    if (fieldsNow().size) pages.push([path, await leaveTwice(path)])
    else if (visible('.form').length) faults.add(`forms · ${path} · doesn't last`)
  }

  setFault({ path: '/api/*', damage: ['newer'] })
  vi.setSystemTime(Date.now() + 3_600_000)
  for (const [path, ways] of pages) {
    let right = new Map<string, string>()
    let done = ''
    for (const [way, { deeds, id, left }] of Object.entries(ways)) {
      // What it must hold is what one gets who opens it now, and does the same there.
      if (done !== JSON.stringify(deeds)) {
        await restart(path)
        await open(path)
        await act(deeds)
        right = fieldsNow()
        done = JSON.stringify(deeds)
      }
      await restart(path, left)
      await open(path, id)
      const now = fieldsNow()
      for (const field of new Set([...right.keys(), ...now.keys()])) {
        const [is, should] = [now.get(field), right.get(field)]
        if (is !== should) faults.add(`forms · ${path} · closed ${way} · ${field} is ${is}, not ${should}`)
      }
    }
  }
  expectOnlyKnown('forms', faults)
}, 600_000)

test('what was typed in a sheet is there when it opens after the phone has closed the app', async () => {
  const faults = new Set<string>()
  for await (const path of openEach()) {
    const areas = await openSheets()
    if (!areas.length) continue
    for (const area of areas) {
      area.value = '67'
      area.dispatchEvent(new Event('input', { bubbles: true }))
    }
    await phone.settles()
    const { id, left } = await leave({ typed: [], tapped: -1 })
    await restart(path, left)
    await open(path, id)
    const now = (await openSheets()).map(({ value }) => value)
    if (now.length !== areas.length || now.some((text) => text !== '67')) {
      faults.add(`forms · ${path} · its sheets hold "${now.join('", "')}"`)
    }
  }
  expectOnlyKnown('forms', faults)
}, 600_000)

/** The phone closes the app later, and others may have changed it by then. */
test.each<PagePath>([
  'pages/my/driverorder/driverInformation',
  'pages/appmerchant/mine/memberSet',
  'pages/userModule/dating/my/myInterest',
])('what has been saved on %s, which stays open, is no longer written down', async (path) => {
  await restart(path)
  await open(path)
  const changed = () => Object.entries(lasting.tellAll()).filter(([name]) => name.startsWith(`${idOfPage()} `))
  const names = () => changed().flatMap(([, fields]) => Object.keys(fields as object))
  await act({ typed: everySecond(0), tapped: -1 })
  expect(names()).not.toEqual([])
  const save = visible('.lm-btn').at(-1)!
  // It rests for a moment after the last one.
  const busy = { timeout: 20_000 }
  await vi.waitUntil(() => save.getAttribute('aria-disabled') === 'false', busy)
  save.click()
  await vi.waitFor(() => expect(names()).toEqual([]), busy)
})
