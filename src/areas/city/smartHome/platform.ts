import { toSuccessReply, NoResponseError } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import { postToExternalServer } from '@/platform/externalServer'
import { store } from '@/store'

/** A device that is registered on the external device platform. The platform manages the devices of all users. */
export interface PlatformDevice {
  id?: Numeric
  device_name?: string
  product_code?: string
  serial_num?: string
  device_mac?: string
}

const { tokenHost, host, account, service, key } = settings.devicePlatform
/** Whether this build has an account on the device platform. Without an account, pages hide the platform's features. */
export const isPlatformConfigured = Boolean(account && service && key)

/** Fetches a new access token for the device platform and stores it in `store.apcosToken`. */
export async function refreshDevicePlatformToken() {
  const path = '/butler/getAccessToken'
  const reply = await postToExternalServer<{ data?: { token?: string } }>(tokenHost, path, {
    service_id: service,
    service_key: key,
  })
  const token = toText(reply?.data?.token)
  if (!token) throw new NoResponseError(path)
  store.apcosToken = token
}

// The platform doesn't say whether a request succeeded, so any response counts as success.
const successReply = toSuccessReply(null)

/** Loads all devices in the operator's account on the device platform and stores them in `store.ApcosDevices_admin`. */
export async function fetchPlatformDevicesIntoStore() {
  await refreshDevicePlatformToken()
  const path = '/api/device/getDevice'
  const reply = await postToExternalServer<{ resultContent?: { deviceList?: PlatformDevice[] } }>(
    host,
    path,
    { token: store.apcosToken, service_id: service, account },
    { owner: account },
  )
  const devices = reply?.resultContent?.deviceList
  // Treat a response without a list as a failure. An empty list would mean that no device is registered.
  if (!devices) throw new NoResponseError(path)
  store.ApcosDevices_admin = arrayOrEmpty(devices)
  return successReply
}

// `controlParams` isn't valid JSON, because the platform expects single quotes.
const commandParams = {
  on: { operation: 'BatchWritestate', controlParams: "{'p1':'00 00','p2':'08','p3':'FF 00'}" },
  off: { operation: 'BatchWritestate', controlParams: "{'p1':'00 00','p2':'08','p3':'00 00'}" },
  read: { operation: 'Read status', controlParams: '' },
}

/**
 * Sends a command to a device. Always fetches a new token first, because the platform silently ignores commands with an
 * expired token.
 */
export async function sendDeviceCommand(
  device: { product_code?: string; apcos_number?: string },
  command: keyof typeof commandParams,
) {
  await refreshDevicePlatformToken()
  await postToExternalServer(
    host,
    '/api/device/sendDeviceCmd',
    {
      token: store.apcosToken,
      service_id: service,
      productId: device.product_code,
      serial_num: device.apcos_number,
      processTime: Date.now(),
      ...commandParams[command],
    },
    { owner: account, service_id: service },
  )
  return successReply
}
