import { ignoreCode, api, toSuccessReply } from '@/api'
import { waitForUser } from '@/actions/user'
import { arrayOrEmpty } from '@/common/coerce'
import { getLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import { formatTime } from '@/common/time'
import { store } from '@/store'
import type { PlatformDevice } from './platform'

/** A device that somebody has added to his home. */
export interface HomeDevice {
  id?: Numeric
  /** What kind it is; the app tells devices apart by it. */
  name?: string
  product_code?: string
  apcos_number?: string
  device_mac?: string
}

export interface DeviceLog {
  time?: string
  /** The same moment in milliseconds. */
  timenum?: Numeric
  opt?: string
}

export interface DeviceAlarm {
  product_code?: string
  serial_num?: string
  reportMessage?: string
  create_time?: string
}

const icons = {
  曼顿S3空气开关: 'kk',
  '智能数据处理中心(M4)': 'set',
  智能燃气泄漏传感器: 'rq',
  智能烟雾传感器III: 'yw',
}
export const picturesAt = '/static/image/zererErav'
export function iconOf({ name }: HomeDevice) {
  const icon = getLabel(icons, name)
  return icon && `${picturesAt}/ui/${icon}.png`
}
export const pictureOf = ({ product_code }: HomeDevice) => product_code && `${picturesAt}/sets/${product_code}.png`

/** Sensors only report. */
export const hasSwitch = ({ name = '' }: HomeDevice) => !String(name).includes('传感器')

let asked = 0

/** The user's devices of a kind. They are kept for the pages about each of them. */
export async function loadDevices(seachType: string) {
  await waitForUser()
  const turn = ++asked
  const { id: uid } = store.userInfo
  const reply = await api.merchant.ApcosList({ page: 1, seachType, uid })
  // Another kind may have been asked for since, or somebody else have signed in.
  if (reply.data && turn === asked && isSameNumber(store.userInfo.id, uid))
    store.ApcosDevices = arrayOrEmpty(reply.data)
  return reply
}

/** One of them, whatever page one came from. */
export async function loadDevice(id?: string) {
  const find = () => arrayOrEmpty<HomeDevice>(store.ApcosDevices).find((device) => isSameNumber(device.id, id))
  const refused = find() ? undefined : await loadDevices('全部')
  const data = find() ?? null
  return refused && !data ? { ...refused, data } : toSuccessReply(data)
}

/** Whether it is there at the moment. */
export async function isOnline({ product_code, device_mac }: HomeDevice) {
  const { service } = settings.devicePlatform
  const call = api.merchant.checkOnline_s({ service_id: service, productId: product_code, device_mac })
  const { msg } = await ignoreCode(call)
  return Number(arrayOrEmpty<Numeric>(msg)[1]) > 0
}

/** Where a serial number was given twice, the later device has it. */
export const platformDevice = (serial: string) =>
  arrayOrEmpty<PlatformDevice>(store.ApcosDevices_admin).findLast(({ serial_num }) => String(serial_num) === serial)

/** What stands in a device's log when it is switched. */
export const logEntry = ({ name }: HomeDevice, on: boolean, timenum = Date.now()): DeviceLog => ({
  timenum,
  opt: `${on ? '打开了' : '关闭了'}${name ?? ''}`,
  time: formatTime(timenum / 1000, 'YYYY-M-D hh:mm:ss'),
})
