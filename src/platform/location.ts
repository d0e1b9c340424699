import type { Address, NativeGeocoderPlugin } from '@capgo/nativegeocoder'
import type { Coordinates } from '@/common/coordinates'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import type { LocationRecord } from '@/records/place'
import { lumaro, isPhoneMocked, withMock } from './mockPhone'
import { isNative, system } from './native'

export interface PickedPlace extends Coordinates {
  name: string
  address: string
}

const mockAddress = {
  country: '中国',
  province: '重庆市',
  city: '重庆市',
  district: '青禾县',
  street: '槐花巷',
  streetNum: '12号',
  poiName: '青禾县人民广场',
  cityCode: '023',
}

/** The mocked phone's location in the browser. Tests and the browser's console can change it. */
let mockLocation: LocationRecord | undefined = { longitude: 106.55, latitude: 29.56, address: mockAddress }
lumaro.setLocation = (longitude: number, latitude: number, address: Partial<typeof mockAddress> = {}) =>
  void (mockLocation = { longitude, latitude, address: { ...mockAddress, ...address } })
lumaro.loseLocation = () => void (mockLocation = undefined)

interface LookupOptions {
  /**
   * Look up the address even while lookups are paused after a slow failure. Only set this if the user has asked for the
   * address, because an Android phone can't send other requests during a lookup.
   */
  ignorePause?: boolean
  /** Called as soon as the phone has finished the previous lookup. Return false to skip this lookup. */
  isNeeded?: () => boolean
}

interface LocationResult extends LocationRecord {
  /** Whether the address is empty because lookups are paused. The phone may still find it with `ignorePause`. */
  isLookupPaused?: boolean
}

const emptyAddress = Object.fromEntries(Object.keys(mockAddress).map((key) => [key, ''])) as typeof mockAddress

/**
 * Returns the phone's coordinates and address, or undefined if the phone can't find its location or the user has denied
 * access to it. If there is no address for the coordinates, all fields of the address are empty strings.
 */
export async function getLocationWithAddress(options?: LookupOptions): Promise<LocationResult | undefined> {
  if (isPhoneMocked) return mockLocation
  const coordinates = await getCoordinates()
  if (!coordinates) return undefined
  const address = await reverseGeocode(coordinates, options)
  return { ...coordinates, address: address ?? emptyAddress, isLookupPaused: address === null }
}

/** How long to wait for an address, in ms. Without a network, the phone may never return one. */
const lookupTimeout = 10_000

/**
 * Time until which address lookups are paused after a slow failure, in ms. On Android, other plugins don't respond
 * during a lookup, so don't risk another slow one for a while.
 */
let pausedUntil = 0
function areAddressLookupsPaused() {
  const longPauseEnd = storage.get('noAddresses') ?? 0
  return Date.now() < Math.max(pausedUntil, longPauseEnd)
}

/** Some Android phones have no address service. The app only finds out on the first lookup. */
let hasAddressService = isNative

/** Returns whether the phone can look up addresses at the moment. */
export const canLookUpAddresses = () => hasAddressService && !areAddressLookupsPaused()

/**
 * If a lookup takes longer than this, in ms, Android can't reach its address service. Each lookup would then take a
 * minute, so lookups are paused for a day.
 */
const unreachableTime = 30_000

const tenMinutes = 600_000
const oneDay = 86_400_000

/**
 * The last address lookup. On Android, the next lookup waits for it, so that the phone can handle other requests in
 * between.
 */
let previousLookup: Promise<unknown> = Promise.resolve()

/**
 * Calls the phone's address service. Returns the addresses that it finds, undefined if it fails or doesn't reply in
 * time, or null if lookups are paused. Browsers can't look up addresses, so the result is always undefined there.
 */
