/*
 * Adds the request and reply types of the merchant endpoints for monitored farms, their drivers
 * and their cameras. The declarations merge into `Replies` and `RequestParams` of '@/api/replies',
 * keyed by endpoint name, and add no code at run time. An entry in `Replies` describes the `data`
 * of a reply, so callers of `getHouses` read the list from `data?.data`, past the wrapper.
 */
import type { Numeric } from '@/common/numeric'
import type { FarmHouse, MonitoredFarm, WrappedData } from './monitoredFarm'
import type { CameraFigures, DeviceSearchRow } from './useCameras'

/**
 * The imports above make this file a module. Without an import or export, this block would declare
 * '@/api/replies' anew instead of extending it.
 */
declare module '@/api/replies' {
  interface Replies {
    'merchant.getFarms': WrappedData<MonitoredFarm[]> | null
    'merchant.addFarm': null
    'merchant.editFarm': null
    'merchant.getHouses': WrappedData<FarmHouse[]> | null
    'merchant.deviceBind': null
    'merchant.deviceUnbind': null
    'merchant.editAnimalPlace': null
    'merchant.sjlist': FarmHouse[] | null
    'merchant.sjBangHouse': null
    /** URL of the live video. */
    'merchant.getLiveStreamingUrl': WrappedData<string> | null
    'merchant.getPlayUrlByRangeTime': WrappedData<string> | null
    'merchant.getPlayUrlByTime': WrappedData<string> | null
    'merchant.getInfoFromDeviceCode': CameraFigures | null
    'merchant.searchDevice': DeviceSearchRow[] | null
  }

  // Endpoints with an entry in `Replies` but none here, such as `getFarms` and `sjlist`, get no
  // parameters from this block.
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
