import { submit } from '@/actions/submit'
import { waitForUser } from '@/actions/user'
import { api } from '@/api'
import { store } from '@/store'
import { logEntry, type HomeDevice } from './devices'
import { command } from './platform'

/** Switches a device. Only what the platform has taken stands in its log, and is given back. */
export async function switchDevice(device: HomeDevice, on: boolean) {
  const told = await submit({
    call: () => command(device, on ? 'on' : 'off'),
    loading: true,
    noResponseMessage: '没有收到答复，看看设备有没有动',
  })
  if (!told) return undefined
  const entry = logEntry(device, on)
  // It is switched whether or not that can be noted.
  void waitForUser().then(() => {
    const { id: uid, mobile: phone } = store.userInfo
    return api.merchant.ApcosSaveStatus({ ...entry, mac_id: device.device_mac, uid, phone })
  })
  return entry
}
