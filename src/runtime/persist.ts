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

interface TrackedForm {
  target: Values
  /** What the page itself has put into each field, as text. What differs is its user's. */
  baseline: Map<string, string>
  /** Fields that are never written down. */
  secretFields: string[]
  /** Fields that are one value, such as the levels of a region. */
  fieldGroups: string[][]
}

const trackedForms = new WeakMap<object, TrackedForm>()
/** Those that last, by name. */
const persistedForms = new Map<string, TrackedForm>()
/** What was written down before the app was closed, until the thing to which it belongs is there again. */
let unrestoredChanges: Record<string, Changes> = {}

const getFieldNames = (thing: object) => (isRef(thing) ? ['value'] : Object.keys(thing))
const serialize = (value: unknown) => JSON.stringify(value ?? '')
const serializeFields = (thing: Values) => new Map(getFieldNames(thing).map((name) => [name, serialize(thing[name])]))

function isDirty({ target, baseline, fieldGroups }: TrackedForm, name: string) {
  // Half of a region that was chosen would make another one with half of what is kept.
  const whole = fieldGroups.find((names) => names.includes(name)) ?? [name]
  return whole.some((one) => serialize(target[one]) !== (baseline.get(one) ?? serialize('')))
}

function getChanges(one: TrackedForm): Changes {
  const changed = getFieldNames(one.target).filter((name) => !one.secretFields.includes(name) && isDirty(one, name))
  return Object.fromEntries(changed.map((name) => [name, one.target[name] === undefined ? [] : [one.target[name]]]))
}

/** What is to be written down. Pages that haven't come up since the start still have theirs. */
export const getPersistedState = (): Record<string, Changes> => ({
  ...unrestoredChanges,
  ...Object.fromEntries([...persistedForms].map(([name, one]) => [name, getChanges(one)])),
})

export function restorePersistedState(changes: Record<string, unknown>) {
  unrestoredChanges = changes as typeof unrestoredChanges
  persistedForms.forEach(restoreChanges)
}

function restoreChanges({ target, baseline }: TrackedForm, name: string) {
  const changes = Object.entries(unrestoredChanges[name] ?? {})
  delete unrestoredChanges[name]
  for (const [field, [value]] of changes) {
    // Some fields are computed and can't be set. This doesn't throw then.
    Reflect.set(target, field, value)
    // No value has this text, so the field counts as changed by the user even if the page begins with the same value: he may
    // have emptied a field that the server fills.
    baseline.set(field, '')
  }
}

/** From now on, what differs from what stands there is its user's. Only who calls `fill` before `lasting` needs it. */
export function trackChanges<Thing extends object>(thing: Thing) {
  if (!trackedForms.has(thing)) {
    const values = thing as Values
    trackedForms.set(thing, { target: values, baseline: serializeFields(values), secretFields: [], fieldGroups: [] })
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
export function prefill<Thing extends object>(
  thing: Thing,
  values: Partial<Thing>,
  isLocked: (name: string) => boolean = () => false,
) {
  const one = trackedForms.get(thing)!
  const now = values as Values
  const names = Object.keys(now)
  const untouched = names.filter((name) => isLocked(name) || !isDirty(one, name))
  for (const name of untouched) Reflect.set(thing, name, now[name])
  for (const name of names) one.baseline.set(name, serialize(now[name]))
}

/** The fields that the user has changed since they were filled or saved, be it before a restart. */
export function getDirtyFields<Thing extends object>(thing: Thing) {
  const one = trackedForms.get(thing)!
  return Object.fromEntries(Object.entries(thing).filter(([name]) => isDirty(one, name))) as Partial<Thing>
}

/** It has been saved: nothing of it, or of `what` was sent, counts as changed any longer. */
export function markSaved<Thing extends object>(thing: Thing, what: object = thing) {
  trackedForms.get(thing)!.baseline = serializeFields(what as Values)
}

/** It was sent, and nobody knows whether it is saved: what the user has changed stays his, also if he now takes it back. */
export function keepDirtyFields(thing: object) {
  const one = trackedForms.get(thing)!
  // As in `restoreChanges`.
  for (const name of getFieldNames(thing)) if (isDirty(one, name)) one.baseline.set(name, '')
}

/** The next of its kind on this page. */
function createPersistKey() {
  // What is made while the page is drawn has no end that could be noticed.
  const page = getCurrentScope() && getCurrentInstance() && inject(pageKey, undefined)
  if (!page) return undefined
  const kind = `${page.id} ${getCurrentInstance()!.type.__name}`
  let at = 0
  while (persistedForms.has(`${kind} ${at}`)) at++
  return `${kind} ${at}`
}

/**
 * What the user changes in it, a ref or a reactive record, is there again when the phone has closed the app. `useFormFields`
 * sees to forms, a page to what it keeps beside:
 *
 *     const step = lasting(ref(0))
 *
 * What belongs to no page has a name. A getter gives back what its setter was handed until the page knows better: the phone
 * may close the app again before that.
 */
export function persist<Thing extends object>(
  thing: Thing,
  name?: string,
  { secretFields = [], fieldGroups = [] }: Partial<Pick<TrackedForm, 'secretFields' | 'fieldGroups'>> = {},
): Thing {
  const one = trackedForms.get(trackChanges(thing))!
  one.secretFields.push(...secretFields)
  one.fieldGroups.push(...fieldGroups)
  // Some forms have two tables.
  const isLiving = [...persistedForms.values()].includes(one)
  const own = isLiving ? undefined : (name ?? createPersistKey())
  if (!own) return thing
  persistedForms.set(own, one)
  restoreChanges(one, own)
  onScopeDispose(() => persistedForms.delete(own), true)
  return thing
}

/**
 * What another page has left in a shared place is this one's own from then on: after a restart something else may lie there,
 * or nothing.
 *
 *     const lines = persistCopy(() => [...store.oneGood])
 */
export function persistCopy<Found extends object>(find: () => Found) {
  const own = persist(ref<Found>())
  own.value ??= find()
  return own.value as Found
}

/**
 * What stood in an open sheet about one of several rows is there again when it opens for the same row, and never for
 * another. The sheet may empty itself as it opens:
 *
 *     persistSheetForm(shown, () => order?.id, form)
 */
export function persistSheetForm(shown: Ref<boolean>, rowOf: () => unknown, form: object) {
  const values = form as Values
  /** By row, until its sheet opens. */
  let left: Record<string, Values> = {}
  persist({
    get sheets() {
      if (!shown.value) return left
      return { ...left, [String(rowOf())]: Object.fromEntries(getFieldNames(form).map((name) => [name, values[name]])) }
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
export function persistSelection<Row extends object>(
  chosen: Ref<Row | undefined>,
  rows: () => readonly Row[],
  keyOf: (row: Row) => unknown,
) {
  let left: unknown
  persist({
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
