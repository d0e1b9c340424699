import { reactive, ref, shallowRef, watch } from 'vue'
import { getRowId } from './usePagedList'

/**
 * A pop-up about one row of a list. When the list has loaded anew, it shows the row as it is now; it closes when the row
 * is gone or no longer `fits`, since somebody was faster, or it was done though the answer got lost:
 *
 *     const grabbing = useRowPopup(list, (job) => Number(job.order_status) === SmartOrderState.open)
 *     <button @click="grabbing.open(row)">抢单</button>
 *     <Sheet v-model="grabbing.shown">{{ grabbing.row?.order_message }}</Sheet>
 */
export function useRowPopup<Row extends object>(list: { rows: Row[] }, fits: (row: Row) => boolean = () => true) {
  const row = shallowRef<Row>()
  const shown = ref(false)
  watch(
    () => list.rows,
    (rows) => {
      if (!row.value || !shown.value) return
      const id = getRowId(row.value)
      const now = rows.find((one) => getRowId(one) === id)
      // While it closes, it still shows what it did.
      if (now && fits(now)) row.value = now
      else shown.value = false
    },
  )
  function open(chosen: Row) {
    row.value = chosen
    shown.value = true
  }
  return reactive({ row, shown, open })
}
