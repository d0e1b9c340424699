import { $getLocation } from '@/actions/user'
import { confirmPermission } from '@/components/content/confirmPermission'
import { store } from '@/store'

interface OptionalCoordinates {
  longitude?: number | ''
  latitude?: number | ''
}

/** The centre of the region that the app serves. */
const regionCentre = { latitude: 29.35, longitude: 106.33 }

/** Asks for permission to use the phone's location, and saves the location in the store for lists of nearby shops. */
export async function askPermissionAndSaveLocation() {
  const hasAgreed = await confirmPermission('location', '计算用户与商家之间的距离进行排序')
  if (hasAgreed) await $getLocation()
}

/** Returns the user's coordinates, or the centre of the region if the user's location is unknown. */
export function getUserCoordinatesOrDefault(userCoordinates: OptionalCoordinates = store.visitorInfo.loaction) {
  return {
    latitude: Number(userCoordinates.latitude) || regionCentre.latitude,
    longitude: Number(userCoordinates.longitude) || regionCentre.longitude,
  }
}
