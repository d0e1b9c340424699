import { reactive } from 'vue'
import { wgs84ToGcj02 } from '@/common/coordinates'
import { toast } from '@/common/feedback'
import { formatAddress } from '@/common/formatAddress'
import { getLocationWithAddress } from '@/platform/location'
import { getPermissionState } from '@/platform/permission'
import type { LocationRecord } from '@/records/place'

/**
 * Where the phone is, as one text from the province to the place. What was found stays until the next is:
 *
 *     const position = useCurrentLocation()
 *     void position.find()                        // when a pop-up opens, for instance
 *
 *     <CurrentLocationRow :source="position" />              // a tap tries again
 *
 * A deed that must not take the place of an earlier one empties `position.text` first.
 */
export function useCurrentLocation({
  withoutPlaceName = false,
  allowCoordinates = false,
}: {
  /** Ends with the street and its number. */
  withoutPlaceName?: boolean
  /** Use the coordinates of Chinese maps as the text if the phone finds no address. */
  allowCoordinates?: boolean
} = {}) {
  let coordinatesText = ''
  async function locate({ showErrors = false, ignorePause = false } = {}) {
    position.locating = true
    const found = await getLocationWithAddress({ ignorePause })
    position.locating = false
    if (!found) {
      const refused = (await getPermissionState('location').catch(() => 'undetermined')) === 'denied'
      if (refused) return toast('获取定位权限失败,请到设置打开定位权限')
      return showErrors ? toast('获取定位失败') : undefined
    }
    position.record = found
    const { province, city, district, street, streetNum, poiName } = found.address
    // Of a city that is its own province both have one name.
    const text = formatAddress(province, city, district, street + streetNum, withoutPlaceName ? '' : poiName)
    if (text) position.text = text
    // An address that was found earlier tells more than coordinates.
    else if (allowCoordinates && ['', coordinatesText].includes(position.text)) {
      coordinatesText = formatCoordinates(found)
      position.text = coordinatesText
    } else if (showErrors) toast('获取定位失败')
    return undefined
  }
  const position = reactive({ text: '', record: undefined as LocationRecord | undefined, locating: false, locate })
  return position
}

function formatCoordinates({ longitude, latitude }: LocationRecord) {
  const point = wgs84ToGcj02({ longitude: Number(longitude), latitude: Number(latitude) })
  return `经度:${point.longitude.toFixed(5)},纬度:${point.latitude.toFixed(5)}`
}

export type CurrentLocation = ReturnType<typeof useCurrentLocation>
