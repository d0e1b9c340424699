import { reactive } from 'vue'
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
}: { /** Ends with the street and its number. */ withoutPlaceName?: boolean } = {}) {
  async function locate({ showErrors = false } = {}) {
    position.locating = true
    const found = await getLocationWithAddress()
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
    else if (showErrors) toast('获取定位失败')
    return undefined
  }
  const position = reactive({ text: '', record: undefined as LocationRecord | undefined, locating: false, locate })
  return position
}

export type CurrentLocation = ReturnType<typeof useCurrentLocation>
