import { toSuccessReply, NoResponseError } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { settings } from '@/common/settings'
import type { Numeric } from '@/common/numeric'
import { postToExternalServer } from '@/platform/externalServer'
import { store } from '@/store'

/** A device as the platform knows it, whoever it belongs to. */
export interface PlatformDevice {
  id?: Numeric
  device_name?: string
  product_code?: string
  serial_num?: string
  device_mac?: string
}

const { tokenHost, host, account, service, key } = settings.devicePlatform
/** Without the operator's account there nobody reaches a device, and the app offers nothing that needs it. */
export const hasPlatform = Boolean(account && service && key)

export async function fetchToken() {
  const path = '/butler/getAccessToken'
  const reply = await postToExternalServer<{ data?: { token?: string } }>(tokenHost, path, {
    service_id: service,
    service_key: key,
  })
  const token = toText(reply?.data?.token)
  if (!token) throw new NoResponseError(path)
  store.apcosToken = token
}

/** The platform's answers say nothing about how it went. */
const answered = toSuccessReply(null)

/** All devices under the operator's account. */
export async function fetchPlatformDevices() {
  await fetchToken()
  const path = '/api/device/getDevice'
  const reply = await postToExternalServer<{ resultContent?: { deviceList?: PlatformDevice[] } }>(
    host,
    path,
    { token: store.apcosToken, service_id: service, account },
    { owner: account },
  )
  const devices = reply?.resultContent?.deviceList
  // Without a list nobody knows whether a device is registered.
  if (!devices) throw new NoResponseError(path)
  store.ApcosDevices_admin = arrayOrEmpty(devices)
  return answered
}

/** The platform reads the quotes as they stand here. */
const commands = {
  on: { operation: 'BatchWritestate', controlParams: "{'p1':'00 00','p2':'08','p3':'FF 00'}" },
  off: { operation: 'BatchWritestate', controlParams: "{'p1':'00 00','p2':'08','p3':'00 00'}" },
  read: { operation: 'Read status', controlParams: '' },
}

/** Tells a device what to do. An old token does nothing, and nobody would hear of it, so each command gets its own. */
export async function command(device: { product_code?: string; apcos_number?: string }, deed: keyof typeof commands) {
  await fetchToken()
  await postToExternalServer(
    host,
    '/api/device/sendDeviceCmd',
    {
      token: store.apcosToken,
      service_id: service,
      productId: device.product_code,
      serial_num: device.apcos_number,
      processTime: Date.now(),
      ...commands[deed],
    },
    { owner: account, service_id: service },
  )
  return answered
}
