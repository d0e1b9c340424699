import { reactive, ref, shallowRef, watch } from 'vue'
import { getRowId } from './usePagedList'

/**
 * The state of a pop-up that belongs to a row of a list. After the list has reloaded, the pop-up shows the row's new
 * data. It closes if the row is gone, or if `isValid` returns false, for example because somebody else was faster:
 *
 *     const acceptPopup = useRowPopup(list, (job) => Number(job.order_status) === SmartOrderState.open)
 *     <button @click="acceptPopup.open(row)">抢单</button>
 *     <BottomSheet v-model="acceptPopup.isOpen">{{ acceptPopup.row?.order_message }}</BottomSheet>
 */
export function useRowPopup<Row extends object>(list: { rows: Row[] }, isValid: (row: Row) => boolean = () => true) {
  const row = shallowRef<Row>()
  const isOpen = ref(false)
  watch(
    () => list.rows,
    (rows) => {
      if (!row.value || !isOpen.value) return
      const rowId = getRowId(row.value)
      const reloadedRow = rows.find((otherRow) => getRowId(otherRow) === rowId)
      if (reloadedRow && isValid(reloadedRow)) {
        row.value = reloadedRow
      } else {
        // Keep the old data in `row`, because it is visible until the closing animation has finished.
        isOpen.value = false
      }
    },
  )
  function open(chosenRow: Row) {
    row.value = chosenRow
    isOpen.value = true
  }
  return reactive({ row, isOpen, open })
}
