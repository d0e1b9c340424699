/*
 * Answers a merchant's requests to list, add, edit and delete devices, all kept in one table that
 * the shops share. Lookups go through `getShopDevices`, so a device id of another shop gets the
 * same refusal as an unknown one. Adding and editing both send the request through
 * `parseDeviceFields`, which fixes the stored types and drops fields that it doesn't name.
 */
import type { Device } from '../../../src/areas/backOffice/devices/devices.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import type { Shop } from '../../data/shops.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, table } from '../../tables.ts'

/** Values of `peripherals_type`. */
const printer = 1
const speaker = 2
/** Values of `status`. */
const on = 1
const off = 2
/** The shop that owns the sample devices. */
const sampleShopId = 11

/**
 * `otherFields` is spread last, so it overrides the default `status`: device 2 passes `off` and is
 * stored as 2, not 1.
 */
const createSampleDevice = (
  id: number,
  peripherals_type: typeof printer | typeof speaker,
  peripherals_model: string,
  peripherals_number: string,
  peripherals_notice: string,
  otherFields: Pick<Device, 'peripherals_key' | 'status'> = {},
) => ({
  id,
  merchant_message_id: sampleShopId,
  peripherals_type,
  peripherals_model,
  peripherals_number,
  peripherals_notice,
  status: on,
  ...otherFields,
})

export const devices = table('devices', () => [
  createSampleDevice(1, printer, '易联云', '4004821763', '收单/商品', { peripherals_key: 'k7fq2m9xw4tz' }),
  createSampleDevice(2, printer, '易联云', '4004821790', '商品', { peripherals_key: 'p3hd8c5vn1sy', status: off }),
  createSampleDevice(3, speaker, 'FY200', 'FY2026110873', '收单'),
  createSampleDevice(4, speaker, '010B', '010B58203316', '商品/收单'),
  createSampleDevice(5, speaker, '100AI', 'AI0090417', '商品', { status: off }),
])

const getShopDevices = (shop: Shop) => devices.filter(({ merchant_message_id }) => merchant_message_id === shop.id)
/**
 * Ids are compared as numbers, so '3' from a request finds device 3. A missing id becomes NaN and
 * finds nothing.
 */
const findShopDevice = (shop: Shop, deviceId: unknown) => getShopDevices(shop).find(({ id }) => id === Number(deviceId))

/** Returns the request fields that a merchant can change, converted to the types in the `devices` table. */
const parseDeviceFields = (fields: Fields) => ({
  peripherals_model: String(fields.peripherals_model ?? ''),
  peripherals_number: String(fields.peripherals_number ?? ''),
  // Speakers have no key.
  peripherals_key: fields.peripherals_key && String(fields.peripherals_key),
  peripherals_notice: String(fields.peripherals_notice ?? ''),
  status: Number(fields.status) === on ? on : off,
})

/** API methods for the receipt printers and loudspeakers of a shop. */
export const deviceArea: Area = {
  merchant: {
    PeripheralsList: requireMerchant(({ page, peripherals_type }, shop) => {
      const requestedDevices = getShopDevices(shop).filter(
        (device) => device.peripherals_type === Number(peripherals_type),
      )
      return ok(paginate(requestedDevices, page))
    }),
    PeripheralsAdd: requireMerchant((fields, shop) => {
      const number = String(fields.peripherals_number ?? '')
      // This searches the devices of all shops, so a number that another shop has added is refused
      // too.
      if (devices.some(({ peripherals_number }) => peripherals_number === number)) return refuse('这台设备已经添加过了')
      devices.push({
        ...parseDeviceFields(fields),
        id: nextId(),
        merchant_message_id: shop.id,
        peripherals_type: Number(fields.peripherals_type) === printer ? printer : speaker,
      })
      return ok()
    }),
    PeripheralsEditor: requireMerchant((fields, shop) => {
      const device = findShopDevice(shop, fields.id)
      if (!device) return refuse('没有找到这台设备')
      // This changes the table row in place and leaves its id, owner and type alone. It overwrites
      // the other fields even if they weren't sent: without `status`, the device is switched off.
      Object.assign(device, parseDeviceFields(fields))
      return ok()
    }),
    PeripheralsDel: requireMerchant(({ id }, shop) => {
      const device = findShopDevice(shop, id)
      if (!device) return refuse('没有找到这台设备')
      // `getShopDevices` returns a new array, so the row must be removed from `devices` itself.
      // `indexOf` finds it because both arrays hold the same object.
      devices.splice(devices.indexOf(device), 1)
      return ok()
    }),
  },
}
