import { api, validateRecord } from '@/api'
import { getOwnShopParams } from '@/actions/user'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** A printer or speaker of a shop, which tells of what is paid and ordered there. The server drives it. */
export interface Device {
  id?: Numeric
  merchant_message_id?: Numeric
  /** 1 printer, 2 speaker. */
  peripherals_type?: Numeric
  /** Of a printer its maker. */
  peripherals_model?: string
  /** What stands on the device. */
  peripherals_number?: Numeric
  /** Of printers only. */
  peripherals_key?: Numeric
  /** What it tells of, joined with "/". */
  peripherals_notice?: string
  /** 1 on, 2 off. */
  status?: Numeric
}

export const kinds = {
  printer: {
    type: 1,
    overview: 'pages/appmerchant/index/printer/index-printer',
    form: 'pages/appmerchant/index/printer/add-printer',
    icon: 'i-printer-duotone',
    models: ['易联云'],
    list: { title: '打印机管理', empty: '还没有打印机', add: '添加打印机', model: '厂商:', notice: '类型：' },
    words: {
      detail: '打印机详情',
      unknown: '没有找到这台打印机',
      model: '打印机厂商',
      noModel: '请选择打印机厂商',
      number: '打印机ID',
      keys: 'number',
      noNumber: '请填写打印机ID',
      notice: '打印类型',
      noNotice: '请选择打印机类型',
      status: '打印状态',
    },
  },
  speaker: {
    type: 2,
    overview: 'pages/appmerchant/index/speaker/index-speaker',
    form: 'pages/appmerchant/index/speaker/add-speaker',
    icon: 'i-speaker-high-duotone',
    models: ['FY200', '010A', '010B', '010C', '100AI'],
    list: { title: '云喇叭管理', empty: '还没有云喇叭', add: '添加云喇叭', model: '型号:', notice: '播报类型：' },
    words: {
      detail: '云喇叭详情',
      unknown: '没有找到这个云喇叭',
      model: '云喇叭型号',
      noModel: '请选择型号',
      number: '云喇叭ID',
      keys: 'text',
      noNumber: '请填写云喇叭ID',
      notice: '播报类型',
      noNotice: '请选择播报类型',
      status: '播报状态',
    },
  },
} as const
export type Kind = keyof typeof kinds

/** What a device can tell of: payments, and orders of goods. */
export const notices = ['收单', '商品']

/** One page of the shop's devices. Each remembers the page, since the server finds it only there. */
export async function devicesOn(kind: Kind, page: Numeric) {
  const shop = await getOwnShopParams()
  const reply = await api.merchant.PeripheralsList({ page, peripherals_type: kinds[kind].type, ...shop })
  return { ...reply, data: arrayOrEmpty(validateRecord(reply.data)).map((device) => ({ ...device, page })) }
}

export async function deviceOn(kind: Kind, page: Numeric, id?: Numeric) {
  const reply = await devicesOn(kind, page)
  return { ...reply, data: reply.data.find((device) => isSameNumber(device.id, id)) }
}

/** Registers a device, or changes the one whose id it has. */
export async function saveDevice(kind: Kind, device: Device) {
  const { id, peripherals_model, peripherals_number, peripherals_key, peripherals_notice, status } = device
  const { type } = kinds[kind]
  const fields = {
    peripherals_model,
    peripherals_number,
    peripherals_notice,
    status,
    ...(await getOwnShopParams()),
    ...(kind === 'printer' && { peripherals_key }),
  }
  if (!id) return api.merchant.PeripheralsAdd({ ...fields, peripherals_type: type })
  return api.merchant.PeripheralsEditor({ ...fields, id, ...(kind === 'printer' && { peripherals_type: type }) })
}
