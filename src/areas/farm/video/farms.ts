import type { Numeric } from '@/common/numeric'

/** Lists of farms, barns and cameras come wrapped once more. */
export interface Wrapped<Data> {
  data?: Data | null
}

export const species = { 1: '猪', 2: '牛', 3: '羊', 4: '驼' }
/** The camera service takes on no farm of the last. */
export const offeredSpecies = [1, 2, 3].map((value) => ({ value, text: species[value as 1] }))
export const feedingWays = ['圈养', '放养', '栓养']

/** A farm under cameras. */
export interface MonitoredFarm {
  farmId?: Numeric
  name?: string
  type?: Numeric
  info?: FarmInfo | null
}
export interface FarmInfo {
  id?: Numeric
  farm_name?: string
  fuzeren?: string
  fuzeren_phone?: Numeric
  eat_type?: string
  type?: Numeric
  /** The farm's own id. */
  yzc_id?: Numeric
}

export interface Driver {
  sj_name?: string
  sj_phone?: Numeric
}

/** The cameras of a barn or a vehicle, whose free slots are empty. */
export interface CameraPair {
  id?: Numeric
  device_code?: string
  device_codeb?: string
  /** Plate of the vehicle. */
  chepai?: string
  place_name?: string
  sj_info?: Driver | '' | null
  farmName?: string
  placeName?: string
  address?: string
}

/** A barn or a vehicle. Among the drivers it is a person, with the vehicle that he was given. */
export interface FarmHouse extends Driver {
  id?: Numeric
  name?: string
  deviceCode?: CameraPair | null
}

/** What a farm's places are called, and the pages and requests that are about them. */
export const houseKinds = {
  barn: { code: 2, word: '栋舍' },
  vehicle: { code: 1, word: '车队' },
  driver: { code: 3, word: '司机' },
} as const
export type HouseKind = keyof typeof houseKinds

/** Each place has room for two cameras, which the server calls so. */
export const slots = [
  { no: 1, type: 'one', code: 'device_code' },
  { no: 2, type: 'two', code: 'device_codeb' },
] as const
export type CameraSlot = (typeof slots)[number]
