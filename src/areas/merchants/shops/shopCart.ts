import { requireLogin } from '@/actions/requireLogin'
import { openLoginAndWait } from '@/runtime/login'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { computed, reactive, shallowRef } from 'vue'
import { api, withErrorToast, toSuccessReply } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { onReturn, ensurePageLoaded, push, createPageCheck } from '@/runtime'
import { useAsyncData } from '@/components/show/useAsyncData'
import { store } from '@/store'
import { orderLines, seckillOf, totalOf, unitsOf, type Offer } from './goods'
import type { MerchantGoodsRecord, ShopCartRow } from '@/records/merchantGoods'
import type { Shop } from './shop'

interface Settings {
  shop: Shop
  /** Which prices the page shows; they hold up to the order. */
  offer?: Offer
  /** Says how many of a variant one has to order, and sees to it at the checkout. */
  minimum?: boolean
  /** Tells the order page the shop's first class too. */
  firstClass?: boolean
  /** The quantity of a goods is typed in a sheet, not in the row itself. */
  typedInSheet?: boolean
}

/**
 * A merchant's goods and the user's cart there, both loaded at each show. The cart itself is kept by
 * the server: counts and total follow from its rows, which change only when it has agreed.
 *
 *     const shop = useShop(id)
 *     const cart = useShopCart({ shop, minimum: true })
 *     <BuyControl :cart="cart" :goods="goods" /> … <CartBar :cart="cart" button="去结算" />
 */
