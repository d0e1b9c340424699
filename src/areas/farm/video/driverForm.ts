import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { textOf } from '@/common/given'
import { formFields } from '@/components/form/fields'
import type { FarmHouse } from './farms'
import { vehicleChoices, type FarmName } from './houses'

/** A new driver; or one that is known already, and gets another vehicle. */
export function driverForm(farm: FarmName, known = false) {
  const form = reactive({ farm_name: farm.farm_name, sj_name: '', sj_phone: '', merchant_farm_house: '' })
  const fields = formFields(form, [
    { name: 'farm_name', label: '养殖场名称', hint: '请输入养殖舍名称', must: true, locked: true, when: () => !known },
    { name: 'sj_name', label: '司机名称', hint: '请输入司机名称', must: true, locked: known },
    { name: 'sj_phone', label: '司机电话', hint: '请输入司机电话', must: true, locked: known },
    {
      name: 'merchant_farm_house',
      label: '车队',
      kind: 'choice',
      hint: '请选择车队',
      must: true,
      choices: () => vehicleChoices(farm),
    },
  ])
  return {
    fields,
    fill({ sj_name, sj_phone, deviceCode }: FarmHouse) {
      const merchant_farm_house = textOf(deviceCode?.id)
      Object.assign(form, { sj_name: textOf(sj_name), sj_phone: textOf(sj_phone), merchant_farm_house })
    },
    save(next?: () => unknown) {
      const { farm_name, ...driver } = form
      return submit({ call: () => api.merchant.sjBangHouse(driver), done: true, next })
    },
  }
}