async function findAddresses(
  callGeocoder: (geocoder: NativeGeocoderPlugin) => Promise<{ addresses?: Address[] | null }>,
  { ignorePause = false, isNeeded = () => true }: LookupOptions = {},
) {
  const isPaused = () => !ignorePause && areAddressLookupsPaused()
  if (!isNative) return undefined
  if (isPaused()) return null
  const { NativeGeocoder } = await import('@capgo/nativegeocoder')
  const requestTime = Date.now()

  async function lookUpAddress() {
    const startTime = Date.now()
    // While this lookup was waiting for the previous one, lookups may have been paused, or the caller's timeout may
    // have passed.
    if (isPaused()) return null
    if (startTime - requestTime >= lookupTimeout || !isNeeded()) return undefined
    const unreachableTimer = setTimeout(() => {
      // If the phone has suspended the app in the background, this timer fires late, although the lookup wasn't slow.
      const isOnTime = Date.now() - startTime < unreachableTime + 5000
      if (system === 'android' && isOnTime) storage.set('noAddresses', Date.now() + oneDay)
    }, unreachableTime)
    return callGeocoder(NativeGeocoder)
      .catch((error: Error) => {
        // Don't pause lookups after an unknown address. The user may have misspelt it, and may want to try again.
        if (error.message === 'Cannot find a location.') return { addresses: [] }
        if (error.message === 'Geocoder is not present on this device/emulator.') hasAddressService = false
        const isSlowFailure = Date.now() - startTime > 2000
        if (isSlowFailure) pausedUntil = Date.now() + tenMinutes
        return undefined
      })
      .finally(() => clearTimeout(unreachableTimer))
  }

  const lookup = system === 'android' ? previousLookup.then(lookUpAddress) : lookUpAddress()
  previousLookup = lookup
  const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, lookupTimeout))
  const result = await Promise.race([lookup, timeout])
  // `addresses` is null if an iPhone finds nothing.
  return result && (result.addresses ?? [])
}

const geocoderLanguage = { useLocale: true, defaultLocale: 'zh-CN' }

/** Returns the address of a point, undefined if the phone finds none or is too slow, or null if lookups are paused. */
export async function reverseGeocode(point: Coordinates, options?: LookupOptions) {
  const addresses = await findAddresses(
    (geocoder) => geocoder.reverseGeocode({ ...point, ...geocoderLanguage }),
    options,
  )
  if (!addresses) return addresses
  const [address] = addresses
  return address && convertPhoneAddress(address)
}

/**
 * Returns the place at a typed address, or undefined if the phone doesn't know the address. Returns null if the phone
 * couldn't look up the address, or took too long.
 */
export async function forwardGeocode(typedAddress: string, options?: LookupOptions) {
  const request = { addressString: typedAddress, ...geocoderLanguage }
  const addresses = await findAddresses((geocoder) => geocoder.forwardGeocode(request), options)
  if (!addresses) return null
  const [address] = addresses
  if (!address) return undefined
  const { longitude, latitude } = address
  return { longitude, latitude, address: convertPhoneAddress(address) }
}

/** Converts an address from the phone to the fields that the server uses. */
function convertPhoneAddress(address: Address): LocationRecord['address'] {
  const { administrativeArea: province, locality, thoroughfare: street, subThoroughfare: streetNum } = address
  const [poiName = ''] = address.areasOfInterest
  // These four cities are also provinces. Some phones therefore leave the city empty, or return the district as the
  // city.
  const [municipality] = /^(北京|天津|上海|重庆)/.exec(province) ?? []
  const isLocalityDistrict = municipality && locality && !locality.startsWith(municipality)
  return {
    country: address.countryName,
    province,
    city: municipality ? `${municipality}市` : locality || address.subAdministrativeArea,
    district: isLocalityDistrict ? locality : address.subLocality,
    street,
    streetNum,
    // If the place has no name, Android repeats the street or the house number instead.
    poiName: [street, streetNum].includes(poiName) ? '' : poiName,
    cityCode: '',
  }
}

/**
 * Rejects after 15 seconds. Otherwise, the browser would wait forever if the user ignores its request for the location.
 */
function failAfterPermissionTimeout() {
  return new Promise<never>((_, reject) => {
    setTimeout(() => reject(new Error('no answer to the permission request')), 15_000)
  })
}

