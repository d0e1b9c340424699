import type { PickedPlace } from '@/platform/location'
import type { Choice, Choices } from './choices'
import type { DateKind } from './formatDate'

export type FieldName<Form> = Extract<keyof Form, string>

/** Options of every kind of field. */
interface FieldOptions {
  label?: string
  /** Makes the field mandatory. The app shows this error message if the field is empty or `check` returns false. */
  required?: string
  /** Whether to mark the field with an asterisk. Defaults to true if `required` is set. */
  markRequired?: boolean
  /** Make the field read-only. Pass a function if this can change. */
  locked?: boolean | (() => boolean)
  placeholder?: string
  /** Validates the text. Returns false or an error message if it is invalid. `common/checks` contains common rules. */
  check?: (text: string) => boolean | string
  /** Show and validate the field only if this function returns true. */
  showIf?: () => boolean
}

interface SingleField<Form> extends FieldOptions {
  name: FieldName<Form>
}

interface MultiLevelField<Form> extends FieldOptions {
  /** Pass several names to store each level separately: `['province', 'city', 'area']`. */
  name: FieldName<Form> | FieldName<Form>[]
}

export interface InputField<Form> extends SingleField<Form> {
  /**
   * Use `textarea` for several lines of text, and `digits` for card numbers. An `address` grows with its text, so that
   * its end stays visible, which is often the number of the flat. With `smsCode`, the phone offers the code from
   * the latest message. `idCard` removes the spaces from pasted numbers. Defaults to `text`.
   */
  kind?: 'text' | 'address' | 'number' | 'digits' | 'money' | 'phone' | 'password' | 'textarea' | 'smsCode' | 'idCard'
  /** Shown after the input, for example "元/斤". */
  unit?: string
  /** Maximum number of characters. A `textarea` also shows how many the user has entered. */
  maxLength?: number
  /** Start a `textarea` at a height of one line. Use this for short notes, such as remarks. */
  startWithOneLine?: boolean
  /** Add an eye button that shows the password while the user holds it down. */
  canReveal?: boolean
  /** Called with the text when the user leaves the field. Return true to move the focus back to the field. */
  onBlur?: (text: string) => unknown
}

interface ChoiceField<Form> extends MultiLevelField<Form> {
  kind: 'choice'
  choices: Choices
  /** Title of the picker. Defaults to the label. */
  title?: string
  /** Show the category before the chosen entry, as in 门店-店长 (shop – manager). Always true if `name` is an array. */
  showAllLevels?: boolean
  /** Text to show if the current value isn't among the choices, for example because they haven't loaded yet. */
  fallbackLabel?: string
  /** A button in the empty picker that opens the page for adding the first choice. */
  addButton?: { text: string; open: () => unknown }
  /** Called with the chosen entry of each level, for example a category and its subcategory. */
  onChoose?: (...chosen: Choice[]) => unknown
}

/**
 * A field for choosing several values. If the form's value is an array, the field stores an array, and otherwise a
 * joined string.
 */
interface MultiChoiceField<Form> extends SingleField<Form> {
  kind: 'multiple'
  choices: Choices
  /** Text between the joined values. Defaults to "/". */
  separator?: string
}

/** A field for a province, city and district. A field with a single `name` stores all three as one joined string. */
interface RegionField<Form> extends MultiLevelField<Form> {
  kind: 'region'
  /** Text between the joined names. Defaults to "/". */
  separator?: string
  /** Join the names in reverse order: district, city, province. */
  districtFirst?: boolean
  /** Region to preselect in an empty field. Defaults to the user's location. */
  defaultRegion?: string[]
  onChoose?: (...names: string[]) => unknown
}

/** A field for a date or time. See `DateKind` for the stored formats. */
interface DateField<Form> extends SingleField<Form> {
  /** `day` shows a calendar, which suits dates close to today. The other kinds show wheels. */
  kind: DateKind | 'day'
  /** Title of the picker. Defaults to the label. */
  title?: string
  /** Earliest date. Pass a function if it depends on the current date, because forms can stay open overnight. */
  minDate?: Date | (() => Date)
  /** Latest date. Pass a function if it depends on the current date, because forms can stay open overnight. */
  maxDate?: Date | (() => Date)
  /**
   * Returns the date or time that is preselected if the field is empty. Unlike `minDate`, this doesn't limit what users
   * can choose.
   */
  initialDate?: () => Date | undefined
}

/** A switch. If the form's value is a boolean, the field stores a boolean, and otherwise 1 or 0. */
interface SwitchField<Form> extends SingleField<Form> {
  kind: 'switch'
}

/** A quantity with buttons to increase and decrease it. */
interface QuantityField<Form> extends SingleField<Form> {
  kind: 'count'
  min?: number
}

/** A PIN that the user enters on the app's own keypad. */
interface PinField<Form> extends SingleField<Form> {
  kind: 'pin'
  /** Number of digits. */
  maxLength: number
  /** Title of the keypad. Defaults to the label. */
  title?: string
}

/**
 * A field for uploading pictures or videos. `picture` stores the path of a single picture, and `media` the path of a
 * single picture or video. `pictures` and `video` store up to `maxCount` paths.
 */
export interface UploadField<Form> extends SingleField<Form> {
  kind: 'picture' | 'pictures' | 'video' | 'media'
  maxCount?: number
  /** Icon of the empty slot. */
  icon?: string
  /** This option and the following ones are explained in `PictureUploader`. */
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

/** A place that the user picks on a map. The field stores its address. */
interface PlaceField<Form> extends SingleField<Form> {
  kind: 'place'
  /** Called with the whole place, including its coordinates. */
  onChoose?: (place: PickedPlace) => unknown
}

export type FormField<Form> =
  | InputField<Form>
  | ChoiceField<Form>
  | MultiChoiceField<Form>
  | RegionField<Form>
  | DateField<Form>
  | SwitchField<Form>
  | QuantityField<Form>
  | PinField<Form>
  | UploadField<Form>
  | PlaceField<Form>

/** An entry of a form: a heading, a row with one field, or a row with two fields such as a start and an end date. */
export type FormEntry<Form> = string | FormField<Form> | readonly [FormField<Form>, FormField<Form>]

/** Returns the names of all fields in a list that also contains headings. */
export const getAllFieldNames = <Form>(entries: readonly FormEntry<Form>[]): FieldName<Form>[] =>
  entries.flat().flatMap((entry) => (typeof entry === 'string' ? [] : entry.name))

/** Form values, keyed by field name. */
export type FormValues = Record<string, unknown>
export type AnyField = FormField<FormValues>

/** Returns the values of a field that stores each level separately, such as a province and its city. */
export const getLevelValues = (form: FormValues, names: readonly string[]) =>
  names.map((name) => String(form[name] ?? ''))

/** Returns an object that contains the value of each level, keyed by field name. Missing levels get an empty string. */
export const toValuesByFieldName = (names: readonly string[], values: readonly unknown[]): FormValues =>
  Object.fromEntries(names.map((name, level) => [name, values[level] ?? '']))

export const isUploadField = (field: AnyField): field is UploadField<FormValues> =>
  ['picture', 'pictures', 'video', 'media'].includes(field.kind!)
