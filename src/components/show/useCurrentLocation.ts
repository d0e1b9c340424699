import { reactive } from 'vue'
import { wgs84ToGcj02 } from '@/common/coordinates'
import { toast } from '@/common/feedback'
import { formatAddress } from '@/common/formatAddress'
import { getLocationWithAddress } from '@/platform/location'
import { getPermissionState } from '@/platform/permission'
import type { LocationRecord } from '@/records/place'

interface LocationOptions {
  /** End the address with the street and house number, without the name of the place. */
  withoutPlaceName?: boolean
  /** Use the coordinates of Chinese maps as the text if the phone finds no address. */
  allowCoordinates?: boolean
}

/**
 * Finds the phone's current address as a text. Call `locate` to start, for example when a dialog opens. If the phone
 * can't find its location again later, the old address stays:
 *
 *     const currentLocation = useCurrentLocation()
 *     void currentLocation.locate()
 *
 *     <CurrentLocationRow :source="currentLocation" />
 *
 * Set `currentLocation.text` to `''` first if an action must not use an old address.
 */
export function useCurrentLocation({ withoutPlaceName = false, allowCoordinates = false }: LocationOptions = {}) {
  let coordinatesText = ''

  async function locate({ showErrors = false, ignorePause = false } = {}) {
    currentLocation.isLocating = true
    const record = await getLocationWithAddress({ ignorePause })
    currentLocation.isLocating = false
    if (!record) return showLocationError(showErrors)

    currentLocation.record = record
    const { province, city, district, street, streetNum, poiName } = record.address
    // `formatAddress` omits the city if it has the same name as its province, such as 重庆市.
    const address = formatAddress(province, city, district, street + streetNum, withoutPlaceName ? '' : poiName)
    // An address from an earlier call is more useful than coordinates, so keep it.
    const hasOldAddress = currentLocation.text !== '' && currentLocation.text !== coordinatesText
    if (address) {
      currentLocation.text = address
    } else if (allowCoordinates && !hasOldAddress) {
      coordinatesText = formatCoordinates(record)
      currentLocation.text = coordinatesText
    } else if (showErrors) {
      toast('获取定位失败')
    }
    return undefined
  }

  const currentLocation = reactive({
    text: '',
    record: undefined as LocationRecord | undefined,
    isLocating: false,
    locate,
  })
  return currentLocation
}

/** Tells the user if the app isn't allowed to use the location. Shows other errors only with `showAllErrors`. */
async function showLocationError(showAllErrors: boolean) {
  const permission = await getPermissionState('location').catch(() => 'undetermined')
  if (permission === 'denied') toast('获取定位权限失败,请到设置打开定位权限')
  else if (showAllErrors) toast('获取定位失败')
}

/** Formats a location for the user, with the coordinates of Chinese maps. */
function formatCoordinates({ longitude, latitude }: LocationRecord) {
  const point = wgs84ToGcj02({ longitude: Number(longitude), latitude: Number(latitude) })
  return `经度:${point.longitude.toFixed(5)},纬度:${point.latitude.toFixed(5)}`
}

export type CurrentLocation = ReturnType<typeof useCurrentLocation>
