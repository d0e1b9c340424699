import type { Numeric } from '@/common/numeric'
import type { DeviceAlarm, DeviceLog, HomeDevice } from './devices'

declare module '@/api/replies' {
  interface Replies {
    'merchant.ApcosList': HomeDevice[] | null
    'merchant.ApcosList_setslist': { sets_name?: string }[] | null
    /** `msg` contains a status code and a message for the user. */
    'merchant.ApcosAdd': MsgPayload<[Numeric, string]>
    /** The second number in `msg` is 0 if the device is offline. */
    'merchant.checkOnline_s': MsgPayload<[Numeric, Numeric]>
    'merchant.ApcosGetlog': DeviceLog[] | null
    'merchant.ApcosSaveStatus': null
    'merchant.ApcosDel': null
    'merchant.ApcosAlert_list': DeviceAlarm[] | null
  }

  interface RequestParams {
    'merchant.ApcosList': { page: Numeric; seachType: string; uid: Numeric }
    'merchant.ApcosList_setslist': { page: Numeric; uid: Numeric }
    'merchant.ApcosAdd': {
      page: Numeric
      user_id: Numeric
      name: string
      product_code: string
      device_mac: string
      apcos_number: string
      apcos_type: Numeric
    }
    'merchant.checkOnline_s': { service_id: Numeric; productId: Numeric; device_mac: string }
    'merchant.ApcosGetlog': { mac_id: Numeric; uid: Numeric }
    'merchant.ApcosSaveStatus': {
      mac_id: string
      uid: Numeric
      phone: string
      time?: string
      timenum?: Numeric
      opt?: string
    }
    'merchant.ApcosDel': { id: Numeric }
  }
}
