import { computed, reactive, watch } from 'vue'
import { arrayOrEmpty } from '@/common/coerce'
import { truncateSumToCents } from '@/common/money'
import { storage } from '@/common/storage'

interface MallLine {
  goodsName?: string
  gongsSpecifications?: string
  goodsPrice?: string | number
  goodsNum: number
  /** How many there are. */
  guigeNum?: string | number
  selected?: boolean
}
interface MallShop {
  storeName?: string
  storeImg?: string
  goodsList: MallLine[]
}

/** The cart of the early mall, which lies on the phone alone: every change is kept there at once. */
export function useMallCart() {
  const kept = storage.get('doorDupplyChaincarInfo')
  // The carts of dealers lie in the same place, and are none of these.
  const shops = reactive(
    arrayOrEmpty(Array.isArray(kept) ? (kept as MallShop[]) : []).filter(({ goodsList }) => Array.isArray(goodsList)),
  )
  watch(shops, () => storage.set('doorDupplyChaincarInfo', shops))

  const lines = computed(() => shops.flatMap(({ goodsList }) => goodsList))
  const ticked = computed(() => lines.value.filter(({ selected }) => selected))
  const hasAll = (some: readonly MallLine[]) => some.length > 0 && some.every(({ selected }) => selected)
  return reactive({
    shops,
    hasAll,
    all: computed(() => hasAll(lines.value)),
    /** Ticks them, or none of them if all were. */
    turn(some: readonly MallLine[] = lines.value) {
      const selected = !hasAll(some)
      for (const line of some) line.selected = selected
    },
    ticked,
    cents: computed(() => truncateSumToCents(ticked.value.map((line) => [line.goodsPrice, line.goodsNum]))),
  })
}
