import { getCurrentInstance, getCurrentScope, inject, isRef, onScopeDispose, ref, watch, type Ref } from 'vue'
import { pageKey } from './page'

/*
 * Phones that run out of memory close the app while the camera or WeChat is open. If the user opens the app
 * again within half an hour, it restores the open pages. The pages load their data again, and the user's unsent
 * input is put back on top of it. So only the user's own changes are saved, never values from the page or the
 * server, and never passwords or codes.
 *
 * `persist` registers a form, `prefill` fills in the server's values, and `markSaved` ends the tracking of
 * changes that the server has saved. `app/savedState` saves all changes while the app is in the background, and
 * restores them only for the same user.
 */

type Values = Record<string, unknown>
/** The fields that a user has changed. Each value is wrapped in an array, which is empty if the value is undefined. */
type Changes = Record<string, [unknown?]>

interface TrackedForm {
  target: Values
  /** The serialized value that the page itself has put into each field. Any other value is the user's input. */
  baseline: Map<string, string>
  /** Fields that are never saved, such as passwords. */
  secretFields: string[]
  /** Fields that form one value together, such as province, city and district. */
  fieldGroups: string[][]
}

const trackedForms = new WeakMap<object, TrackedForm>()
/** The forms that are saved while the app is in the background, by their unique key. */
const persistedForms = new Map<string, TrackedForm>()
/** Changes from before the phone closed the app. They wait here until their form exists again. */
let unrestoredChanges: Record<string, Changes> = {}

const getFieldNames = (target: object) => (isRef(target) ? ['value'] : Object.keys(target))
const serializeValue = (value: unknown) => JSON.stringify(value ?? '')
function serializeAllFields(values: Values) {
  return new Map(getFieldNames(values).map((name) => [name, serializeValue(values[name])]))
}

/** Whether the user has changed a field, or another field of the same group. */
function isFieldDirty({ target, baseline, fieldGroups }: TrackedForm, name: string) {
  // Treat a region as a whole. A changed city must not be combined with the old province.
  const group = fieldGroups.find((names) => names.includes(name)) ?? [name]
  return group.some((field) => serializeValue(target[field]) !== (baseline.get(field) ?? serializeValue('')))
}

function getFormChanges(form: TrackedForm): Changes {
  const changes: Changes = {}
  for (const name of getFieldNames(form.target)) {
    if (form.secretFields.includes(name) || !isFieldDirty(form, name)) continue
    const value = form.target[name]
    changes[name] = value === undefined ? [] : [value]
  }
  return changes
}

/** Returns the user's changes on all pages, including restored changes whose page hasn't been shown again yet. */
export function getPersistedState(): Record<string, Changes> {
  const currentChanges = Object.fromEntries([...persistedForms].map(([key, form]) => [key, getFormChanges(form)]))
  return { ...unrestoredChanges, ...currentChanges }
}

/**
 * Restores the user's changes from before the phone closed the app. Each form gets its changes as soon as it exists.
 */
export function restorePersistedState(changes: Record<string, unknown>) {
  unrestoredChanges = changes as typeof unrestoredChanges
  persistedForms.forEach(restoreFormChanges)
}

function restoreFormChanges({ target, baseline }: TrackedForm, key: string) {
  const changes = Object.entries(unrestoredChanges[key] ?? {})
  delete unrestoredChanges[key]
  for (const [field, [value]] of changes) {
    // A computed field can't be set. `Reflect.set` ignores such a field instead of throwing an error.
    Reflect.set(target, field, value)
    markFieldDirty(baseline, field)
  }
}

/**
 * Marks a field as changed by the user, whatever its value. The user may have emptied a field, and the
 * server's value must not fill it again.
 */
function markFieldDirty(baseline: TrackedForm['baseline'], field: string) {
  // No serialized value is an empty string, so every value differs from this baseline.
  baseline.set(field, '')
}

/**
 * Starts to track which fields the user changes. `persist` does this itself, so only call this function if
 * `prefill` comes before `persist`.
 */
export function trackChanges<Target extends object>(target: Target) {
  if (!trackedForms.has(target)) {
    const values = target as Values
    trackedForms.set(target, {
      target: values,
      baseline: serializeAllFields(values),
      secretFields: [],
      fieldGroups: [],
    })
  }
  return target
}

/**
 * Fills a form with the server's values, but keeps fields that the user has changed. Locked fields always take the
 * server's value. Call it again whenever the server sends new values.
 *
 *     const signature = persist(ref(''))
 *     prefill(signature, { value: me.love_sign ?? '' })
 */
export function prefill<Target extends object>(
  target: Target,
  values: Partial<Target>,
  isLocked: (name: string) => boolean = () => false,
) {
  const form = trackedForms.get(target)!
  const newValues = values as Values
  const names = Object.keys(newValues)
  // Find all fields to fill before filling the first one, because fields of one group count as changed together.
  const fieldsToFill = names.filter((name) => isLocked(name) || !isFieldDirty(form, name))
  for (const name of fieldsToFill) Reflect.set(target, name, newValues[name])
  for (const name of names) form.baseline.set(name, serializeValue(newValues[name]))
}

/**
 * Returns the fields that the user has changed since they were prefilled or saved, even if
 * the app was closed meanwhile.
 */
