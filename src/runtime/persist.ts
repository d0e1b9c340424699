import { getCurrentInstance, getCurrentScope, inject, isRef, onScopeDispose, ref, watch, type Ref } from 'vue'
import { pageKey } from './page'

/*
 * Keeps the user's unsent input when the phone closes the app.
 *
 * Phones that run out of memory close the app while the camera or WeChat is open. If the user opens the app again
 * within half an hour, the app restores the open pages. The pages load their data again, and then the user's changes
 * are filled in. So only these changes are saved, never values from the page or the server, and never passwords or
 * codes.
 *
 * Call `persist` to register a form, `prefill` to fill in the server's values, and `markSaved` when the server has
 * saved the user's changes. `app/savedState` saves all changes while the app is in the background, and restores them
 * only for the same user.
 */

type Values = Record<string, unknown>
/**
 * The new values of the fields that the user has changed. Each value is wrapped in an array, which is empty if the
 * value is undefined.
 */
type Changes = Record<string, [unknown?]>

interface TrackedForm {
  target: Values
  /** The serialized value that each field got from the page or the server. Any other value is the user's input. */
  baseline: Map<string, string>
  /** Fields that are never saved, such as passwords. */
  secretFields: string[]
  /** Groups of fields that belong together, such as province, city and district. */
  fieldGroups: string[][]
}

const trackedForms = new WeakMap<object, TrackedForm>()
/** The forms that are saved while the app is in the background, keyed by a unique name. */
const persistedForms = new Map<string, TrackedForm>()
/** Changes from before the phone closed the app, for forms that haven't been created again yet. */
let unrestoredChanges: Record<string, Changes> = {}

/** Returns the names of a form's fields. A ref counts as a form with the single field `value`. */
const getFieldNames = (target: object) => (isRef(target) ? ['value'] : Object.keys(target))
/** Converts a field's value to text for comparing it. A missing value is the same as an empty string. */
const serializeValue = (value: unknown) => JSON.stringify(value ?? '')
function serializeAllFields(values: Values) {
  return new Map(getFieldNames(values).map((name) => [name, serializeValue(values[name])]))
}

/** Whether the user has changed a field or another field of the same group. */
function isFieldDirty({ target, baseline, fieldGroups }: TrackedForm, name: string) {
  // For example, if the user has changed the city, the province counts as changed too. Otherwise the new city could be
  // combined with the province from the server.
  const group = fieldGroups.find((names) => names.includes(name)) ?? [name]
  return group.some((field) => {
    const originalValue = baseline.get(field) ?? serializeValue('')
    return serializeValue(target[field]) !== originalValue
  })
}

/** Returns the user's changes to a form, without secret fields such as passwords. */
function getFormChanges(form: TrackedForm): Changes {
  const changes: Changes = {}
  for (const name of getFieldNames(form.target)) {
    if (form.secretFields.includes(name) || !isFieldDirty(form, name)) continue
    const value = form.target[name]
    // An empty array stands for undefined, which can't be saved as JSON.
    changes[name] = value === undefined ? [] : [value]
  }
  return changes
}

/**
 * Returns the user's changes to all forms, keyed by form. Includes changes from before a restart that haven't been
 * restored yet.
 */
export function getPersistedState(): Record<string, Changes> {
  const currentChanges = Object.fromEntries([...persistedForms].map(([key, form]) => [key, getFormChanges(form)]))
  return { ...unrestoredChanges, ...currentChanges }
}

/**
 * Restores the user's changes from before the phone closed the app. Forms that don't exist yet get their changes when
 * their page is shown again.
 */
export function restorePersistedState(changes: Record<string, unknown>) {
  unrestoredChanges = changes as typeof unrestoredChanges
  persistedForms.forEach(restoreFormChanges)
}

/** Fills the user's changes from before the restart into a form. */
function restoreFormChanges({ target, baseline }: TrackedForm, key: string) {
  const changes = Object.entries(unrestoredChanges[key] ?? {})
  delete unrestoredChanges[key]
  for (const [field, [value]] of changes) {
    // Use `Reflect.set`, because an assignment would throw an error if the field is computed.
    Reflect.set(target, field, value)
    markFieldDirty(baseline, field)
  }
}

/**
 * Marks a field as changed by the user, whatever its value is. So if the user has emptied the field, `prefill` doesn't
 * fill it in again.
 */
function markFieldDirty(baseline: TrackedForm['baseline'], field: string) {
  // A serialized value is never an empty string, so every value of the field differs from this baseline.
  baseline.set(field, '')
}

