/*
 * Turns a possibly incomplete driver profile into reactive text values and describes the inputs
 * that edit them. Values and inputs are tied together by field name, and the caller gets both.
 */
import { reactive } from 'vue'
import { toText } from '@/common/coerce'
import { useFormFields } from '@/components/form/useFormFields'
import type { DriverProfile } from './people'

/**
 * `satisfies` makes a forgotten or surplus profile field a type error, which matters because the
 * form's keys are taken from this object.
 */
const noProfile = {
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
} satisfies Required<DriverProfile>
const names = Object.keys(noProfile) as (keyof DriverProfile)[]

/** What a driver tells about himself. Once he is taken on, his name and phone stay what they are. */
export function driverForm(known: DriverProfile = {}, takenOn = false) {
  // Goes by `names`, not by the keys of `known`, so unlisted properties of a reply don't get into
  // the form.
  const form = reactive(
    Object.fromEntries(names.map((name) => [name, toText(known[name])])) as Record<keyof DriverProfile, string>,
  )
  // Without `as const`, `kind` would widen to `string`.
  const photo = { kind: 'picture', permissionReason: '上传商户资料' } as const
  const fields = useFormFields(form, [
    { name: 'chengyundanwei', label: '承运人单位', placeholder: '承运人单位' },
    { name: 'staff_name', label: '承运人', locked: takenOn },
    { name: 'phone', label: '电话', kind: 'phone', locked: takenOn },
    { name: 'car_num', label: '车辆牌照', placeholder: '车辆牌照' },
    { name: 'car_numb', label: '车辆牌照', placeholder: '车辆牌照' },
    { name: 'card_a', label: '身份证正面', ...photo },
    { name: 'card_b', label: '身份证背面', ...photo },
    { name: 'jiashi', label: '驾驶证', ...photo },
    { name: 'xingshi', label: '行驶证', ...photo },
    { name: 'car', label: '车牌照', ...photo },
    { name: 'other', label: '其他', ...photo },
  ])
  return { form, fields }
}
