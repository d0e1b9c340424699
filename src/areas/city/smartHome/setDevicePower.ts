import { submit } from '@/actions/submit'
import { waitForUser } from '@/actions/user'
import { api } from '@/api'
import { store } from '@/store'
import { createSwitchLogEntry, type HomeDevice } from './devices'
import { sendDeviceCommand } from './platform'

/**
 * Switches a device on or off, and saves a log entry for it. Returns the entry, or undefined if the platform didn't
 * respond.
 */
export async function setDevicePower(device: HomeDevice, isOn: boolean) {
  const reply = await submit({
    call: () => sendDeviceCommand(device, isOn ? 'on' : 'off'),
    loading: true,
    noResponseMessage: '网络不太好，请查看设备是否已响应',
  })
  if (!reply) return undefined
  const logEntry = createSwitchLogEntry(device, isOn)
  // Save the entry in the background. The device has been switched even if saving fails.
  void waitForUser().then(() => {
    const { id: uid, mobile: phone } = store.userInfo
    return api.merchant.ApcosSaveStatus({ ...logEntry, mac_id: device.device_mac, uid, phone })
  })
  return logEntry
}
