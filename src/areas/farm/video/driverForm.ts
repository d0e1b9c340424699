/*
 * Provides the fields of the driver form and the functions that fill and save it. All of them
 * share one reactive `form`. A known driver's name and phone number are locked, so the page has to
 * call `fill` before `save`, or both stay empty.
 */
import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toText } from '@/common/coerce'
import { useFormFields } from '@/components/form/useFormFields'
import type { FarmHouse } from './farms'
import { vehicleChoices, type FarmName } from './houses'

/** A new driver; or one that is known already, and gets another vehicle. */
export function driverForm(farm: FarmName, known = false) {
  const form = reactive({ farm_name: farm.farm_name, sj_name: '', sj_phone: '', merchant_farm_house: '' })
  const fields = useFormFields(form, [
    {
      name: 'farm_name',
      label: '养殖场名称',
      placeholder: '请输入养殖舍名称',
      markRequired: true,
      locked: true,
      // A known driver's form leaves out the farm, because only the vehicle changes.
      when: () => !known,
    },
    { name: 'sj_name', label: '司机名称', placeholder: '请输入司机名称', markRequired: true, locked: known },
    { name: 'sj_phone', label: '司机电话', placeholder: '请输入司机电话', markRequired: true, locked: known },
    {
      name: 'merchant_farm_house',
      label: '车队',
      kind: 'choice',
      placeholder: '请选择车队',
      markRequired: true,
      choices: () => vehicleChoices(farm),
    },
  ])
  return {
    fields,
    fill({ sj_name, sj_phone, deviceCode }: FarmHouse) {
      // The choice holds the ID of the vehicle's `deviceCode`, not the `id` of the `FarmHouse`
      // itself.
      const merchant_farm_house = toText(deviceCode?.id)
      Object.assign(form, { sj_name: toText(sj_name), sj_phone: toText(sj_phone), merchant_farm_house })
    },
    save(next?: () => unknown) {
      // The farm's name is only displayed, so it is taken out before the rest is sent.
      const { farm_name, ...driver } = form
      return submit({ call: () => api.merchant.sjBangHouse(driver), successMessage: true, next })
    },
  }
}
