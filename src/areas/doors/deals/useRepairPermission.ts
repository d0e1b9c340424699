import { computed } from 'vue'
import { api } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'

/**
 * Loads whether the user has access to the repair service. Users without access can only book repairs for some orders.
 */
export function useRepairPermission() {
  const permission = useAsyncData(() => api.doorRepair.checkUserStatus({}), { errorMessage: false, optional: true })
  return computed(() => Number(permission.data?.auth) > 0)
}