/**
 * Starts tracking which fields of a form the user changes. `persist` also does this, so only call this function for
 * forms that are prefilled before `persist` or without it.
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
 * Fills a form with the server's values, but keeps the fields that the user has changed. Fields for which `isLocked`
 * returns true always get the server's value. Call this again whenever the server sends new values.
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
  // Choose the fields before filling any, because filling one field would make the other fields of its group dirty.
  const fieldsToFill = names.filter((name) => isLocked(name) || !isFieldDirty(form, name))
  for (const name of fieldsToFill) Reflect.set(target, name, newValues[name])
  for (const name of names) form.baseline.set(name, serializeValue(newValues[name]))
}

/**
 * Returns the fields that the user has changed since the form was last prefilled or saved, with their values. Includes
 * changes from before a restart of the app.
 */
export function getDirtyFields<Target extends object>(target: Target) {
  const form = trackedForms.get(target)!
  const dirtyFields = Object.entries(target).filter(([name]) => isFieldDirty(form, name))
  return Object.fromEntries(dirtyFields) as Partial<Target>
}

/**
 * Marks a form as saved, so that its fields no longer count as changed. If the user could edit the form while it was
 * being sent, pass the sent values as `savedValues`.
 */
export function markSaved<Target extends object>(target: Target, savedValues: object = target) {
  trackedForms.get(target)!.baseline = serializeAllFields(savedValues as Values)
}

/**
 * Keeps the changed fields marked as changed, even if the user restores their old values. Call this if the server
 * hasn't responded to a form. The server may have saved the new values, so the app must then send the old values again.
 */
export function keepFieldsDirty(target: object) {
  const form = trackedForms.get(target)!
  for (const name of getFieldNames(target)) {
    if (isFieldDirty(form, name)) markFieldDirty(form.baseline, name)
  }
}

/**
 * Returns a unique key for a form of the current component: the page's id, the component's name and a number. Returns
 * undefined outside a page.
 */
function createPersistKey() {
  const component = getCurrentInstance()
  // Without a scope, for example while a template is being rendered, the form could never be unregistered.
  if (!component || !getCurrentScope()) return undefined
  const page = inject(pageKey, undefined)
  if (!page) return undefined
  const prefix = `${page.id} ${component.type.__name}`
  let index = 0
  while (persistedForms.has(`${prefix} ${index}`)) index++
  return `${prefix} ${index}`
}

/**
 * Keeps the user's changes to a ref or a reactive object when the phone closes the app. `useFormFields` calls this for
 * forms. Pages call it for other state:
 *
 *     const step = persist(ref(0))
 *
 * State outside a page needs a `name`.
 *
 * The object can also have a getter and a setter. The getter must then return the restored value until the page has
 * loaded its data. Otherwise the value is lost if the phone closes the app again before that.
 */
export function persist<Target extends object>(
  target: Target,
  name?: string,
  { secretFields = [], fieldGroups = [] }: Partial<Pick<TrackedForm, 'secretFields' | 'fieldGroups'>> = {},
): Target {
  const form = trackedForms.get(trackChanges(target))!
  form.secretFields.push(...secretFields)
  form.fieldGroups.push(...fieldGroups)
  // Several components can edit the same form, which must only be registered once.
  const isRegistered = [...persistedForms.values()].includes(form)
  const key = isRegistered ? undefined : (name ?? createPersistKey())
  if (!key) return target
  persistedForms.set(key, form)
  restoreFormChanges(form, key)
  const ignoreMissingScope = true
  onScopeDispose(() => persistedForms.delete(key), ignoreMissingScope)
  return target
}

/**
 * Returns a copy of data that the previous page has passed on through shared state, such as the store. If the phone
 * closes the app, the shared state may be lost, but the copy is restored.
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
 * for the same row again, and never for another row. This also works if the sheet clears the form when it opens.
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
  // With 'post', this runs after the sheet's own watchers, which may clear the form.
  watch(isShown, restoreInput, { flush: 'post' })
}

/**
 * Persists which row of a list the user has selected. Only saves the row's key. After a restart, the row is selected
 * again as soon as the list has loaded and contains the row.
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
      // Ignore the saved key if a row is already selected. Otherwise, when the user clears the selection, the saved row
      // would be selected.
      if (!selection.value) restoredKey = savedKey
    },
  })
  function restoreSelection(rows: readonly Row[]) {
    const row = restoredKey === undefined ? undefined : rows.find((row) => getKey(row) === restoredKey)
    if (!row) return
    restoredKey = undefined
    selection.value ??= row
  }
  // With 'sync', the row is selected as soon as the rows arrive. Other code of the page may need the selection then.
  watch(getRows, restoreSelection, { flush: 'sync' })
}
