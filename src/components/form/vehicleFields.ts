import { vehicleOf, vehicleTypes } from '@/records/vehicles'
import type { Field } from './rows'

interface Vehicle {
  car: string
  peizhi: string
  xiangchang: string
  zaizhong: string
  zaifang: string
}

/** The rows of a form for the lorry that a load needs. What it has room for can still be corrected by hand. */
export const vehicleFields = (form: Vehicle): Field<Vehicle>[] => [
  {
    name: 'car',
    label: '承运车辆要求',
    kind: 'choice',
    must: true,
    hint: '请选择承运车辆要求',
    choices: vehicleTypes.map(({ car }) => car),
    picked({ text }) {
      const { bodies, xiangchang, zaizhong, zaifang } = vehicleOf(text)!
      Object.assign(form, { peizhi: bodies[0], xiangchang, zaizhong, zaifang })
    },
  },
  {
    name: 'peizhi',
    label: '车辆配置',
    kind: 'choice',
    must: true,
    hint: '请选择车辆配置',
    choices: () => vehicleOf(form.car)?.bodies,
  },
  { name: 'xiangchang', label: '厢长', must: true, hint: '厢长' },
  { name: 'zaizhong', label: '载重', must: true, hint: '载重' },
  { name: 'zaifang', label: '载方', must: true, hint: '载方' },
]