export function getDirtyFields<Target extends object>(target: Target) {
  const form = trackedForms.get(target)!
  return Object.fromEntries(Object.entries(target).filter(([name]) => isFieldDirty(form, name))) as Partial<Target>
}

/**
 * Marks a form as saved. If the user may have changed it meanwhile, pass the values that were sent as `savedValues`.
 */
export function markSaved<Target extends object>(target: Target, savedValues: object = target) {
  trackedForms.get(target)!.baseline = serializeAllFields(savedValues as Values)
}

/**
 * Keeps all changed fields marked as changed after a form was sent without getting a response. If the user then
 * restores an old value, the field is sent again, because the server may have saved the new value.
 */
export function keepDirtyFields(target: object) {
  const form = trackedForms.get(target)!
  for (const name of getFieldNames(target)) if (isFieldDirty(form, name)) markFieldDirty(form.baseline, name)
}

/**
 * Returns an unused key for a form of the current component, made of the page, the component's name and a
 * number. Returns undefined outside a page.
 */
function createPersistKey() {
  // While a template is being rendered there is no scope, so nothing would tell when the form is no longer used.
  const page = getCurrentScope() && getCurrentInstance() && inject(pageKey, undefined)
  if (!page) return undefined
  const prefix = `${page.id} ${getCurrentInstance()!.type.__name}`
  let index = 0
  while (persistedForms.has(`${prefix} ${index}`)) index++
  return `${prefix} ${index}`
}

/**
 * Keeps the user's changes to a ref or a reactive object when the phone closes the app. `useFormFields` calls this for
 * forms. A page calls it for other state:
 *
 *     const step = persist(ref(0))
 *
 * State that belongs to no page needs a `name`. If the state is a getter with a setter, the getter must
 * return the restored value until the page has loaded its data. Otherwise the value is lost if the phone
 * closes the app again before that.
 */
export function persist<Target extends object>(
  target: Target,
  name?: string,
  { secretFields = [], fieldGroups = [] }: Partial<Pick<TrackedForm, 'secretFields' | 'fieldGroups'>> = {},
): Target {
  const form = trackedForms.get(trackChanges(target))!
  form.secretFields.push(...secretFields)
  form.fieldGroups.push(...fieldGroups)
  // Two `useFormFields` tables can share one form, which must be registered only once.
  const isRegistered = [...persistedForms.values()].includes(form)
  const key = isRegistered ? undefined : (name ?? createPersistKey())
  if (!key) return target
  persistedForms.set(key, form)
  restoreFormChanges(form, key)
  onScopeDispose(() => persistedForms.delete(key), true)
  return target
}

/**
 * Returns a copy of data that the previous page has left in a shared place, such as the store. The copy is restored
 * after the phone has closed the app. By then, the shared place may be empty or contain something else.
 *
 *     const lines = persistCopy(() => [...store.oneGood])
 */
export function persistCopy<Value extends object>(getValue: () => Value) {
  const copy = persist(ref<Value>())
  copy.value ??= getValue()
  return copy.value as Value
}

/**
 * Persists a form in a bottom sheet that can open for different rows. The user's input is restored when the sheet opens
 * for the same row again, and never for another row. The sheet may clear the form when it opens.
 *
 *     persistSheetForm(isShown, () => order?.id, form)
 */
export function persistSheetForm(isShown: Ref<boolean>, getRowId: () => unknown, form: object) {
  const values = form as Values
  /** Restored input by row id. Each entry is removed when the sheet opens for its row. */
  let restoredInput: Record<string, Values> = {}
  persist({
    get sheets() {
      if (!isShown.value) return restoredInput
      const input = Object.fromEntries(getFieldNames(form).map((name) => [name, values[name]]))
      return { ...restoredInput, [String(getRowId())]: input }
    },
    set sheets(savedInput) {
      restoredInput = savedInput
    },
  })
  function restoreInput(isOpening: boolean) {
    if (!isOpening) return
    const { [String(getRowId())]: input, ...otherInput } = restoredInput
    restoredInput = otherInput
    Object.assign(values, input)
  }
  // 'post' runs after the sheet's own watchers, which may clear the form.
  watch(isShown, restoreInput, { flush: 'post' })
}

/**
 * Persists which row of a list the user has selected. Only the row's key is saved. After a restart, the row is selected
 * again as soon as the server returns a list that contains it.
 */
export function persistSelection<Row extends object>(
  selection: Ref<Row | undefined>,
  getRows: () => readonly Row[],
  getKey: (row: Row) => unknown,
) {
  let restoredKey: unknown
  persist({
    get key() {
      return selection.value ? getKey(selection.value) : restoredKey
    },
    set key(savedKey) {
      // Ignore the saved key if a row is selected already. Otherwise the saved row would be selected as soon as
      // the user removes the selection.
      if (!selection.value) restoredKey = savedKey
    },
  })
  function restoreSelection(rows: readonly Row[]) {
    const row = restoredKey === undefined ? undefined : rows.find((row) => getKey(row) === restoredKey)
    if (!row) return
    restoredKey = undefined
    selection.value ??= row
  }
  // Select the row immediately, because other code of the page may depend on the selection when the rows arrive.
  watch(getRows, restoreSelection, { flush: 'sync' })
}
