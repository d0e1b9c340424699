import { toast } from '@/common/feedback'
import type { Coordinates } from '@/common/coordinates'
import type { Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import type { LocationRecord } from '@/records/place'
import { isNative, system } from './native'
import { lumaro, isPhoneMocked, withMock } from './mockPhone'

export interface PickedPlace extends Coordinates {
  name: string
  address: string
}

const town = {
  country: '中国',
  province: '重庆市',
  city: '重庆市',
  district: '青禾县',
  street: '槐花巷',
  streetNum: '12号',
  poiName: '青禾县人民广场',
  cityCode: '023',
}

/** Where the browser's phone is: in the middle of the town, until it is moved. */
let standing: LocationRecord | undefined = { longitude: 106.55, latitude: 29.56, address: town }
lumaro.setLocation = (longitude: number, latitude: number, address: Partial<typeof town> = {}) =>
  void (standing = { longitude, latitude, address: { ...town, ...address } })
/** The phone can't tell where it is. */
lumaro.loseLocation = () => void (standing = undefined)

interface LookupOptions {
  /**
   * Look up the address although lookups are paused after a slow failure. Only set this when the user asks for the address,
   * because an Android phone sends no requests during a lookup.
   */
  ignorePause?: boolean
}

/** Where the phone is, with its address; nothing when it can't or may not tell. */
export async function getLocationWithAddress(options?: LookupOptions): Promise<LocationRecord | undefined> {
  if (isPhoneMocked) return standing
  const here = await getCoordinates()
  if (!here) return undefined
  // Near shops and distances need no address.
  return { ...here, address: (await reverseGeocode(here, options)) ?? emptyAddress }
}
const emptyAddress = Object.fromEntries(Object.keys(town).map((key) => [key, ''])) as typeof town

/** Without a network it may never come. */
const addressTime = 10_000

/** While Android looks for an address, its plugins do nothing else: once that took long in vain, it has a rest. */
let restUntil = 0
const rests = () => Date.now() < Math.max(restUntil, storage.get('noAddresses') ?? 0)

/** Where its service can't be reached, Android looks for a minute each time. After this it isn't asked again for a day. */
const silence = 30_000

/** On Android one look-up waits for the other, so that whatever else the app asks of the phone comes in between. */
let before: Promise<unknown> = Promise.resolve()

/** The address of a place. Not every phone knows any, and browsers know none. */
export async function reverseGeocode(
  point: Coordinates,
  { ignorePause = false }: LookupOptions = {},
): Promise<LocationRecord['address'] | undefined> {
  const isPaused = () => !ignorePause && rests()
  if (!isNative || isPaused()) return undefined
  const { NativeGeocoder } = await import('@capgo/nativegeocoder')
  const called = Date.now()
  async function lookUp() {
    const asked = Date.now()
    // Meanwhile another may have found that it is in vain, or nobody waits for it any more.
    if (isPaused() || asked - called >= addressTime) return undefined
    const silent = setTimeout(() => {
      // What the phone has stopped in the back goes on much later, and says nothing about the service.
      const inTime = Date.now() - asked < silence + 5000
      if (system === 'android' && inTime) storage.set('noAddresses', Date.now() + 86_400_000)
    }, silence)
    const how = { useLocale: true, defaultLocale: 'zh-CN' }
    return NativeGeocoder.reverseGeocode({ ...point, ...how })
      .catch(() => {
        if (Date.now() - asked > 2000) restUntil = Date.now() + 600_000
      })
      .finally(() => clearTimeout(silent))
  }
  const asking = system === 'android' ? before.then(lookUp) : lookUp()
  before = asking
  const late = new Promise<void>((resolve) => setTimeout(resolve, addressTime))
  const found = (await Promise.race([asking, late]))?.addresses[0]
  if (!found) return undefined
  const { administrativeArea: province, locality, thoroughfare: street, subThoroughfare: streetNum } = found
  const [poiName = ''] = found.areasOfInterest
  // In a city that is a province, too, phones may leave the city empty, or name the district there.
  const [own] = /^(北京|天津|上海|重庆)/.exec(province) ?? []
  return {
    country: found.countryName,
    province,
    city: own ? `${own}市` : locality || found.subAdministrativeArea,
    district: own && locality && !locality.startsWith(own) ? locality : found.subLocality,
    street,
    streetNum,
    // Where nothing has a name, Android tells the number or the street once more.
    poiName: [street, streetNum].includes(poiName) ? '' : poiName,
    cityCode: '',
  }
}

/** A browser's question whether it may tell can be left open for ever, and pages wait. */
const unanswered = () =>
  new Promise<never>((_, reject) => setTimeout(() => reject(new Error('nobody has said whether it may')), 15_000))

/** Indoors, Androids without Google's services find nothing, but may know where they were before. */
const tooLate = 'OS-PLUG-GLOC-0010'

/** Where the phone is, without its address; nothing when it can't or may not tell. */
export async function getCoordinates() {
  if (isPhoneMocked) return standing && { longitude: Number(standing.longitude), latitude: Number(standing.latitude) }
  const { Geolocation } = await import('@capacitor/geolocation')
  // An iPhone needs some ten seconds to find its exact place.
  const how = { enableHighAccuracy: true, timeout: system === 'ios' ? 20_000 : 10_000 }
  try {
    const asking = Geolocation.getCurrentPosition(how).catch((error: { code?: unknown }) => {
      if (system !== 'android' || error.code !== tooLate) throw error
      return Geolocation.getCurrentPosition({ ...how, timeout: 2000, maximumAge: 600_000 })
    })
    const { longitude, latitude } = (await (isNative ? asking : Promise.race([asking, unanswered()]))).coords
    return { longitude, latitude }
  } catch (error) {
    console.info(error)
    return undefined
  }
}

/** Lets the user choose a place on the map. */
export async function pickPlace(): Promise<PickedPlace | undefined> {
  const onMap = !isPhoneMocked || settings.hasMapTiles
  return withMock('place', undefined, async () => {
    const [{ openSheet }, sheet] = await Promise.all([
      import('./openSheet'),
      onMap ? import('./sheets/PickPlaceSheet.vue') : import('./sheets/MockPlaceSheet.vue'),
    ])
    return openSheet(sheet.default, onMap ? {} : { places })
  })
}

const places: PickedPlace[] = [
  { name: '青禾县人民广场', address: '重庆市青禾县人民路1号', longitude: 106.55, latitude: 29.56 },
  { name: '槐花巷小区', address: '重庆市青禾县桑溪镇槐花巷12号', longitude: 106.556, latitude: 29.563 },
  { name: '青禾县中学', address: '重庆市青禾县书院街8号', longitude: 106.541, latitude: 29.558 },
  { name: '南坡村村委会', address: '重庆市青禾县南坡村', longitude: 106.612, latitude: 29.531 },
]

/** A place as records hold it: with coordinates as numbers or texts, or without. */
export interface PlaceInfo {
  name?: string
  address?: string
  longitude?: Numeric | null
  latitude?: Numeric | null
}

/** Shows a place in the phone's map app; without coordinates it says so. */
export async function openMapApp({ name = '', address = '', ...point }: PlaceInfo, missing = '没有位置信息') {
  const [longitude, latitude] = [Number(point.longitude), Number(point.latitude)]
  if (!longitude || !latitude) return toast(missing)
  const place = { name: name || address, address, longitude, latitude }
  if (system === 'ios') {
    return void (location.href = `https://maps.apple.com/?ll=${latitude},${longitude}&q=${encodeURIComponent(place.name)}`)
  }
  if (system === 'android') {
    const point = `${latitude},${longitude}`
    return void (location.href = `geo:${point}?q=${point}(${encodeURIComponent(place.name)})`)
  }
  return withMock('openMapApp', place, async () => {
    const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/MockMapSheet.vue')])
    return openSheet<undefined>(sheet.default, { place })
  })
}

/** Straight-line metres from the phone to a point. */
export async function getDistanceTo(longitude: number, latitude: number): Promise<number | undefined> {
  const here = await getCoordinates()
  if (!here) return undefined
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const half = (from: number, to: number) => Math.sin(radians(to - from) / 2) ** 2
  const bow =
    half(here.latitude, latitude) +
    Math.cos(radians(here.latitude)) * Math.cos(radians(latitude)) * half(here.longitude, longitude)
  return 2 * 6_371_000 * Math.asin(Math.sqrt(bow))
}
