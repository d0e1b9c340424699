import type { Numeric } from '@/common/numeric'

/** The server wraps lists of farms and barns, and the URLs of videos, in an additional object. */
export interface WrappedData<Data> {
  data?: Data | null
}

/** Names of the species that a farm can keep, keyed by code: pigs, cattle, sheep and camels. */
export const speciesNames = { 1: '猪', 2: '牛', 3: '羊', 4: '驼' }
/** The species to choose from for a new farm. The camera service doesn't accept new camel farms. */
export const speciesChoices = ([1, 2, 3] as const).map((value) => ({ value, text: speciesNames[value] }))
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
  /** ID of these details. The farm itself has a different ID. */
  id?: Numeric
  farm_name?: string
  /** Name of the farm's manager. */
  fuzeren?: string
  fuzeren_phone?: Numeric
  /** Feeding method. */
  eat_type?: string
  /** Code of the species. */
  type?: Numeric
  /** ID of the farm. */
  yzc_id?: Numeric
}

export interface Driver {
  sj_name?: string
  sj_phone?: Numeric
}

/** The two cameras of a barn or vehicle. The device code of a missing camera is an empty string. */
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

/** A barn or a vehicle with its cameras. The list of drivers uses this type, too, for a driver and his vehicle. */
export interface FarmHouse extends Driver {
  id?: Numeric
  name?: string
  deviceCode?: CameraPair | null
}

/** The three lists of a monitored farm: barns, vehicles and drivers. Requests and page URLs contain the code. */
export const houseTypes = {
  barn: { code: 2, label: '栋舍' },
  vehicle: { code: 1, label: '车队' },
  driver: { code: 3, label: '司机' },
} as const
export type HouseType = keyof typeof houseTypes

/** The two places for cameras in a barn or vehicle. `codeField` is the `CameraPair` field with the device code. */
export const cameraSlots = [
  { number: 1, deviceType: 'one', codeField: 'device_code' },
  { number: 2, deviceType: 'two', codeField: 'device_codeb' },
] as const
export type CameraSlot = (typeof cameraSlots)[number]
