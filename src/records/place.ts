/** Where the phone is, with the address of that place. Empty texts until it is located. */
export interface LocationRecord {
  longitude: number | ''
  latitude: number | ''
  address: {
    country: string
    province: string
    city: string
    district: string
    street: string
    streetNum: string
    poiName: string
    cityCode: string
  }
}

/** A delivery address of the user. */
export interface AddressRecord {
  id?: number
  nickname?: string
  phone?: string
  /** 1 a place from the map, 2 a region: province, city, area and street joined by "/". */
  type?: number
  address?: string
  detailed_address?: string
  lng?: string | number
  lat?: string | number
  /** The residential community, where one was chosen; only with a place from the map. */
  area?: string
  /** The region's parts, in some answers of the server. */
  province?: string
  city?: string
  county?: string
}

/** One point of a recorded way, as the phone notes it and the server keeps it. */
export interface TrajectoryPoint {
  address: string
  longitude: number
  latitude: number
  locationQualityReport?: {
    /** In metres. */
    accuracy?: number
    /** What is wrong with the position, if anything. */
    adviseMessage: string
  }
  /** "2024-03-05 08:07:09" */
  time: string
}
