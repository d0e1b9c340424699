import { getCurrentInstance, getCurrentScope, inject, isRef, onScopeDispose, ref, watch, type Ref } from 'vue'
import { pageKey } from './page'

/*
 * Phones that are short of memory close the app while the camera or WeChat is open over it. Whoever opens it again within half
 * an hour finds his pages: they are made anew, and load anew, and what he had typed and chosen there is laid over that. So
 * only what he has changed is written down, never what the page or the server has put there, nor a password or code.
 *
 * `lasting` says what comes back, `fill` puts in what the server says, and `settle` tells that it has been saved. `app/reopen`
 * writes all down while the app is in the back, together with whose it is, and hands it back to nobody else.
 */

type Values = Record<string, unknown>
/** What a user has changed, by field. A list holds the value, or nothing where he has left none. */
type Changes = Record<string, [unknown?]>

interface Noted {
  thing: Values
  /** What the page itself has put into each field, as text. What differs is its user's. */
  own: Map<string, string>
  /** Fields that are never written down. */
  secret: string[]
  /** Fields that are one value, such as the levels of a region. */
  joined: string[][]
}

const noted = new WeakMap<object, Noted>()
/** Those that last, by name. */
const living = new Map<string, Noted>()
/** What was written down before the app was closed, until the thing to which it belongs is there again. */
let left: Record<string, Changes> = {}

const namesIn = (thing: object) => (isRef(thing) ? ['value'] : Object.keys(thing))
const asText = (value: unknown) => JSON.stringify(value ?? '')
const copyOf = (thing: Values) => new Map(namesIn(thing).map((name) => [name, asText(thing[name])]))

function isChanged({ thing, own, joined }: Noted, name: string) {
  // Half of a region that was chosen would make another one with half of what is kept.
  const whole = joined.find((names) => names.includes(name)) ?? [name]
  return whole.some((one) => asText(thing[one]) !== (own.get(one) ?? asText('')))
}

function changesOf(one: Noted): Changes {
  const changed = namesIn(one.thing).filter((name) => !one.secret.includes(name) && isChanged(one, name))
  return Object.fromEntries(changed.map((name) => [name, one.thing[name] === undefined ? [] : [one.thing[name]]]))
}

/** What is to be written down. Pages that haven't come up since the start still have theirs. */
export const tellAll = (): Record<string, Changes> => ({
  ...left,
  ...Object.fromEntries([...living].map(([name, one]) => [name, changesOf(one)])),
})

export function takeAll(changes: Record<string, unknown>) {
  left = changes as typeof left
  living.forEach(takeBack)
}

function takeBack({ thing, own }: Noted, name: string) {
  const changes = Object.entries(left[name] ?? {})
  delete left[name]
  for (const [field, [value]] of changes) {
    // Some fields are computed and can't be set. This doesn't throw then.
    Reflect.set(thing, field, value)
    // No value has this text, so the field counts as changed by the user even if the page begins with the same value: he may
    // have emptied a field that the server fills.
    own.set(field, '')
  }
}

/** From now on, what differs from what stands there is its user's. Only who calls `fill` before `lasting` needs it. */
export function note<Thing extends object>(thing: Thing) {
  if (!noted.has(thing)) {
    const values = thing as Values
    noted.set(thing, { thing: values, own: copyOf(values), secret: [], joined: [] })
  }
  return thing
}

/**
 * Puts in what the server says, however often that comes. What the user has changed stays, also after a restart; a locked
 * field always shows what is kept:
 *
 *     const sign = lasting(ref(''))
 *     fill(sign, { value: me.love_sign ?? '' })
 */
export function fill<Thing extends object>(
  thing: Thing,
  values: Partial<Thing>,
  isLocked: (name: string) => boolean = () => false,
) {
  const one = noted.get(thing)!
  const now = values as Values
  const names = Object.keys(now)
  const untouched = names.filter((name) => isLocked(name) || !isChanged(one, name))
  for (const name of untouched) Reflect.set(thing, name, now[name])
  for (const name of names) one.own.set(name, asText(now[name]))
}

