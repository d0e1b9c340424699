import { waitForUser } from '@/actions/user'
import { acceptAnySuccessCode, api, toSuccessReply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import { formatTime } from '@/common/time'
import { store } from '@/store'
import type { PlatformDevice } from './platform'

/** A smart home device that the user has added in the app. */
export interface HomeDevice {
  id?: Numeric
  /** The device type: "智能烟雾传感器III" is a smoke detector, for example. */
  name?: string
  product_code?: string
  /** Serial number. */
  apcos_number?: string
  device_mac?: string
}

export interface DeviceLog {
  time?: string
  /** The same time as a Unix timestamp in milliseconds. */
  timenum?: Numeric
  /** The user's action, such as switching the device on. */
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

/** Returns the path of the icon for a device's type, or an empty string if there is no icon for this type. */
export function findDeviceIconPath({ name: deviceType }: HomeDevice) {
  const iconName = getCodeLabel(iconNames, deviceType)
  return iconName ? `${smartHomeImageFolder}/ui/${iconName}.png` : ''
}

export const findDevicePicturePath = ({ product_code }: HomeDevice) =>
  product_code && `${smartHomeImageFolder}/sets/${product_code}.png`

/** Returns whether the user can switch a device on and off. All devices except sensors ("传感器") have a switch. */
export function hasOnOffSwitch({ name: deviceType = '' }: HomeDevice) {
  const isSensor = String(deviceType).includes('传感器')
  return !isSensor
}

let lastRequestNumber = 0

/** Loads the user's devices of one type into the store, or all devices if the type is "全部". */
export async function loadHomeDevicesIntoStore(deviceType: string) {
  await waitForUser()
  const requestNumber = ++lastRequestNumber
  const { id: uid } = store.userInfo
  const reply = await api.merchant.ApcosList({ page: 1, seachType: deviceType, uid })

  // Don't store an outdated reply: the app may have requested another type, or another user may have signed in.
  const isLatestRequest = requestNumber === lastRequestNumber
  const isSameUser = isSameNumber(store.userInfo.id, uid)
  if (reply.data && isLatestRequest && isSameUser) store.ApcosDevices = arrayOrEmpty(reply.data)
  return reply
}

/** Returns a device from the store. If the device isn't there, first loads all devices into the store. */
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
  // `msg` contains two numbers. The second one is 0 if the device is offline.
  const [, onlineStatus] = arrayOrEmpty<Numeric>(msg)
  return Number(onlineStatus) > 0
}

/** Finds a device in the list from the external device platform. Returns the last one with this serial number. */
export function findPlatformDevice(serialNumber: string) {
  const platformDevices = arrayOrEmpty<PlatformDevice>(store.ApcosDevices_admin)
  return platformDevices.findLast(({ serial_num }) => String(serial_num) === serialNumber)
}

/** Creates the log entry for switching a device on or off. */
export function createSwitchLogEntry({ name }: HomeDevice, isOn: boolean, now = Date.now()): DeviceLog {
  const action = isOn ? '打开了' : '关闭了'
  return { timenum: now, opt: `${action}${name ?? ''}`, time: formatTime(now / 1000, 'YYYY-M-D hh:mm:ss') }
}
