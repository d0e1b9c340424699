import { onUnmounted, ref } from 'vue'
import type { Coordinates } from '@/common/coordinates'
import { formatAddress } from '@/common/formatAddress'
import { blockTaps } from '@/common/overlays'
import type { LocationRecord } from '@/records/place'
import { getCoordinates, reverseGeocode } from '../location'

interface Pin extends Coordinates {
  /**
   * - `country`: The phone hasn't found its location, so the map shows the whole country.
   * - `phoneLocation`: The pin is still at the phone's location.
   * - `town`: A search has only found the town or the county of a place.
   * - `chosenPlace`: The user has searched for this place, or chosen it on the map.
   */
  type: 'country' | 'phoneLocation' | 'town' | 'chosenPlace'
  /** Undefined until the phone has looked up the address. Empty if the phone doesn't know it. */
  address?: string
  /** Name of the place, or its street. */
  name?: string
}
const zoomLevels = { country: 6, town: 12, phoneLocation: 17, chosenPlace: 17 }

/** Returns the address and the short name of a place. Both are empty if the phone has found no address. */
function formatAddressAndName(found: LocationRecord['address'] | null | undefined) {
  if (!found) return { address: '', name: '' }
  const { province, city, district, street = '', streetNum = '', poiName } = found
  const streetAddress = street + streetNum
  return { address: formatAddress(province, city, district, streetAddress, poiName), name: poiName || streetAddress }
}

/**
 * Manages the pin that marks the chosen place on a map, and looks up the address of the pin. The pin starts at the
 * phone's location.
 */
export function useMapPin() {
  /** Undefined until the map shows a place, or the whole country if the phone doesn't find its location. */
  const pin = ref<Pin>()
  const zoom = ref(zoomLevels.phoneLocation)
  let isClosed = false
  onUnmounted(() => (isClosed = true))

  /** Moves the pin and the map to a new place. */
  function showPin(newPin: Pin) {
    pin.value = newPin
    zoom.value = zoomLevels[newPin.type]
    // Ignore a tap that was meant for the previous place.
    blockTaps()
  }

  async function loadAddress() {
    const currentPin = pin.value!
    const isNeeded = () => !isClosed && pin.value === currentPin
    const { longitude, latitude } = currentPin
    const found = await reverseGeocode({ longitude, latitude }, { isNeeded })
    if (isNeeded()) Object.assign(currentPin, formatAddressAndName(found))
  }

  /** Shows a map of the whole country, unless the map already shows a place. */
  function fallBackToCountryMap() {
    if (isClosed || pin.value) return
    showPin({ longitude: 105, latitude: 35, type: 'country', address: '' })
  }

  async function showPhoneLocation() {
    // Some phones need half a minute to find their location. Let the user choose a place before that.
    setTimeout(fallBackToCountryMap, 10_000)
    const phoneLocation = await getCoordinates()
    if (!phoneLocation) return fallBackToCountryMap()
    const hasFoundPlace = pin.value && pin.value.type !== 'country'
    if (isClosed || hasFoundPlace) return undefined
    showPin({ ...phoneLocation, type: 'phoneLocation' })
    return loadAddress()
  }
  void showPhoneLocation()

  return {
    pin,
    zoom,
    /** Moves the pin to a point that the user has chosen on the map. */
    choosePoint(point: Coordinates) {
      pin.value = { ...point, type: 'chosenPlace' }
      return loadAddress()
    },
    /** Moves the pin to the result of a search. */
    showFoundPlace({ address, ...coordinates }: Coordinates & Pick<LocationRecord, 'address'>) {
      // If the address has no street, the search may have found only the town or the county, even if the result has the
      // name of a place.
      const type = address.street ? 'chosenPlace' : 'town'
      showPin({ ...coordinates, ...formatAddressAndName(address), type })
    },
  }
}
