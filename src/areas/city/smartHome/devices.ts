import { acceptAnySuccessCode, api, toSuccessReply } from '@/api'
import { waitForUser } from '@/actions/user'
import { arrayOrEmpty } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import { formatTime } from '@/common/time'
import { store } from '@/store'
import type { PlatformDevice } from './platform'

/** A device that the user has added in the app. */
export interface HomeDevice {
  id?: Numeric
  /** Device type, such as "智能烟雾传感器III" for a smoke detector. */
  name?: string
  product_code?: string
  /** Serial number. */
  apcos_number?: string
  device_mac?: string
}

export interface DeviceLog {
  time?: string
  /** The same time in milliseconds. */
  timenum?: Numeric
  /** What the user did, such as switching the device on. */
  opt?: string
}

export interface DeviceAlarm {
  product_code?: string
  serial_num?: string
  reportMessage?: string
  create_time?: string
}

const iconNames = {
  曼顿S3空气开关: 'kk',
  '智能数据处理中心(M4)': 'set',
  智能燃气泄漏传感器: 'rq',
  智能烟雾传感器III: 'yw',
}
export const smartHomeImageFolder = '/static/image/zererErav'

/** Returns the path of the icon for a device type, or an empty string if the type has none. */
export function findDeviceIconPath({ name }: HomeDevice) {
  const iconName = getCodeLabel(iconNames, name)
  return iconName && `${smartHomeImageFolder}/ui/${iconName}.png`
}

export const findDevicePicturePath = ({ product_code }: HomeDevice) =>
  product_code && `${smartHomeImageFolder}/sets/${product_code}.png`

/** Returns whether the user can switch the device on and off. Sensors ("传感器") have no switch. */
export const hasOnOffSwitch = ({ name = '' }: HomeDevice) => !String(name).includes('传感器')

let lastRequestNumber = 0

/** Loads the user's devices of a type. Keeps them in the store for the pages that show a single device. */
export async function loadHomeDevicesIntoStore(deviceType: string) {
  await waitForUser()
  const requestNumber = ++lastRequestNumber
  const { id: uid } = store.userInfo
  const reply = await api.merchant.ApcosList({ page: 1, seachType: deviceType, uid })

  // Ignore the reply if the app has requested another type since then, or if another user has signed in.
  const isLatestRequest = requestNumber === lastRequestNumber
  const isSameUser = isSameNumber(store.userInfo.id, uid)
  if (reply.data && isLatestRequest && isSameUser) store.ApcosDevices = arrayOrEmpty(reply.data)
  return reply
}

/** Returns a device from the store. If the store doesn't contain the device, loads all devices first. */
export async function loadHomeDevice(id?: string) {
  const findStoredDevice = () =>
    arrayOrEmpty<HomeDevice>(store.ApcosDevices).find((device) => isSameNumber(device.id, id))

  const storedDevice = findStoredDevice()
  if (storedDevice) return toSuccessReply(storedDevice)

  const reply = await loadHomeDevicesIntoStore('全部')
  const loadedDevice = findStoredDevice()
  return loadedDevice ? toSuccessReply(loadedDevice) : { ...reply, data: null }
}

/** Asks the server whether a device is online. */
export async function fetchDeviceOnlineStatus({ product_code, device_mac }: HomeDevice) {
  const { service } = settings.devicePlatform
  const request = api.merchant.checkOnline_s({ service_id: service, productId: product_code, device_mac })
  const { msg } = await acceptAnySuccessCode(request)
  const [, onlineStatus] = arrayOrEmpty<Numeric>(msg)
  return Number(onlineStatus) > 0
}

/** Finds a device of the external device platform. If several have the same serial number, the last one counts. */
export function findPlatformDevice(serialNumber: string) {
  const platformDevices = arrayOrEmpty<PlatformDevice>(store.ApcosDevices_admin)
  return platformDevices.findLast(({ serial_num }) => String(serial_num) === serialNumber)
}

/** Creates the log entry for switching a device on or off. */
export const createSwitchLogEntry = ({ name }: HomeDevice, isOn: boolean, timenum = Date.now()): DeviceLog => ({
  timenum,
  opt: `${isOn ? '打开了' : '关闭了'}${name ?? ''}`,
  time: formatTime(timenum / 1000, 'YYYY-M-D hh:mm:ss'),
})
