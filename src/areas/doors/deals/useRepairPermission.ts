import { computed } from 'vue'
import { api } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'

/** Whether the user may book repairs at any time; others only while the goods are on their way. */
export function useRepairPermission() {
  const right = useAsyncData(() => api.doorRepair.checkUserStatus({}), { errorMessage: '', optional: true })
  return computed(() => Number(right.data?.auth) > 0)
}
