/*
 * Builds the editable state of a driver's profile: the profile is first flattened to plain text
 * values, which are then made reactive and bound to input descriptions by field name.
 */
import { reactive } from 'vue'
import { toText } from '@/common/coerce'
import { useFormFields } from '@/components/form/useFormFields'
import type { DriverProfile } from './driverProfile'

/**
 * Built from the keys alone, so fields that are optional in the profile are mandatory here.
 */
type DriverFormValues = Record<keyof DriverProfile, string>

/**
 * Also the list of fields to copy: a new profile field has to be added here, and the type check
 * reports it if it isn't.
 */
const emptyForm: DriverFormValues = {
  chengyundanwei: '',
  staff_name: '',
  phone: '',
  car_num: '',
  car_numb: '',
  card_a: '',
  card_b: '',
  jiashi: '',
  xingshi: '',
  car: '',
  other: '',
}

/** Converts a driver's profile to form values. Missing fields become empty strings. */
function toDriverFormValues(profile: DriverProfile): DriverFormValues {
  // A copy, because writing into the shared `emptyForm` would carry one driver's data into the
  // next form.
  const values = { ...emptyForm }
  const fieldNames = Object.keys(emptyForm) as (keyof DriverProfile)[]
  for (const name of fieldNames) values[name] = toText(profile[name])
  return values
}

/** Returns the form for a driver's profile. Approved drivers can't change their name and phone number. */
export function useDriverForm(profile: DriverProfile = {}, isApproved = false) {
  // The form holds its own object, so edits don't change `profile`.
  const form = reactive(toDriverFormValues(profile))
  const photoOptions = { kind: 'picture', permissionReason: '上传商户资料' } as const
  // Locking concerns just the name and phone inputs; their values stay in `form` and are returned
  // with the rest.
  const fields = useFormFields(form, [
    { name: 'chengyundanwei', label: '承运人单位', placeholder: '承运人单位' },
    { name: 'staff_name', label: '承运人', locked: isApproved },
    { name: 'phone', label: '电话', kind: 'phone', locked: isApproved },
    { name: 'car_num', label: '车辆牌照', placeholder: '车辆牌照' },
    { name: 'car_numb', label: '车辆牌照', placeholder: '车辆牌照' },
    { name: 'card_a', label: '身份证正面', ...photoOptions },
    { name: 'card_b', label: '身份证背面', ...photoOptions },
    { name: 'jiashi', label: '驾驶证', ...photoOptions },
    { name: 'xingshi', label: '行驶证', ...photoOptions },
    { name: 'car', label: '车牌照', ...photoOptions },
    { name: 'other', label: '其他', ...photoOptions },
  ])
  return { form, fields }
}
