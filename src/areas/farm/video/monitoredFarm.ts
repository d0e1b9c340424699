import type { Numeric } from '@/common/numeric'

/** For farms, barns and video URLs, the server wraps the data of a reply in an additional object. */
export interface WrappedData<Data> {
  data?: Data | null
}

/** Names of the species on monitored farms, keyed by code: pigs, cattle, sheep and camels. */
export const speciesNames = { 1: '猪', 2: '牛', 3: '羊', 4: '驼' }
/** Species for new farms. Camels are missing, because the camera service doesn't accept new camel farms. */
export const newFarmSpeciesChoices = ([1, 2, 3] as const).map((value) => ({ value, text: speciesNames[value] }))
export const feedingMethods = ['圈养', '放养', '栓养']

/** A farm with cameras. */
export interface MonitoredFarm {
  farmId?: Numeric
  name?: string
  /** Code of the species. */
  type?: Numeric
  info?: FarmInfo | null
}
export interface FarmInfo {
  /** ID of this record, not of the farm. */
  id?: Numeric
  farm_name?: string
  /** Name of the farm's manager. */
  fuzeren?: string
  fuzeren_phone?: Numeric
  /** Feeding method. */
  eat_type?: string
  /** Code of the species. */
  type?: Numeric
  /** Farm ID. */
  yzc_id?: Numeric
}

export interface Driver {
  sj_name?: string
  sj_phone?: Numeric
}

/** The record of the two cameras in a barn or vehicle. A missing camera has an empty device code. */
export interface CameraPair {
  id?: Numeric
  device_code?: string
  device_codeb?: string
  /** Number plate of the vehicle. */
  chepai?: string
  place_name?: string
  /** Driver of the vehicle. */
  sj_info?: Driver | '' | null
  farmName?: string
  placeName?: string
  address?: string
}

/** A barn or a vehicle, with its cameras in `deviceCode`. In the list of drivers, a driver and the driver's vehicle. */
export interface FarmHouse extends Driver {
  id?: Numeric
  name?: string
  deviceCode?: CameraPair | null
}

/** The lists of a monitored farm: barns, vehicles and drivers. Requests and page URLs contain the `code` of a list. */
export const farmListTabs = {
  barn: { code: 2, label: '栋舍' },
  vehicle: { code: 1, label: '车队' },
  driver: { code: 3, label: '司机' },
} as const
export type FarmListTab = keyof typeof farmListTabs

/** Each barn or vehicle can have two cameras. `codeField` is the `CameraPair` field with the camera's device code. */
export const cameraSlots = [
  { number: 1, deviceType: 'one', codeField: 'device_code' },
  { number: 2, deviceType: 'two', codeField: 'device_codeb' },
] as const
export type CameraSlot = (typeof cameraSlots)[number]