/** The location plugin's error code for a timeout. */
const locationTimeoutCode = 'OS-PLUG-GLOC-0010'

/**
 * Returns the phone's coordinates, or undefined if the phone can't find its location or the user has denied access to
 * it.
 */
export async function getCoordinates() {
  if (isPhoneMocked) {
    return mockLocation && { longitude: Number(mockLocation.longitude), latitude: Number(mockLocation.latitude) }
  }
  const { Geolocation } = await import('@capacitor/geolocation')
  // An iPhone needs about ten seconds to find its exact location.
  const options = { enableHighAccuracy: true, timeout: system === 'ios' ? 20_000 : 10_000 }
  try {
    const request = Geolocation.getCurrentPosition(options).catch((error: { code?: unknown }) => {
      if (system !== 'android' || error.code !== locationTimeoutCode) throw error
      // Android phones without Google's services can't find their location indoors, so accept a recent location.
      return Geolocation.getCurrentPosition({ ...options, timeout: 2000, maximumAge: tenMinutes })
    })
    const position = await (isNative ? request : Promise.race([request, failAfterPermissionTimeout()]))
    const { longitude, latitude } = position.coords
    return { longitude, latitude }
  } catch (error) {
    console.info(error)
    return undefined
  }
}

interface PickPlaceOptions {
  /** Don't let the user add text to the address. Set this if you only need the coordinates. */
  hideTextField?: boolean
}

/** Lets the user choose a place on a map. Returns undefined if the user cancels. */
export async function pickPlace(options: PickPlaceOptions = {}): Promise<PickedPlace | undefined> {
  // Without map tiles, the mocked phone shows a list of sample places instead.
  const hasMap = !isPhoneMocked || settings.hasMapTiles
  return withMock('place', undefined, async () => {
    const [{ openSheet }, sheet] = await Promise.all([
      import('./openSheet'),
      hasMap ? import('./sheets/PickPlaceSheet.vue') : import('./sheets/MockPlaceSheet.vue'),
    ])
    return openSheet(sheet.default, options)
  })
}

/** A place from a server record. The coordinates may be numbers, strings or missing. */
export interface PlaceInfo {
  name?: string
  address?: string
  longitude?: Numeric | null
  latitude?: Numeric | null
}

/** Shows a place in the phone's map app. Shows `missingMessage` instead if the place has no coordinates. */
export async function openMapApp(placeInfo: PlaceInfo, missingMessage = '没有位置信息') {
  const { name = '', address = '' } = placeInfo
  const longitude = Number(placeInfo.longitude)
  const latitude = Number(placeInfo.latitude)
  if (!longitude || !latitude) return toast(missingMessage)
  const place = { name: name || address, address, longitude, latitude }
  const encodedName = encodeURIComponent(place.name)
  if (system === 'ios') {
    location.href = `https://maps.apple.com/?ll=${latitude},${longitude}&q=${encodedName}`
    return undefined
  }
  if (system === 'android') {
    const point = `${latitude},${longitude}`
    location.href = `geo:${point}?q=${point}(${encodedName})`
    return undefined
  }
  return withMock('openMapApp', place, async () => {
    const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/MockMapSheet.vue')])
    return openSheet<undefined>(sheet.default, { place })
  })
}

/**
 * Returns the straight-line distance in metres from the phone to a point, or undefined if the phone's location is
 * unknown.
 */
export async function getDistanceFromPhone(longitude: number, latitude: number): Promise<number | undefined> {
  const start = await getCoordinates()
  if (!start) return undefined
  // This is the haversine formula for distances on a sphere.
  const earthRadius = 6_371_000
  const toRadians = (degrees: number) => (degrees * Math.PI) / 180
  const getHaversine = (from: number, to: number) => Math.sin(toRadians(to - from) / 2) ** 2
  const haversine =
    getHaversine(start.latitude, latitude) +
    Math.cos(toRadians(start.latitude)) * Math.cos(toRadians(latitude)) * getHaversine(start.longitude, longitude)
  return 2 * earthRadius * Math.asin(Math.sqrt(haversine))
}
