import type { Numeric } from '@/common/numeric'
import type { CameraFigures, DeviceSearchRow } from './cameras'
import type { FarmHouse, MonitoredFarm, Wrapped } from './farms'

declare module '@/api/replies' {
  interface Replies {
    'merchant.getFarms': Wrapped<MonitoredFarm[]> | null
    'merchant.addFarm': null
    'merchant.editFarm': null
    'merchant.getHouses': Wrapped<FarmHouse[]> | null
    'merchant.deviceBind': null
    'merchant.deviceUnbind': null
    'merchant.editAnimalPlace': null
    'merchant.sjlist': FarmHouse[] | null
    'merchant.sjBangHouse': null
    /** The address of a stream. */
    'merchant.getLiveStreamingUrl': Wrapped<string> | null
    'merchant.getPlayUrlByRangeTime': Wrapped<string> | null
    'merchant.getPlayUrlByTime': Wrapped<string> | null
    'merchant.getInfoFromDeviceCode': CameraFigures | null
    'merchant.searchDevice': DeviceSearchRow[] | null
  }

  interface RequestParams {
    'merchant.addFarm': {
      name: string
      type: Numeric
      type_label: string
      fuzeren: string
      fuzeren_phone: string
      eat_type: string
      farmId: Numeric
    }
    'merchant.editFarm': RequestParams['merchant.addFarm'] & { id: Numeric }
    'merchant.getHouses': { house_type?: Numeric; farmId: Numeric; farm_name: string }
    'merchant.deviceBind': {
      house_type?: string
      device_type: string
      farmName: string
      houseName: string
      chepai: string
      deviceCode: string
      selffarmid?: Numeric
      selfhouseid?: Numeric
    }
    'merchant.deviceUnbind': { deviceCode: string; device_type: string }
    'merchant.editAnimalPlace': {
      houseName: string
      oldhouseName: string
      chepai: string
      farmId: Numeric
      farmName: string
      houseId: Numeric
      type: Numeric
    }
    'merchant.sjBangHouse': { sj_name: string; sj_phone: string; merchant_farm_house: string }
    'merchant.getLiveStreamingUrl': { deviceCode: string }
    'merchant.getPlayUrlByRangeTime': { stTime: string; edTime: string; deviceCode: string }
    'merchant.getPlayUrlByTime': { deviceCode: string; time: string }
    'merchant.getInfoFromDeviceCode': { device_code: string }
    'merchant.searchDevice': { chepai: string; type: Numeric }
  }
}
