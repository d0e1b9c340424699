import { $getLocation } from '@/actions/user'
import { confirmPermission } from '@/components/content/confirmPermission'
import { store } from '@/store'

interface OptionalCoordinates {
  longitude?: number | ''
  latitude?: number | ''
}

/** The centre of the region that the app serves. */
const regionCentre = { latitude: 29.35, longitude: 106.33 }

/**
 * Updates the user's location in the store, if the user agrees. Lists that load afterwards can show the nearest shops.
 */
export async function updateUserLocation() {
  const hasAgreed = await confirmPermission('location', '计算用户与商家之间的距离进行排序')
  if (hasAgreed) await $getLocation()
}

/** Returns the user's coordinates, or the centre of the region if the user's location is unknown. */
export const getCoordinatesOrDefault = ({ longitude, latitude }: OptionalCoordinates = store.visitorInfo.loaction) => ({
  latitude: Number(latitude) || regionCentre.latitude,
  longitude: Number(longitude) || regionCentre.longitude,
})