export function useShopCart({ shop, offer = 'regular', minimum, firstClass, typedInSheet }: Settings) {
  const sold = useAsyncData(() => api.user.goodsList({ merchant_id: shop.id, classify_id: '' }), {
    errorMessage: '',
    ignoreCode: true,
  })
  const goods = computed(() => arrayOrEmpty(sold.data))
  const askRows = () => api.user.getShopCartList({ merchant_message_id: shop.id })
  /** Nobody is told to sign in before he wants something. Whose login has ended may have a full cart. */
  const isGuest = () => !storage.get('token_mobile')
  const held = useAsyncData(async () => (isGuest() ? toSuccessReply([]) : askRows()), { errorMessage: '' })
  /** Nothing until the server has told them. */
  const rows = computed(() => (held.data === undefined ? undefined : arrayOrEmpty(held.data)))
  const lines = computed(() => orderLines(goods.value, rows.value ?? [], offer))
  const counted = computed(() => sold.data !== undefined && rows.value !== undefined)

  const rowOf = (good: Numeric | undefined, norm: Numeric | undefined) =>
    rows.value?.find((row) => isSameNumber(row.good_id, good) && isSameNumber(row.norm_id, norm))

  /** Units of a goods in the cart, of all its variants or of just one. */
  const count = (good?: Numeric, norm?: Numeric) =>
    unitsOf(
      lines.value.filter(
        (line) => isSameNumber(line.id, good) && (norm === undefined || isSameNumber(line.norm_id, norm)),
      ),
    )

  async function reload() {
    shop.again()
    await Promise.all([sold.reload(), held.reload()])
  }

  // ---- changing ----

  /** Tells whether the server has agreed. */
  let underWay: Promise<boolean> | undefined

  function change(job: () => Promise<boolean>) {
    const mine = withRows(job).finally(() => {
      if (underWay === mine) underWay = undefined
    })
    return (underWay = mine)
  }

  /** Without its row a goods would get a second one. */
  async function withRows(job: () => Promise<boolean>) {
    if (!rows.value) await held.reload()
    if (held.needsLogin && !((await openLoginAndWait()) && (await ensurePageLoaded()))) return false
    if (!rows.value && held.failed) toast('购物车没有加载出来，请稍后再试')
    else return send(job)
    return false
  }

  async function send(job: () => Promise<boolean>) {
    // Who is refused even then may have no cart yet, and must not be locked out.
    const known = rows.value !== undefined
    const done = await job()
    if (done && known) return true
    // Without an answer the server may have done it all the same.
    await held.reload()
    if (held.failed) held.data = undefined
    return done
  }

  /** Notes a change that the server has made. Lines keep their places, since the next tap may be on its way. */
  function put(row: ShopCartRow, num: number) {
    const all = rows.value ?? []
    const at = all.findIndex((one) => isSameNumber(one.id, row.id))
    const changed = num > 0 ? [{ ...row, good_num: num }] : []
    held.data = at < 0 ? [...all, ...changed] : [...all.slice(0, at), ...changed, ...all.slice(at + 1)]
  }

  /** One more. A tap while another change is under way is dropped. */
  async function add(good?: Numeric, norm?: Numeric) {
    if ((!store.login && !(await requireLogin())) || underWay) return undefined
    return change(async () => {
      const row = rowOf(good, norm)
      const fields = { merchant_message_id: shop.id, good_id: good, good_num: 1, norm_id: norm || '' }
      const reply = await withErrorToast(() => api.user.AddShopCar({ ...fields, ...(row && { id: row.id }) }))
      if (!reply) return false
      const { id = row?.id, good_num = Number(row?.good_num ?? 0) + 1 } = reply.data ?? {}
      put({ ...row, id, good_id: good, norm_id: norm ?? 0 }, Number(good_num))
      return true
    })
  }

  /** One less. */
  function take(good?: Numeric, norm?: Numeric) {
    if (underWay) return undefined
    const row = rowOf(good, norm)
    if (!row) return toast('至少选购一件')
    return change(async () => {
      if (!(await withErrorToast(() => api.user.DelShopCar({ id: row.id })))) return false
      put(row, Number(row.good_num) - 1)
      return true
    })
  }

  /** A typed quantity; it waits for its turn, since a lost one would surprise. */
  async function type(good: Numeric | undefined, num: number) {
    // At once where it can be: the checkout, tapped right after it, waits for what is under way.
    if (!store.login && !(await requireLogin())) return undefined
    const before = underWay
    let changed = false
    await change(async () => {
      await before?.catch(() => {})
      if (num === count(good)) return true
      const row = rowOf(good, 0)
      // The server wants a blank where there is no row yet.
      const id = row?.id ?? ' '
      const fields = { merchant_message_id: shop.id, good_id: good, good_num: 1, norm_id: '', change_shop_num: num }
      const added = num ? await withErrorToast(() => api.user.AddShopCar({ ...fields, id })) : false
      if (!added && (num || !(await withErrorToast(() => api.user.DelShopCar({ id, del: 1 }))))) return false
      // The checkout may be tapped before the cart has been read again.
      put({ ...row, id: (added && added.data?.id) || id, good_id: good, norm_id: 0 }, num)
      return (changed = true)
    })
    return changed ? reload() : undefined
  }

  // ---- what is open ----

  const choosing = shallowRef<MerchantGoodsRecord>()
  const typing = shallowRef<MerchantGoodsRecord>()

  /** Opens the variants of a goods; without a goods it closes them. */
  const choose = (one?: MerchantGoodsRecord) => void (choosing.value = one)
  /** Opens the sheet for the quantity of a goods, or closes it. */
  const openNumber = (one?: MerchantGoodsRecord) => void (typing.value = one)

  // ---- checkout ----

  async function checkout() {
    const isStillHere = createPageCheck()
    // The buyer has been told why not, and doesn't want what stood there before.
    if ((await underWay) === false) return undefined
    if (!(await ensurePageLoaded())) return undefined
    if (!isGuest()) {
      const reply = await withErrorToast(askRows)
      if (!reply) return undefined
      held.data = arrayOrEmpty(reply.data)
    }
    if (!isStillHere()) return undefined
    const record = shop.record.data
    // How the shop sells decides which order it is.
    if (!record || !counted.value) return toast(shop.record.errorMessage || sold.errorMessage || '没有找到这家店')
    if (!(Number(totalOf(lines.value)) > 0)) return toast('请添加商品')
    const short =
      minimum &&
      rows.value?.find(
        ({ norm_id, good_num, norm }) => Number(norm_id) > 0 && Number(good_num) < Number(norm?.start_num ?? 0),
      )
    if (short) return toast(`商品${short.norm?.name ?? ''}未达到起订量`)
    const { takefood_status, classify_one, classify_two } = record
    const query = { id: shop.id, totalMoney: totalOf(lines.value), classify_two: classify_two ?? '' }
    const more = firstClass ? { classify_one: classify_one ?? '' } : {}
    if (Number(takefood_status) === 2) return push('pages/wmall/shopper/place_order/place_order', { ...query, ...more })
    return push('pages/merchant/place_order/place_order', { ...query, ...more, seckill: seckillOf(offer) })
  }

  onReturn(reload)

  return reactive({
    goods,
    lines,
    /** For `AsyncContent`: the goods, and what is missing of goods or cart. */
    shelves: computed(() => ({ ...sold, reload })),
    missing: computed(() => ({ ...(sold.data === undefined ? sold : held), data: undefined, reload })),
    /** Nothing while the goods or the cart isn't known. */
    totalMoney: computed(() => (counted.value ? totalOf(lines.value) : undefined)),
    units: computed(() => unitsOf(lines.value)),
    offer,
    minimum,
    typedInSheet,
    reload,
    count,
    add,
    take,
    type,
    choosing,
    choose,
    typing,
    openNumber,
    checkout,
  })
}

export type ShopCart = ReturnType<typeof useShopCart>
