import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import type { DoorOrder } from '@/records/doorOrder'
import { deliveryTabStatus, getDoorOrderTabs, isOutForDelivery, requestTabStatus, type DoorOrderView } from '../orders'
import { lastSupplierType, type SupplierParams } from '../suppliers'

/** What somebody has ordered from a supplier, by tabs; `current` is the place of the tab that is open at first. */
export function useBuyerOrders(view: DoorOrderView, supplier: SupplierParams, current?: string) {
  const tabs = getDoorOrderTabs(lastSupplierType(), view)
  const tab = ref(tabs[Number(current)] ? Number(current) : 0)
  const status = computed(() => tabs[tab.value]!.status)
  const arriving = () => status.value === deliveryTabStatus
  const list = usePagedList(
    () =>
      status.value === requestTabStatus
        ? api.door.myCheckOrder(supplier)
        : api.door.myOrder({ ...supplier, status: arriving() ? 0 : status.value }),
    {
      singlePage: true,
      reloadOnShow: true,
      getRows: (found: DoorOrder[]) => (arriving() ? found.filter(isOutForDelivery) : found),
    },
  )
  return reactive({
    tabs: tabs.map(({ text }, place) => [place, text] as const),
    tab,
    /** What the open tab lists. */
    status,
    isRequests: computed(() => status.value === requestTabStatus),
    list,
  })
}