/** The fields that the user has changed since they were filled or saved, be it before a restart. */
export function touched<Thing extends object>(thing: Thing) {
  const one = noted.get(thing)!
  return Object.fromEntries(Object.entries(thing).filter(([name]) => isChanged(one, name))) as Partial<Thing>
}

/** It has been saved: nothing of it, or of `what` was sent, counts as changed any longer. */
export function settle<Thing extends object>(thing: Thing, what: object = thing) {
  noted.get(thing)!.own = copyOf(what as Values)
}

/** It was sent, and nobody knows whether it is saved: what the user has changed stays his, also if he now takes it back. */
export function keepTouched(thing: object) {
  const one = noted.get(thing)!
  // As in `takeBack`.
  for (const name of namesIn(thing)) if (isChanged(one, name)) one.own.set(name, '')
}

/** The next of its kind on this page. */
function ownName() {
  // What is made while the page is drawn has no end that could be noticed.
  const page = getCurrentScope() && getCurrentInstance() && inject(pageKey, undefined)
  if (!page) return undefined
  const kind = `${page.id} ${getCurrentInstance()!.type.__name}`
  let at = 0
  while (living.has(`${kind} ${at}`)) at++
  return `${kind} ${at}`
}

/**
 * What the user changes in it, a ref or a reactive record, is there again when the phone has closed the app. `formFields`
 * sees to forms, a page to what it keeps beside:
 *
 *     const step = lasting(ref(0))
 *
 * What belongs to no page has a name. A getter gives back what its setter was handed until the page knows better: the phone
 * may close the app again before that.
 */
export function lasting<Thing extends object>(
  thing: Thing,
  name?: string,
  { secret = [], joined = [] }: Partial<Pick<Noted, 'secret' | 'joined'>> = {},
): Thing {
  const one = noted.get(note(thing))!
  one.secret.push(...secret)
  one.joined.push(...joined)
  // Some forms have two tables.
  const isLiving = [...living.values()].includes(one)
  const own = isLiving ? undefined : (name ?? ownName())
  if (!own) return thing
  living.set(own, one)
  takeBack(one, own)
  onScopeDispose(() => living.delete(own), true)
  return thing
}

/**
 * What another page has left in a shared place is this one's own from then on: after a restart something else may lie there,
 * or nothing.
 *
 *     const lines = takeOver(() => [...store.oneGood])
 */
export function takeOver<Found extends object>(find: () => Found) {
  const own = lasting(ref<Found>())
  own.value ??= find()
  return own.value as Found
}

/**
 * What stood in an open sheet about one of several rows is there again when it opens for the same row, and never for
 * another. The sheet may empty itself as it opens:
 *
 *     lastingSheet(shown, () => order?.id, form)
 */
export function lastingSheet(shown: Ref<boolean>, rowOf: () => unknown, form: object) {
  const values = form as Values
  /** By row, until its sheet opens. */
  let left: Record<string, Values> = {}
  lasting({
    get sheets() {
      if (!shown.value) return left
      return { ...left, [String(rowOf())]: Object.fromEntries(namesIn(form).map((name) => [name, values[name]])) }
    },
    set sheets(kept) {
      left = kept
    },
  })
  function putBack(opens: boolean) {
    if (!opens) return
    const { [String(rowOf())]: mine, ...others } = left
    left = others
    Object.assign(values, mine)
  }
  // After all that the sheet itself does when it opens.
  watch(shown, putBack, { flush: 'post' })
}

/**
 * Of what the server has told, only the key lasts: after a restart it is found anew among what the server tells then, if
 * it is still there.
 */
export function lastingChoice<Row extends object>(
  chosen: Ref<Row | undefined>,
  rows: () => readonly Row[],
  keyOf: (row: Row) => unknown,
) {
  let left: unknown
  lasting({
    get key() {
      return chosen.value ? keyOf(chosen.value) : left
    },
    set key(kept) {
      // Once it is found, its user may do without it.
      if (!chosen.value) left = kept
    },
  })
  function find(all: readonly Row[]) {
    const found = left === undefined ? undefined : all.find((row) => keyOf(row) === left)
    if (!found) return
    left = undefined
    chosen.value ??= found
  }
  // At once: what the page does with its rows may depend on it.
  watch(rows, find, { flush: 'sync' })
}
