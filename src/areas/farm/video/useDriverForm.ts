/*
 * Connects one reactive form object to the visible fields, to the existing driver's data and to
 * the request that saves it. For an existing driver, `prefillDriver` has to fill the name and
 * phone number, because both fields are locked.
 */
import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toText } from '@/common/coerce'
import { useFormFields } from '@/components/form/useFormFields'
import { loadVehicleChoices, type FarmReference } from './loadBarnsOrVehicles'
import type { FarmHouse } from './monitoredFarm'

/** Provides the form for adding a driver with a vehicle, or for assigning another vehicle to an existing driver. */
export function useDriverForm(farm: FarmReference, { isNewDriver }: { isNewDriver: boolean }) {
  const form = reactive({ farm_name: farm.farm_name, sj_name: '', sj_phone: '', merchant_farm_house: '' })
  const fields = useFormFields(form, [
    {
      name: 'farm_name',
      label: '养殖场名称',
      placeholder: '请输入养殖舍名称',
      markRequired: true,
      locked: true,
      showIf: () => isNewDriver,
    },
    { name: 'sj_name', label: '司机名称', placeholder: '请输入司机名称', markRequired: true, locked: !isNewDriver },
    { name: 'sj_phone', label: '司机电话', placeholder: '请输入司机电话', markRequired: true, locked: !isNewDriver },
    {
      name: 'merchant_farm_house',
      label: '车队',
      kind: 'choice',
      placeholder: '请选择车队',
      markRequired: true,
      // The value of a choice is the ID of a vehicle's camera record, which is why `prefillDriver`
      // takes `deviceCode.id` and not the ID of the `FarmHouse`.
      choices: () => loadVehicleChoices(farm),
    },
  ])

  function prefillDriver({ sj_name, sj_phone, deviceCode }: FarmHouse) {
    // Change the existing object, because `fields` was created with it.
    Object.assign(form, {
      sj_name: toText(sj_name),
      sj_phone: toText(sj_phone),
      merchant_farm_house: toText(deviceCode?.id),
    })
  }
  function saveDriverWithVehicle(next?: () => unknown) {
    // The farm's name is there for display. The request takes the other three fields.
    const { farm_name, ...driver } = form
    return submit({ call: () => api.merchant.sjBangHouse(driver), loading: true, successMessage: true, next })
  }
  return { fields, prefillDriver, saveDriverWithVehicle }
}
