import { computed } from 'vue'
import { api } from '@/api'
import { useLoaded } from '@/components/show/loaded'

/** Whether the user may book repairs at any time; others only while the goods are on their way. */
export function useRepairRight() {
  const right = useLoaded(() => api.doorRepair.checkUserStatus({}), { refused: '', beside: true })
  return computed(() => Number(right.data?.auth) > 0)
}
