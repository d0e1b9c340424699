import type { PickedPlace } from '@/platform/location'
import type { Choice, Choices } from './choices'
import type { DateKind } from './formatDate'

export type FieldName<Form> = Extract<keyof Form, string>

interface Common {
  label?: string
  /** Said when there is nothing, or `check` says no. The field is then marked as needed. */
  required?: string
  /** Marked as needed though nothing checks it, or not marked though something does. */
  markRequired?: boolean
  /** The value is only shown: always, or as long as the function says so. */
  locked?: boolean | (() => boolean)
  /** Stands in the empty field. */
  placeholder?: string
  /** Whether what is there is right; a text says what is wrong. `common/checks` has the usual ones. */
  check?: (text: string) => boolean | string
  /** The field is shown, and checked, only then. */
  when?: () => boolean
}

interface One<Form> extends Common {
  name: FieldName<Form>
}

/** Linked choices may keep each level in a field of its own: `name: ['province', 'city', 'area']`. */
interface Levels<Form> extends Common {
  name: FieldName<Form> | FieldName<Form>[]
}

interface Typed<Form> extends One<Form> {
  /** `textarea` is a long text; `digits` is the number of a card, or a code. Without a kind it is a line of text. */
  kind?: 'text' | 'number' | 'digits' | 'money' | 'phone' | 'password' | 'textarea'
  /** Stands behind what is typed, such as "元/斤". */
  unit?: string
  /** Most characters that can be typed; an `textarea` counts them. */
  maxLength?: number
  /** An eye shows a password for as long as a finger is held on it. */
  reveal?: boolean
  /** Called with the text when the field is left. Whoever answers true gets the focus back. */
  onBlur?: (text: string) => unknown
}

interface Chosen<Form> extends Levels<Form> {
  kind: 'choice'
  choices: Choices
  /** Stands above the choices, if not the label. */
  title?: string
  /** What is kept already is called so, for as long as it isn't among the choices. */
  fallbackLabel?: string
  /** As long as there is nothing to choose, the picker leads to where it is added. */
  add?: { text: string; open: () => unknown }
  /** For what else follows from the choice; gets the chosen one of each level. */
  onChoose?: (...chosen: Choice[]) => unknown
}

/** Any number of a few choices. A field that holds a list keeps a list; in a text they are joined. */
interface Several<Form> extends One<Form> {
  kind: 'multiple'
  choices: Choices
  /** What joins them, if not "/". */
  separator?: string
}

/** Province, city and district by their names, joined where one field keeps them all. */
interface Region<Form> extends Levels<Form> {
  kind: 'region'
  /** What joins the names, if not "/". */
  separator?: string
  /** In the text the district comes first and the province last. */
  districtFirst?: boolean
  /** Where it opens as long as nothing is chosen, if not where the user is. */
  opensAt?: string[]
  onChoose?: (...names: string[]) => unknown
}

/** Kept as 2026-03-05, 2026-03, 09:05, 2026-03-05 09:05, or with the hour alone 2026-03-05 09:00. */
interface Moment<Form> extends One<Form> {
  /** `day` is a date that lies near, chosen from a calendar. */
  kind: DateKind | 'day'
  minDate?: Date
  maxDate?: Date
}

/** On or off; a field that holds a number or text is kept as 1 or 0. */
interface Switch<Form> extends One<Form> {
  kind: 'switch'
}

/** How many of something, with a button for less and one for more. */
interface Counted<Form> extends One<Form> {
  kind: 'count'
  min?: number
}

/** A secret of digits, typed on a pad of the app's own. */
interface Pin<Form> extends One<Form> {
  kind: 'pin'
  /** How many digits. */
  maxLength: number
  /** Stands above the pad. */
  title?: string
}

/** `picture` keeps one stored path, `pictures` up to `most` of them, `video` one or `most`, `media` one of either sort. */
interface Pictures<Form> extends One<Form> {
  kind: 'picture' | 'pictures' | 'video' | 'media'
  maxCount?: number
  /** Drawn in the empty slot. */
  icon?: string
  /** See `PictureUploader`. */
  separator?: string
  asDataUrl?: boolean
  permissionReason?: string
  mentionSettings?: boolean
  previewOnTap?: boolean
  beforeAdd?: (picture: string) => Promise<string | false | undefined>
  beforeChoose?: () => Promise<boolean>
  removalQuestion?: string
  noRemoval?: boolean
}

/** Keeps the address of a place on the map; `picked` gets the rest. */
interface Place<Form> extends One<Form> {
  kind: 'place'
  onChoose?: (place: PickedPlace) => unknown
}

export type FormField<Form> =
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

/** What a form consists of: headings, rows, and rows that hold two fields side by side, such as the ends of a span. */
export type FormEntry<Form> = string | FormField<Form> | readonly [FormField<Form>, FormField<Form>]

/** Values by name, as the rows read and write them. */
export type FormValues = Record<string, unknown>
export type AnyField = FormField<FormValues>

/** What a row of several levels keeps: each level in a field of its own. */
export const getLevelValues = (form: FormValues, names: readonly string[]) =>
  names.map((name) => String(form[name] ?? ''))
/** The same to put there. What a shorter choice doesn't reach is emptied. */
export const toLevelValues = (names: readonly string[], values: readonly unknown[]): FormValues =>
  Object.fromEntries(names.map((name, level) => [name, values[level] ?? '']))

export const isPictureField = (field: AnyField): field is Pictures<FormValues> =>
  ['picture', 'pictures', 'video', 'media'].includes(field.kind!)
