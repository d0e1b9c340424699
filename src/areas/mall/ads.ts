import { shallowRef } from 'vue'
import { api } from '@/api'
import type { AdRecord } from '@/records/public'

/** What the operator shows in the mall, by the slot under which he files it. */
export const slots = { name: 38, goods: 40, brands: 42 } as const

/** The entries of one slot; `load` asks for them, also again. */
export function useAds(type: (typeof slots)[keyof typeof slots]) {
  const ads = shallowRef<(AdRecord & { name?: string })[]>([])
  async function load() {
    const { code, data } = await api.user.AdList<typeof ads.value | null>({ type })
    if (code === 1) ads.value = (data ?? []).filter(Boolean)
  }
  return { ads, load }
}
