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
  /** If no address is found, show the phone's coordinates instead, converted to the system of Chinese maps (GCJ-02). */
  allowCoordinates?: boolean
}

/**
 * Finds the phone's current address. Call `locate` to start, for example when a dialog opens. If a later call of
 * `locate` fails, the previous address stays:
 *
 *     const currentLocation = useCurrentLocation()
 *     void currentLocation.locate()
 *
 *     <CurrentLocationRow :source="currentLocation" />
 *
 * If an action must not use a previous address, set `currentLocation.text` to `''` before calling `locate`.
 */
export function useCurrentLocation({ withoutPlaceName = false, allowCoordinates = false }: LocationOptions = {}) {
  let coordinatesText = ''

  async function locate({ showErrors = false, ignorePause = false } = {}) {
    currentLocation.isLocating = true
    const record = await getLocationWithAddress({ ignorePause })
    currentLocation.isLocating = false
    if (!record) return showLocationError({ showAllErrors: showErrors })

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

/** Tells the user if the location permission is missing. Reports other errors only with `showAllErrors`. */
async function showLocationError({ showAllErrors }: { showAllErrors: boolean }) {
  const permission = await getPermissionState('location').catch(() => 'undetermined')
  if (permission === 'denied') toast('获取定位权限失败,请到设置打开定位权限')
  else if (showAllErrors) toast('获取定位失败')
}

/** Formats coordinates as text for the user. Converts them to GCJ-02, the coordinate system of Chinese maps. */
function formatCoordinates({ longitude, latitude }: LocationRecord) {
  const mapPoint = wgs84ToGcj02({ longitude: Number(longitude), latitude: Number(latitude) })
  return `经度:${mapPoint.longitude.toFixed(5)},纬度:${mapPoint.latitude.toFixed(5)}`
}

export type CurrentLocation = ReturnType<typeof useCurrentLocation>
