import type { Device } from '../../../src/areas/backOffice/devices/devices.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, table } from '../../tables.ts'
import type { Shop } from '../../data/shops.ts'

const device = (
  id: number,
  type: 1 | 2,
  model: string,
  number: string,
  notice: string,
  more: Pick<Device, 'peripherals_key' | 'status'> = {},
) => ({
  id,
  merchant_message_id: 11,
  peripherals_type: type,
  peripherals_model: model,
  peripherals_number: number,
  peripherals_notice: notice,
  status: 1,
  ...more,
})

const devices = table('devices', () => [
  device(1, 1, '易联云', '4004821763', '收单/商品', { peripherals_key: 'k7fq2m9xw4tz' }),
  device(2, 1, '易联云', '4004821790', '商品', { peripherals_key: 'p3hd8c5vn1sy', status: 2 }),
  device(3, 2, 'FY200', 'FY2026110873', '收单'),
  device(4, 2, '010B', '010B58203316', '商品/收单'),
  device(5, 2, '100AI', 'AI0090417', '商品', { status: 2 }),
])

const devicesOf = (shop: Shop) => devices.filter(({ merchant_message_id }) => merchant_message_id === shop.id)

/** What a request may set. */
const told = ({ peripherals_model, peripherals_number, peripherals_key, peripherals_notice, status }: Fields) => ({
  peripherals_model: String(peripherals_model ?? ''),
  peripherals_number: String(peripherals_number ?? ''),
  peripherals_key: peripherals_key && String(peripherals_key),
  peripherals_notice: String(peripherals_notice ?? ''),
  status: Number(status) === 1 ? 1 : 2,
})

/** The printers and speakers of a shop. */
export const deviceArea: Area = {
  merchant: {
    PeripheralsList: requireMerchant(({ page, peripherals_type }, shop) =>
      ok(
        paginate(
          devicesOf(shop).filter((one) => one.peripherals_type === Number(peripherals_type)),
          page,
        ),
      ),
    ),
    PeripheralsAdd: requireMerchant((fields, shop) => {
      const number = String(fields.peripherals_number ?? '')
      if (devices.some((one) => one.peripherals_number === number)) return refuse('这台设备已经添加过了')
      const type = Number(fields.peripherals_type) === 1 ? 1 : 2
      devices.push({ ...told(fields), id: nextId(devices), merchant_message_id: shop.id, peripherals_type: type })
      return ok()
    }),
    PeripheralsEditor: requireMerchant((fields, shop) => {
      const known = devicesOf(shop).find(({ id }) => id === Number(fields.id))
      if (!known) return refuse('没有找到这台设备')
      Object.assign(known, told(fields))
      return ok()
    }),
    PeripheralsDel: requireMerchant(({ id }, shop) => {
      const known = devicesOf(shop).find((one) => one.id === Number(id))
      if (!known) return refuse('没有找到这台设备')
      devices.splice(devices.indexOf(known), 1)
      return ok()
    }),
  },
}
