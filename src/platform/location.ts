import type { LocationRecord } from '@/records/place'
export async function locate(): Promise<LocationRecord | undefined> {
  return undefined
}
