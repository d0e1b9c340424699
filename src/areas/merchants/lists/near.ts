import { $getLocation } from '@/actions/user'
import { confirmPermission } from '@/components/content/confirmPermission'
import { store } from '@/store'

interface Point {
  longitude?: number | ''
  latitude?: number | ''
}

/** Finds out where the phone is, for the lists that are loaded from now on. */
export async function findMe() {
  if (await confirmPermission('location', '计算用户与商家之间的距离进行排序')) await $getLocation()
}

/** What lists near a point ask with: the middle of the region until the phone has been found. */
export const near = ({ longitude, latitude }: Point = store.visitorInfo.loaction) => ({
  latitude: Number(latitude) || 29.35,
  longitude: Number(longitude) || 106.33,
})
