import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import type { DoorOrder } from '@/records/doorOrder'
import { arrivingTab, doorTabs, isArriving, requestTab, type DoorView } from '../orders'
import { lastSupplierType, type FromSupplier } from '../suppliers'

/** What somebody has ordered from a supplier, by tabs; `current` is the place of the tab that is open at first. */
export function useBuyerOrders(view: DoorView, supplier: FromSupplier, current?: string) {
  const tabs = doorTabs(lastSupplierType(), view)
  const tab = ref(tabs[Number(current)] ? Number(current) : 0)
  const status = computed(() => tabs[tab.value]!.status)
  const arriving = () => status.value === arrivingTab
  const list = usePagedList(
    () =>
      status.value === requestTab
        ? api.door.myCheckOrder(supplier)
        : api.door.myOrder({ ...supplier, status: arriving() ? 0 : status.value }),
    {
      singlePage: true,
      reloadOnShow: true,
      getRows: (found: DoorOrder[]) => (arriving() ? found.filter(isArriving) : found),
    },
  )
  return reactive({
    tabs: tabs.map(({ text }, place) => [place, text] as const),
    tab,
    /** What the open tab lists. */
    status,
    isRequests: computed(() => status.value === requestTab),
    list,
  })
}
