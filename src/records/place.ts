/** The phone's position with its address. All values are empty strings until the phone has been located. */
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
  /** Name of the recipient. */
  nickname?: string
  phone?: string
  /**
   * How the user entered `address`. 1: as a place on the map, 2: as a region, with province, city, district and street
   * separated by "/".
   */
  type?: number
  address?: string
  /** Street, building and door. */
  detailed_address?: string
  lng?: string | number
  lat?: string | number
  /** Name of the residential community. Only addresses that the user has chosen on the map can have one. */
  area?: string
  /** Parts of the region. Only some replies contain these fields. */
  province?: string
  city?: string
  county?: string
}

/** One point of a recorded route. The phone records the points, and the server stores them in the same format. */
export interface TrajectoryPoint {
  address: string
  longitude: number
  latitude: number
  locationQualityReport?: {
    /** Accuracy of the position in metres. */
    accuracy?: number
    /** Warning about an inaccurate position. Empty if the position is accurate. */
    adviseMessage: string
  }
  /** Local date and time, such as "2024-03-05 08:07:09". */
  time: string
}
