import { getOwnShopParams } from '@/actions/user'
import { api, validateRecord } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** A receipt printer or loudspeaker in a shop, which tells the merchant about new payments and orders. */
export interface Device {
  id?: Numeric
  merchant_message_id?: Numeric
  /** 1: printer, 2: speaker. */
  peripherals_type?: Numeric
  /** The manufacturer of a printer, or the model of a speaker. */
  peripherals_model?: string
  /** The ID that is printed on the device. */
  peripherals_number?: Numeric
  /** Secret key of a printer. Speakers have none. */
  peripherals_key?: Numeric
  /** The events that the device reports, separated by "/". */
  peripherals_notice?: string
  /** One of the values in `deviceStatus`. */
  status?: Numeric
}

export const deviceStatus = { on: 1, off: 2 }

export const deviceKinds = {
  printer: {
    type: 1,
    listPage: 'pages/appmerchant/index/printer/index-printer',
    formPage: 'pages/appmerchant/index/printer/add-printer',
    icon: 'i-printer-duotone',
    models: ['易联云'],
    listTexts: {
      title: '打印机管理',
      empty: '暂无打印机',
      hint: '有新收款或新订单时自动打印',
      add: '添加打印机',
      model: '厂商:',
      events: '类型：',
    },
    formTexts: {
      editTitle: '打印机详情',
      notFound: '没有找到这台打印机',
      model: '打印机厂商',
      modelRequired: '请选择打印机厂商',
      number: '打印机ID',
      numberRequired: '请填写打印机ID',
      events: '打印类型',
      eventsRequired: '请选择打印机类型',
      status: '打印状态',
    },
    numberFieldKind: 'number',
  },
  speaker: {
    type: 2,
    listPage: 'pages/appmerchant/index/speaker/index-speaker',
    formPage: 'pages/appmerchant/index/speaker/add-speaker',
    icon: 'i-speaker-high-duotone',
    models: ['FY200', '010A', '010B', '010C', '100AI'],
    listTexts: {
      title: '云喇叭管理',
      empty: '暂无云喇叭',
      hint: '有新收款或新订单时自动播报',
      add: '添加云喇叭',
      model: '型号:',
      events: '播报类型：',
    },
    formTexts: {
      editTitle: '云喇叭详情',
      notFound: '没有找到这个云喇叭',
      model: '云喇叭型号',
      modelRequired: '请选择型号',
      number: '云喇叭ID',
      numberRequired: '请填写云喇叭ID',
      events: '播报类型',
      eventsRequired: '请选择播报类型',
      status: '播报状态',
    },
    numberFieldKind: 'text',
  },
} as const
export type DeviceKind = keyof typeof deviceKinds

/** The events that a device can report: payments (收单) and product orders (商品). */
export const deviceEvents = ['收单', '商品']

/**
 * Loads one page of the shop's printers or speakers. Adds the page number to each device, because `loadDevice` needs to
 * know which page contains the device.
 */
export async function loadDevices(kind: DeviceKind, page: Numeric) {
  const shopParams = await getOwnShopParams()
  const reply = await api.merchant.PeripheralsList({ page, peripherals_type: deviceKinds[kind].type, ...shopParams })
  const devices = arrayOrEmpty(validateRecord(reply.data))
  return { ...reply, data: devices.map((device) => ({ ...device, page })) }
}

/** Loads a single device. The server only returns whole pages of devices, so pass the page that contains the device. */
export async function loadDevice(kind: DeviceKind, page: Numeric, id?: Numeric) {
  const reply = await loadDevices(kind, page)
  return { ...reply, data: reply.data.find((device) => isSameNumber(device.id, id)) }
}

/** Adds a device to the shop, or saves the changes to the device if it already has an `id`. */
export async function saveDevice(kind: DeviceKind, device: Device) {
  const { id, peripherals_model, peripherals_number, peripherals_key, peripherals_notice, status } = device
  const isPrinter = kind === 'printer'
  const peripherals_type = deviceKinds[kind].type
  const shopParams = await getOwnShopParams()
  const sharedFields = { peripherals_model, peripherals_number, peripherals_notice, status, ...shopParams }
  // Speakers have no key.
  const fields = isPrinter ? { ...sharedFields, peripherals_key } : sharedFields
  if (!id) return api.merchant.PeripheralsAdd({ ...fields, peripherals_type })
  // When editing a device, the server expects the type only for printers.
  return api.merchant.PeripheralsEditor(isPrinter ? { ...fields, id, peripherals_type } : { ...fields, id })
}
