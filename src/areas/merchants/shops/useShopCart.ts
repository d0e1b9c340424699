import { computed, reactive, shallowRef } from 'vue'
import { requireLogin } from '@/actions/requireLogin'
import { api, withErrorToast, toSuccessReply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { ShopRecord } from '@/records/merchant'
import type { MerchantProduct, ShopCartRow } from '@/records/merchantProduct'
import { onReturn, ensurePageLoaded, createPageCheck } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import { store } from '@/store'
import { applyAndRememberCartChange, forgetRecentCartChanges, loadShopCart } from './loadShopCart'
import { openOrderPage } from './openOrderPage'
import {
  createOrderLines,
  getSeckillParam,
  getOrderLinesTotalInYuan,
  countOrderedUnits,
  type PriceType,
} from './productPrices'
import type { Shop } from './useShop'

interface ShopCartOptions {
  shop: Shop
  /** The type of price that the shop's page shows. The cart and the order page use this type, too. */
  priceType?: PriceType
  /** Show the minimum quantity of each variant, and refuse the checkout if the cart contains fewer units. */
  enforceMinimum?: boolean
  /** Pass the shop's main category (`classify_one`) to the order page. */
  passMainCategory?: boolean
  /** Let users type quantities in a bottom sheet instead of in the product's row. */
  usesQuantitySheet?: boolean
}

/**
 * Loads a shop's products and the user's cart in this shop, and provides functions for changing the cart. The server
 * stores the cart, so the page shows a new quantity only after the server has accepted it.
 *
 *     const shop = useShop(id)
 *     const cart = useShopCart({ shop, enforceMinimum: true })
 *
 *     <AddToCartControl :cart="cart" :product="product" />
 *     <CartBar :cart="cart" button="去结算" />
 */
export function useShopCart(options: ShopCartOptions) {
  const { shop, priceType = 'regular', enforceMinimum, passMainCategory, usesQuantitySheet } = options
  const productList = useAsyncData(() => api.user.goodsList({ merchant_id: shop.id, classify_id: '' }), {
    errorMessage: false,
    acceptAnySuccessCode: true,
  })
  const products = computed(() => arrayOrEmpty(productList.data))

  /**
   * Whether the user has no login token. Users with an expired token don't count as guests, because there may be
   * products in their cart.
   */
  const isGuest = () => !storage.get('token_mobile')
  const requestCart = () => loadShopCart(shop.id)
  // Show guests an empty cart. They don't have to log in until they add a product.
  const cart = useAsyncData(async () => (isGuest() ? toSuccessReply([]) : requestCart()), { errorMessage: false })
  /** The cart rows from the server. Undefined until they have loaded. */
  const rows = computed(() => (cart.data === undefined ? undefined : arrayOrEmpty(cart.data)))

  const lines = computed(() => createOrderLines(products.value, rows.value ?? [], priceType))
  const isLoaded = computed(() => productList.data !== undefined && rows.value !== undefined)

  const findRow = (productId: Numeric | undefined, variantId: Numeric | undefined) =>
    rows.value?.find((row) => isSameNumber(row.good_id, productId) && isSameNumber(row.norm_id, variantId))

  /** Returns how many units of a product are in the cart. Counts all variants unless `variantId` is given. */
  function getQuantity(productId?: Numeric, variantId?: Numeric) {
    const linesOfProduct = lines.value.filter((line) => isSameNumber(line.id, productId))
    if (variantId === undefined) return countOrderedUnits(linesOfProduct)
    return countOrderedUnits(linesOfProduct.filter((line) => isSameNumber(line.norm_id, variantId)))
  }

  async function reload() {
    shop.reloadFailedData()
    await Promise.all([productList.reload(), cart.reload()])
  }

  // ---- Changing the cart ----

  /** The change to the cart that is currently being sent. Resolves to true if the server accepts the change. */
  let pendingChange: Promise<boolean> | undefined

  /** Sends a change, and keeps its promise in `pendingChange` until the request has finished. */
  function changeCart(sendChange: () => Promise<boolean>) {
    const change = loadCartAndSendChange(sendChange).finally(() => {
      if (pendingChange === change) pendingChange = undefined
    })
    pendingChange = change
    return change
  }

  /**
   * Sends a change to the cart. If the cart hasn't loaded yet, loads the cart first. Otherwise, the server would add a
   * second row for a product that is already in the cart.
   */
  async function loadCartAndSendChange(sendChange: () => Promise<boolean>) {
    if (!rows.value) await cart.reload()
    if (cart.needsLogin) {
      const isLoggedIn = (await openLoginAndWait()) && (await ensurePageLoaded())
      if (!isLoggedIn) return false
    }
    const hasNoResponse = !rows.value && cart.failed
    if (hasNoResponse) {
      toast('购物车加载失败，请稍后再试')
      return false
    }
    // Continue even if the server has refused to return the cart, because the user may not have a cart yet.
    return sendChangeAndSyncCart(sendChange)
  }

  /** Sends a change to the cart. If the app can't be sure what the cart contains afterwards, reloads the cart. */
  async function sendChangeAndSyncCart(sendChange: () => Promise<boolean>) {
    const wasLoaded = rows.value !== undefined
    const isAccepted = await sendChange()
    if (isAccepted && wasLoaded) return true
    // Reload the cart, because the server may have made the change even if there was no response.
    if (!isAccepted) forgetRecentCartChanges(shop.id)
    await cart.reload()
    if (cart.failed) cart.data = undefined
    return isAccepted
  }

  /** Updates a cart row after the server has accepted a change. A quantity of 0 removes the row. */
  function updateCartRow(row: ShopCartRow, quantity: number) {
    cart.data = applyAndRememberCartChange(shop.id, rows.value ?? [], { ...row, good_num: quantity })
  }

  /** Adds one unit of a product. Ignores the tap if another change is still being sent. */
  async function addUnit(productId?: Numeric, variantId?: Numeric) {
    if (!store.login && !(await requireLogin())) return undefined
    if (pendingChange) return undefined
    return changeCart(async () => {
      const row = findRow(productId, variantId)
      const params = { merchant_message_id: shop.id, good_id: productId, good_num: 1, norm_id: variantId || '' }
      const reply = await withErrorToast(() => api.user.AddShopCar(row ? { ...params, id: row.id } : params))
      if (!reply) return false
      // The reply may not contain the row's id and quantity.
      const { id = row?.id, good_num = Number(row?.good_num ?? 0) + 1 } = reply.data ?? {}
      updateCartRow({ ...row, id, good_id: productId, norm_id: variantId ?? 0 }, Number(good_num))
      return true
    })
  }

  /** Removes one unit of a product. Ignores the tap if another change is still being sent. */
  function removeUnit(productId?: Numeric, variantId?: Numeric) {
    if (pendingChange) return undefined
    const row = findRow(productId, variantId)
    if (!row) return toast('至少选购一件')
    return changeCart(async () => {
      const reply = await withErrorToast(() => api.user.DelShopCar({ id: row.id }))
      if (!reply) return false
      updateCartRow(row, Number(row.good_num) - 1)
      return true
    })
  }

  /**
   * Sets a product's quantity to the number that the user has typed. If another change is still being sent, sends the
   * typed quantity afterwards.
   */
  async function setQuantity(productId: Numeric | undefined, quantity: number) {
    // If the user is logged in, don't `await` anything before `changeCart`. The user may tap the checkout button next, and
    // the checkout only waits for changes that have already started.
    if (!store.login && !(await requireLogin())) return undefined
    const previousChange = pendingChange
    let isChanged = false
    await changeCart(async () => {
      await previousChange?.catch(() => {})
      if (quantity === getQuantity(productId)) return true
      const row = findRow(productId, 0)
      const rowId = await sendQuantity(productId, quantity, row?.id)
      if (rowId === undefined) return false
      // Update the row right away, because the user may tap the checkout button before the cart has reloaded.
      updateCartRow({ ...row, id: rowId, good_id: productId, norm_id: 0 }, quantity)
      isChanged = true
      return true
    })
    return isChanged ? reload() : undefined
  }

  /** Sends the new quantity. Returns the id of the product's cart row, or undefined if the request failed. */
  async function sendQuantity(productId: Numeric | undefined, quantity: number, currentRowId?: Numeric) {
    // If the product isn't in the cart yet, the server expects a space instead of an id.
    const id = currentRowId ?? ' '
    if (quantity === 0) {
      const reply = await withErrorToast(() => api.user.DelShopCar({ id, del: 1 }))
      return reply ? id : undefined
    }
    const params = { merchant_message_id: shop.id, good_id: productId, good_num: 1, norm_id: '' }
    const reply = await withErrorToast(() => api.user.AddShopCar({ ...params, change_shop_num: quantity, id }))
    return reply ? reply.data?.id || id : undefined
  }

  // ---- Bottom sheets ----

  /** The product whose variants are shown in a bottom sheet. */
  const variantSheetProduct = shallowRef<MerchantProduct>()
  function openVariantSheet(product: MerchantProduct) {
    variantSheetProduct.value = product
  }
  function closeVariantSheet() {
    variantSheetProduct.value = undefined
  }

  /** The product whose quantity the user can type in a bottom sheet. */
  const quantitySheetProduct = shallowRef<MerchantProduct>()
  function openQuantitySheet(product: MerchantProduct) {
    quantitySheetProduct.value = product
  }
  function closeQuantitySheet() {
    quantitySheetProduct.value = undefined
  }

  // ---- Checkout ----

  async function checkOut() {
    const isStillHere = createPageCheck()
    // If the last change fails, stop here instead of ordering the old quantity. The user has already seen an error
    // message.
    const hasLastChangeFailed = (await pendingChange) === false
    if (hasLastChangeFailed) return undefined
    if (!(await ensurePageLoaded())) return undefined
    if (!isGuest()) {
      const reply = await withErrorToast(requestCart)
      if (!reply) return undefined
      cart.data = arrayOrEmpty(reply.data)
    }
    if (!isStillHere()) return undefined

    const shopRecord = shop.record.data
    // The shop's data determines which order page opens.
    if (!shopRecord || !isLoaded.value) {
      return toast(shop.record.errorMessage || productList.errorMessage || '没有找到这家店')
    }
    const error = findCheckoutError()
    return error ? toast(error) : openOrderPageForCart(shopRecord)
  }

  function findCheckoutError() {
    const totalInYuan = Number(getOrderLinesTotalInYuan(lines.value))
    if (totalInYuan <= 0) return '请添加商品'
    if (!enforceMinimum) return undefined
    const rowBelowMinimum = rows.value?.find(({ id, norm_id, good_num, norm }) => {
      const hasVariant = Number(norm_id) > 0
      const isBelowMinimum = hasVariant && Number(good_num) < Number(norm?.start_num ?? 0)
      // Products that the shop no longer sells stay in the cart, but the page doesn't show them. Ignore them, because
      // the user can neither remove them nor add more.
      return isBelowMinimum && lines.value.some(({ cart_id }) => isSameNumber(cart_id, id))
    })
    return rowBelowMinimum && `商品${rowBelowMinimum.norm?.name ?? ''}未达到起订量`
  }

  const openOrderPageForCart = (shopRecord: ShopRecord) =>
    openOrderPage(shopRecord, {
      id: shop.id,
      totalMoney: getOrderLinesTotalInYuan(lines.value),
      classify_two: shopRecord.classify_two ?? '',
      ...(passMainCategory && { classify_one: shopRecord.classify_one ?? '' }),
      seckill: getSeckillParam(priceType),
    })

  onReturn(reload)

  return reactive({
    products,
    lines,
    /** Products and loading state for `AsyncContent`. */
    asyncProducts: computed(() => ({ ...productList, reload })),
    /** Loading state for `AsyncContent`. Show it instead of the cart while `totalInYuan` is undefined. */
    asyncCart: computed(() => {
      const missingData = productList.data === undefined ? productList : cart
      return { ...missingData, data: undefined, reload }
    }),
    /** Total price of the cart, such as "26.80". Undefined until the products and the cart have loaded. */
    totalInYuan: computed(() => (isLoaded.value ? getOrderLinesTotalInYuan(lines.value) : undefined)),
    /** Total quantity of all products in the cart. */
    unitCount: computed(() => countOrderedUnits(lines.value)),
    priceType,
    enforceMinimum,
    usesQuantitySheet,
    reload,
    getQuantity,
    addUnit,
    removeUnit,
    setQuantity,
    variantSheetProduct,
    openVariantSheet,
    closeVariantSheet,
    quantitySheetProduct,
    openQuantitySheet,
    closeQuantitySheet,
    checkOut,
  })
}

export type ShopCart = ReturnType<typeof useShopCart>
