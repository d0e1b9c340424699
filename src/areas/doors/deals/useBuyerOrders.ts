import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import type { DoorOrder } from '@/records/doorOrder'
import { deliveryTabStatus, getDoorOrderTabs, isOutForDelivery, requestTabStatus, type DoorOrderView } from '../orders'
import { getLastVisitedSupplierType, type SupplierParams } from '../suppliers'

/** Loads the user's orders from a supplier for a page with tabs. `initialTab` is the index of the tab to open first. */
export function useBuyerOrders(view: DoorOrderView, supplier: SupplierParams, initialTab?: string) {
  const tabs = getDoorOrderTabs(getLastVisitedSupplierType(), view)
  const initialIndex = Number(initialTab)
  const tab = ref(tabs[initialIndex] ? initialIndex : 0)
  const status = computed(() => tabs[tab.value]!.status)

  function loadOrders() {
    if (status.value === requestTabStatus) return api.door.myCheckOrder(supplier)
    // Orders that are on their way have one of two statuses. The API only filters by one status, so load all orders
    // here and filter them below.
    const allOrders = 0
    const requestedStatus = status.value === deliveryTabStatus ? allOrders : status.value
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
    /** Status that identifies the open tab. See `DoorOrderTab`. */
    status,
    /** Whether the open tab shows requests instead of orders. */
    isRequests: computed(() => status.value === requestTabStatus),
    list,
  })
}
