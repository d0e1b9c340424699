import { computed, reactive, watch } from 'vue'
import { arrayOrEmpty } from '@/common/coerce'
import { truncateSumToCents } from '@/common/money'
import { storage } from '@/common/storage'

interface MallCartLine {
  goodsName?: string
  /** Name of the variant. */
  gongsSpecifications?: string
  goodsPrice?: string | number
  goodsNum: number
  /** Stock of the variant. */
  guigeNum?: string | number
  selected?: boolean
}
interface MallCartShop {
  storeName?: string
  storeImg?: string
  goodsList: MallCartLine[]
}

/** Reads the cart of the old door mall. Ignores a dealer's cart, which has the same storage key but another format. */
function readMallCart() {
  const storedCart = storage.get('doorDupplyChaincarInfo')
  const shops = Array.isArray(storedCart) ? arrayOrEmpty(storedCart as MallCartShop[]) : []
  return shops.filter(({ goodsList }) => Array.isArray(goodsList))
}

/** The cart of the old door mall. It is only stored on the phone, and each change is saved immediately. */
export function useMallCart() {
  const shops = reactive(readMallCart())
  watch(shops, () => storage.set('doorDupplyChaincarInfo', shops))

  const allLines = computed(() => shops.flatMap(({ goodsList }) => goodsList))
  const selectedLines = computed(() => allLines.value.filter(({ selected }) => selected))
  const areAllSelected = (lines: readonly MallCartLine[]) => lines.length > 0 && lines.every(({ selected }) => selected)

  /** Selects all given lines. If all of them are already selected, deselects them. */
  function toggleLines(lines: readonly MallCartLine[]) {
    const selected = !areAllSelected(lines)
    for (const line of lines) line.selected = selected
  }

  return reactive({
    shops,
    selectedLines,
    areAllSelected,
    isEverythingSelected: computed(() => areAllSelected(allLines.value)),
    toggleLines,
    toggleAll: () => toggleLines(allLines.value),
    totalCents: computed(() =>
      truncateSumToCents(selectedLines.value.map(({ goodsPrice, goodsNum }) => [goodsPrice, goodsNum])),
    ),
  })
}
