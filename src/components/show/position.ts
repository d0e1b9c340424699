import { reactive } from 'vue'
import { toast } from '@/common/feedback'
import { placeText } from '@/common/placeText'
import { locate } from '@/platform/location'
import { permissionState } from '@/platform/permission'
import type { LocationRecord } from '@/records/place'

/**
 * Where the phone is, as one text from the province to the place. What was found stays until the next is:
 *
 *     const position = usePosition()
 *     void position.find()                        // when a pop-up opens, for instance
 *
 *     <PositionRow :of="position" />              // a tap tries again
 *
 * A deed that must not take the place of an earlier one empties `position.text` first.
 */
export function usePosition({
  unnamed = false,
}: { /** Ends with the street and its number. */ unnamed?: boolean } = {}) {
  async function find({ tell = false } = {}) {
    position.finding = true
    const found = await locate()
    position.finding = false
    if (!found) {
      const refused = (await permissionState('location').catch(() => 'undetermined')) === 'denied'
      if (refused) return toast('获取定位权限失败,请到设置打开定位权限')
      return tell ? toast('获取定位失败') : undefined
    }
    position.at = found
    const { province, city, district, street, streetNum, poiName } = found.address
    // Of a city that is its own province both have one name.
    const text = placeText(province, city, district, street + streetNum, unnamed ? '' : poiName)
    if (text) position.text = text
    else if (tell) toast('获取定位失败')
    return undefined
  }
  const position = reactive({ text: '', at: undefined as LocationRecord | undefined, finding: false, find })
  return position
}

export type Position = ReturnType<typeof usePosition>
