import { findVehicleType, vehicleTypes } from '@/records/vehicles'
import type { FormField } from './fieldTypes'

interface VehicleForm {
  /** Type of lorry. */
  car: string
  /** Type of cargo body, for example closed or refrigerated. */
  peizhi: string
  /** Length of the cargo area. */
  xiangchang: string
  /** Maximum weight of the load. */
  zaizhong: string
  /** Maximum volume of the load. */
  zaifang: string
}

/**
 * Returns form fields in which a shipper describes the lorry that a load needs. Choosing a type of lorry fills in the
 * other fields, which the shipper can then correct.
 */
export const getVehicleFields = (form: VehicleForm): FormField<VehicleForm>[] => [
  {
    name: 'car',
    label: '承运车辆要求',
    kind: 'choice',
    markRequired: true,
    placeholder: '请选择承运车辆要求',
    choices: vehicleTypes.map(({ car }) => car),
    onChoose({ text }) {
      const { bodies, xiangchang, zaizhong, zaifang } = findVehicleType(text)!
      Object.assign(form, { peizhi: bodies[0], xiangchang, zaizhong, zaifang })
    },
  },
  {
    name: 'peizhi',
    label: '车辆配置',
    kind: 'choice',
    markRequired: true,
    placeholder: '请选择车辆配置',
    choices: () => findVehicleType(form.car)?.bodies,
  },
  { name: 'xiangchang', label: '厢长', markRequired: true, placeholder: '厢长' },
  { name: 'zaizhong', label: '载重', markRequired: true, placeholder: '载重' },
  { name: 'zaifang', label: '载方', markRequired: true, placeholder: '载方' },
]
