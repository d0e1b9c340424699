import { shallowRef, type ShallowRef } from 'vue'
import { toast } from '@/common/feedback'
import type { PickedPlace } from '@/platform/location'
import type { Choice, Choices } from './choices'
import type { MomentKind } from './moments'

type Name<Form> = Extract<keyof Form, string>

interface Common {
  label?: string
  /** Said when there is nothing, or `check` says no. The field is then marked as needed. */
  ask?: string
  /** Marked as needed though nothing checks it, or not marked though something does. */
  must?: boolean
  /** The value is only shown: always, or as long as the function says so. */
  locked?: boolean | (() => boolean)
  /** Stands in the empty field. */
  hint?: string
  /** Whether what is there is right; a text says what is wrong. `common/checks` has the usual ones. */
  check?: (text: string) => boolean | string
  /** The field is shown, and checked, only then. */
  when?: () => boolean
}

interface One<Form> extends Common {
  name: Name<Form>
}

/** Linked choices may keep each level in a field of its own: `name: ['province', 'city', 'area']`. */
interface Levels<Form> extends Common {
  name: Name<Form> | Name<Form>[]
}

interface Typed<Form> extends One<Form> {
  /** `area` is a long text. Without a kind it is a line of text. */
  kind?: 'text' | 'number' | 'money' | 'phone' | 'password' | 'area'
  /** Stands behind what is typed, such as "元/斤". */
  unit?: string
  /** Most characters that can be typed; an `area` counts them. */
  most?: number
}

interface Chosen<Form> extends Levels<Form> {
  kind: 'choice'
  choices: Choices
  /** What is kept already is called so, for as long as it isn't among the choices. */
  called?: string
  /** For what else follows from the choice; gets the chosen one of each level. */
  picked?: (...chosen: Choice[]) => unknown
}

/** Any number of a few choices, joined with "/" in the order of the list. */
interface Several<Form> extends One<Form> {
  kind: 'several'
  choices: Choices
}

/** Province, city and district by their names; in one field they are joined with "/". */
interface Region<Form> extends Levels<Form> {
  kind: 'region'
}

/** Kept as 2026-03-05, 2026-03, 09:05 or 2026-03-05 09:05. */
interface Moment<Form> extends One<Form> {
  kind: MomentKind
  from?: Date
  to?: Date
}

/** On or off; a field that holds a number or text is kept as 1 or 0. */
interface Switch<Form> extends One<Form> {
  kind: 'switch'
}

/** How many of something, with a button for less and one for more. */
interface Counted<Form> extends One<Form> {
  kind: 'count'
  min?: number
  max?: number
}

/** A secret of digits, typed on a pad of the app's own. */
interface Pin<Form> extends One<Form> {
  kind: 'pin'
  /** How many digits. */
  most: number
  /** Stands above the pad. */
  title?: string
}

/** `picture` and `video` keep one stored path, `pictures` up to `most` of them. */
interface Pictures<Form> extends One<Form> {
  kind: 'picture' | 'pictures' | 'video'
  most?: number
  /** Drawn in the empty slot. */
  icon?: string
  /** See `PictureSlots`. */
  between?: string
  inline?: boolean
  why?: string
  view?: boolean
}

/** Keeps the address of a place on the map; `picked` gets the rest. */
interface Place<Form> extends One<Form> {
  kind: 'place'
  picked?: (place: PickedPlace) => unknown
}

export type Field<Form> =
  | Typed<Form>
  | Chosen<Form>
  | Several<Form>
  | Region<Form>
  | Moment<Form>
  | Switch<Form>
  | Counted<Form>
  | Pin<Form>
  | Pictures<Form>
  | Place<Form>

/** Values by name, as the rows read and write them. */
export type Values = Record<string, unknown>
export type AnyField = Field<Values>

export interface FormFields<Form> {
  readonly form: Form
  readonly table: readonly (string | Field<Form>)[]
  readonly isLocked: (field: AnyField) => boolean
  /** What the last check found, until that value changes. */
  readonly wrong: ShallowRef<{ field: Field<Form>; value: string; text: string } | undefined>
  /**
   * Goes through the fields in their order and stops at the first that isn't right: its text is shown, and the
   * answer is false. Names, when given, say which fields and in which order.
   */
  readonly check: (...names: Name<Form>[]) => boolean
  /** How many fields aren't right yet, for the bar of a long form: "还差2项". */
  readonly missing: () => number
}

const names = (field: AnyField) => [field.name].flat()

/** What a field holds, as text. Of linked choices the last level counts. */
export function textOf(form: Values, field: AnyField) {
  const value = form[names(field).at(-1)!]
  if (field.kind === 'switch') return Number(value) ? '1' : ''
  return String(value ?? '')
}

function faultOf(form: Values, field: AnyField): string {
  const { ask = '', check, label = '', when } = field
  if (when && !when()) return ''
  const text = textOf(form, field)
  if (!text) return ask
  const right = check?.(text) ?? true
  return right === true ? '' : right || ask || `请检查${label}`
}

/**
 * The rows of a form and their checks, from one table. A text in the table is a heading; its second line, if it has
 * one, is smaller and explains.
 *
 *     const form = reactive({ name: '', phone: '', city: '' })
 *     const fields = formFields(form, [
 *       '联系人',
 *       { name: 'name', label: '姓名', ask: '请输入姓名' },
 *       { name: 'phone', label: '手机号', kind: 'phone', ask: '请输入正确的手机号', check: isMobile },
 *       { name: 'city', label: '所在地区', kind: 'region' },
 *     ])
 *
 * `<FormRows :fields="fields" />` draws it, `submit({ check: fields.check, … })` sends it. With `locked` the whole
 * form is only shown as long as that says so: `formFields(form, table, { locked: () => record.value?.status === 1 })`.
 */
export function formFields<Form extends object>(
  form: Form,
  table: readonly (string | Field<NoInfer<Form>>)[],
  { locked }: { locked?: () => boolean } = {},
): FormFields<Form> {
  const wrong: FormFields<Form>['wrong'] = shallowRef()
  const fields = table.filter((entry) => typeof entry !== 'string') as unknown as AnyField[]

  function check(...only: string[]) {
    const asked = only.length ? only.flatMap((name) => fields.filter((field) => names(field).includes(name))) : fields
    for (const field of asked) {
      const text = faultOf(form as Values, field)
      if (!text) continue
      wrong.value = { field: field as Field<Form>, text, value: textOf(form as Values, field) }
      toast(text)
      return false
    }
    wrong.value = undefined
    return true
  }

  const missing = () => fields.filter((field) => faultOf(form as Values, field)).length
  const isLocked = (field: AnyField) =>
    Boolean(locked?.() || (typeof field.locked === 'function' ? field.locked() : field.locked))

  return { form, table, isLocked, wrong, check, missing }
}
