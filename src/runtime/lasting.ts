import { getCurrentInstance, getCurrentScope, inject, isRef, onScopeDispose, watch, type Ref } from 'vue'
import { pageKey } from './page'

type Things = Record<string, unknown>
interface Lasting {
  thing: object
  /** Fields that are never written down. */
  secret: string[]
}

/** By name. */
const living = new Map<string, Lasting>()
/** What the app has left when it was closed, until the one to whom it belongs is there again. */
let left: Things = {}

const tell = ({ thing, secret }: Lasting) =>
  isRef(thing) ? thing.value : Object.fromEntries(Object.entries(thing).filter(([key]) => !secret.includes(key)))

/** What is to be written down. Pages that haven't come up since the start still have theirs. */
export const tellAll = (): Things => ({
  ...left,
  ...Object.fromEntries([...living].map(([name, one]) => [name, tell(one)])),
})

export function takeAll(things: Things) {
  left = things
  living.forEach(takeBack)
}

function takeBack({ thing }: Lasting, name: string) {
  if (!(name in left)) return
  const kept = left[name]
  delete left[name]
  function put() {
    if (isRef(thing)) (thing as Ref<unknown>).value = kept
    // Some fields only show what stands elsewhere.
    else for (const [key, value] of Object.entries(kept as Things)) Reflect.set(thing, key, value)
  }
  put()
  if (!getCurrentInstance()) return
  // What a page loads would cover it again, until its user goes on.
  const stop = watch(() => (isRef(thing) ? thing.value : { ...thing }), put)
  for (const deed of ['click', 'input', 'closing']) addEventListener(deed, stop, { capture: true, once: true })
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
 * Phones that are short of memory close the app while the camera or WeChat is open over it. What lasts, a ref or a
 * reactive record, is there again at the next start. `formFields` sees to forms, a page to what it keeps beside:
 *
 *     const step = lasting(ref(0))
 *
 * What belongs to no page has a name.
 */
export function lasting<Thing extends object>(thing: Thing, name?: string, secret: string[] = []): Thing {
  // Some forms have two tables.
  const known = [...living.values()].find((one) => one.thing === thing)
  if (known) known.secret.push(...secret)
  const own = known ? undefined : (name ?? ownName())
  if (!own) return thing
  living.set(own, { thing, secret })
  takeBack(living.get(own)!, own)
  if (!name) onScopeDispose(() => living.delete(own))
  return thing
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
