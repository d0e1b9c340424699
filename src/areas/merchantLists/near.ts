import { explainFirst } from '@/components/content/explainFirst'
import { locate } from '@/platform/location'

interface Point {
  longitude?: number | ''
  latitude?: number | ''
}

/** The last place found. It outlives the page, so the next list starts with it. */
let held: Point = {}

/** Finds out where the phone is, for the lists that are loaded from now on. */
export async function findMe() {
  if (!(await explainFirst('location', '计算用户与商家之间的距离进行排序'))) return
  held = (await locate()) ?? held
}

/** What lists near a point ask with: the middle of the region until there is a place. */
export const near = ({ longitude, latitude }: Point = held) => ({
  latitude: Number(latitude) || 29.35,
  longitude: Number(longitude) || 106.33,
})
