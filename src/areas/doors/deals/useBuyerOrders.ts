import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import type { DoorOrder } from '@/records/doorOrder'
import { deliveryTabStatus, getDoorOrderTabs, isOutForDelivery, requestTabStatus, type DoorOrderView } from '../orders'
import { getLastVisitedSupplierType, type SupplierParams } from '../suppliers'

/** Loads the user's orders at a supplier, grouped into tabs. `initialTab` is the index of the first open tab. */
export function useBuyerOrders(view: DoorOrderView, supplier: SupplierParams, initialTab?: string) {
  const tabs = getDoorOrderTabs(getLastVisitedSupplierType(), view)
  const initialIndex = Number(initialTab)
  const tab = ref(tabs[initialIndex] ? initialIndex : 0)
  const status = computed(() => tabs[tab.value]!.status)

  function loadOrders() {
    if (status.value === requestTabStatus) return api.door.myCheckOrder(supplier)
    // Orders that are on their way have different statuses, so load all orders and filter them below.
    const requestedStatus = status.value === deliveryTabStatus ? 0 : status.value
    return api.door.myOrder({ ...supplier, status: requestedStatus })
  }
  const list = usePagedList(loadOrders, {
    singlePage: true,
    reloadOnShow: true,
    getRows: (orders: DoorOrder[]) => (status.value === deliveryTabStatus ? orders.filter(isOutForDelivery) : orders),
  })
  return reactive({
    /** Index and name of each tab. */
    tabs: tabs.map(({ text }, index) => [index, text] as const),
    /** Index of the open tab. */
    tab,
    /** Status of the orders in the open tab. */
    status,
    /** Whether the open tab shows requests instead of orders. */
    isRequests: computed(() => status.value === requestTabStatus),
    list,
  })
}
