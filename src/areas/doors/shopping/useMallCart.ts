import { computed, reactive, watch } from 'vue'
import { arrayOrEmpty } from '@/common/coerce'
import { getTotalInCentsRoundedDown } from '@/common/money'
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

/** Reads the cart of the old version of the door mall from storage. */
function readMallCart() {
  const storedCart: unknown = storage.get('doorDupplyChaincarInfo')
  // Dealers' carts are saved under the same key, but aren't arrays. Treat a dealer's cart as an empty mall cart.
  const shops = arrayOrEmpty<MallCartShop>(storedCart)
  return shops.filter(({ goodsList }) => Array.isArray(goodsList))
}

/**
 * The cart of the old version of the door mall. The server doesn't store this cart, so each change is saved on the
 * phone.
 */
export function useMallCart() {
  const shops = reactive(readMallCart())
  watch(shops, () => storage.set('doorDupplyChaincarInfo', shops))

  const allLines = computed(() => shops.flatMap(({ goodsList }) => goodsList))
  const selectedLines = computed(() => allLines.value.filter(({ selected }) => selected))
  const areAllSelected = (lines: readonly MallCartLine[]) => lines.length > 0 && lines.every(({ selected }) => selected)

  /** Selects the given lines, or deselects them if all of them are already selected. */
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
      getTotalInCentsRoundedDown(selectedLines.value.map(({ goodsPrice, goodsNum }) => [goodsPrice, goodsNum])),
    ),
  })
}
