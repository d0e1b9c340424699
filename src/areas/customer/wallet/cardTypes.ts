import { $navTo } from '@/actions/navigate'
import { api, withErrorToast, type Reply } from '@/api'
import type { Numeric } from '@/common/numeric'
import { formatDeadline } from '@/common/time'
import type { PlatformCoupon } from '@/records/coupon'
import { push, createPageCheck } from '@/runtime'
import type { CountedList, ProductCardRecord, GroupCoupon, StoredValueCard } from './replies'

/** Content of a card or voucher in the wallet, in the same format for all card types. */
export interface CardContent {
  /** Path of the card's picture on the server. */
  image?: string
  name?: string
  number?: Numeric
  yuan?: Numeric
  /** Lines of text below the name. Empty values are skipped. */
  notes?: readonly (string | 0 | null | undefined)[]
  actions?: CardAction[]
}

interface CardAction {
  text: string
  onClick: () => unknown
}

/** How the wallet loads and shows one type of card, such as stored-value cards. */
export interface CardType {
  label: string
  /** The server's status code for each tab, in the order of the tabs. */
  statusByTab: readonly number[]
  loadCards(status: number): Promise<Reply<CountedList<object> | null>>
  getContent(card: object, tabIndex: number): CardContent
  /** Show a link to the terms of use on each card of this type. */
  hasRules?: boolean
  /**
   * When the user switches to this card type, stay on the same tab, and show the previous type's cards until the new
   * cards have loaded. By default, the first tab opens, and the previous cards disappear immediately.
   */
  keepTabAndCards?: boolean
  /** Hide the number of cards of this type. */
  hideCount?: boolean
  /** Some replies also contain the card counts of other types. Maps the name of each type to its reply field. */
  otherCountFields?: Record<string, string>
}

const stamps = {
  used: '/static/image/userModule/coupon/shiyon.png',
  closed: '/5bcd00db389a5f9080cc88f7b5e48908.png',
  expired: '/static/image/userModule/coupon/guoqi.png',
}
/** Tabs for unused, used and expired cards. `stamp` is a picture that marks the cards in a tab. */
export const walletTabs = [
  { text: '未用' },
  { text: '已用', stamp: stamps.used },
  { text: '过期', stamp: stamps.closed },
]
/** Tabs for cards that the platform settles with the shop after they have been used. */
export const walletTabsWithSettled = [
  { text: '未用' },
  { text: '已用', stamp: stamps.used },
  { text: '结算', stamp: stamps.closed },
  { text: '过期', stamp: stamps.expired },
]
const statusByTabWithSettled = [0, 1, 5, 4]
/** All wallets begin with the tab for unused cards. */
const unusedTab = 0

export const cardImages = {
  stored: '/3e6195924cc2c58da688a28534ece1fb.png',
  product: '/738baa7d4070524830aaed646b8c3671.png',
}
export const groupCouponImage = '/87563e07a488b5c081bbe87c550808c7.png'
const platformCouponImage = '/4063a1bbc89c57097ee695f604e62821.jpg'
const usedPlatformCouponImage = '/static/image/getcoupon/tyq1.png'
const getDiscountCouponImage = (tabIndex: number) =>
  tabIndex === unusedTab ? '/static/image/getcoupon/dar.png' : '/static/image/getcoupon/da.png'
/** Returns whether a coupon is a small discount coupon. The server lists these together with the pickup cards. */
const isDiscountCoupon = ({ consume_type }: PlatformCoupon) => Number(consume_type) === 1

/** ID of the shop that sells stored-value cards and accepts them as payment. */
export const storedCardShopId = 7377
const porkShopId = 3841
const porkCategoryId = 3035

/** Opens the shop that accepts a card, or the platform's mall if the card belongs to no merchant. */
function openShopForCard(merchantId: Numeric | undefined) {
  const hasMerchant = Number(merchantId) > 0
  return $navTo(hasMerchant ? `/pages/merchant/shop/shop?id=${merchantId}` : '/pages/third_goods/index/index')
}

/** Returns an array with the button for using a card. The array is empty for used and expired cards. */
const getUseCardButtons = (tabIndex: number, onClick: () => unknown): CardAction[] =>
  tabIndex === unusedTab ? [{ text: '使用', onClick }] : []

/** Tells the order form that the user pays with a product card. */
const productCardPayType = 99

/** Opens the order form for the product that the user gets in exchange for a product card. */
async function openOrderFormForProductCard(coupon_code: string | undefined) {
  const isStillHere = createPageCheck()
  const reply = await withErrorToast(() => api.user.goodInfoFormTicket({ coupon_code }))
  if (!reply || !isStillHere()) return
  await push('pages/merchant/place_order/new_place_order', {
    id: reply.data?.id,
    payType: productCardPayType,
    coupon_code,
  })
}

const voucher: CardType = {
  label: '提货券(好礼券)',
  statusByTab: [0, 1, 5],
  hasRules: true,
  keepTabAndCards: true,
  otherCountFields: { stored: 'countc', product: 'countt', group: 'countd' },
  loadCards: (status) => api.coupon.couponMore({ status, type: 3 }),
  getContent: (coupon: PlatformCoupon, tabIndex) => ({
    image: isDiscountCoupon(coupon) ? getDiscountCouponImage(tabIndex) : '/6d893d121a7f0a62112f24e2c3455899.png',
    name: coupon.consume_bigtype,
    number: coupon.id,
    yuan: coupon.consume_money,
    notes: [coupon.descc, formatDeadline('有效期至', coupon.over_time)],
    actions: getUseCardButtons(tabIndex, () => openShopForCard(coupon.merchant_id)),
  }),
}

export const walletCardTypes = {
  voucher,
  stored: {
    label: '臻享卡',
    statusByTab: [1, 2, 3],
    hasRules: true,
    loadCards: (status) => api.user.cardList({ page: 1, status }),
    getContent: ({ card_no, balance }: StoredValueCard, tabIndex) => ({
      image: cardImages.stored,
      number: card_no,
      yuan: balance,
      actions: getUseCardButtons(tabIndex, () => openShopForCard(storedCardShopId)),
    }),
  },
  product: {
    label: 'Rivell卡',
    statusByTab: [0, 1, 2],
    hasRules: true,
    loadCards: (status) => api.user.ticketList({ page: 1, is_ok: 1, status }),
    getContent({ coupon_code, coupon_name, use_order_id: orderId }: ProductCardRecord, tabIndex) {
      const openOrder = () => $navTo(`/pages/my/order/order_detail?id=${orderId}`)
      const orderActions = Number(orderId) > 0 ? [{ text: '查看订单', onClick: openOrder }] : []
      const useActions = getUseCardButtons(tabIndex, () => openOrderFormForProductCard(coupon_code))
      return {
        image: cardImages.product,
        name: coupon_name,
        number: coupon_code,
        actions: [...orderActions, ...useActions],
      }
    },
  },
  group: {
    label: '团团券',
    statusByTab: [0, 1, 2],
    hasRules: true,
    loadCards: (status) => api.user.myTuanzCoupon({ page: 1, page_num: 0, status }),
    getContent: ({ id, coupon_money, merchant_id }: GroupCoupon, tabIndex) => ({
      image: groupCouponImage,
      number: id,
      yuan: coupon_money,
      actions: getUseCardButtons(tabIndex, () => openShopForCard(merchant_id)),
    }),
  },
} satisfies Record<string, CardType>

/** Card types of the older wallet page. Its "臻享卡" are platform coupons, not stored-value cards. */
export const olderWalletCardTypes = {
  voucher: {
    ...voucher,
    label: '券',
    statusByTab: statusByTabWithSettled,
    otherCountFields: {},
    getContent(coupon: PlatformCoupon, tabIndex) {
      const { image, ...content } = voucher.getContent(coupon, tabIndex)
      return isDiscountCoupon(coupon) ? content : { ...content, image }
    },
  },
  platform: {
    label: '臻享卡',
    statusByTab: statusByTabWithSettled,
    keepTabAndCards: true,
    hideCount: true,
    loadCards: (status) => api.coupon.couponMore({ status, type: 2 }),
    getContent(coupon: PlatformCoupon, tabIndex) {
      const generalImage = tabIndex === unusedTab ? platformCouponImage : usedPlatformCouponImage
      return {
        image: isDiscountCoupon(coupon) ? getDiscountCouponImage(tabIndex) : generalImage,
        yuan: coupon.consume_money,
      }
    },
  },
} satisfies Record<string, CardType>

/** Opens the order that was paid for with a pork card, if the server finds the order. */
async function openPorkOrderIfFound(orderId: Numeric | undefined) {
  const isStillHere = createPageCheck()
  const { code } = await api.coupon.getPigOrderDetai({ pig_order_id: orderId })
  if (code !== 1 || !isStillHere()) return
  // Despite its name, this page expects the ID of the order in `pigid`.
  await push('pages/my/discount_conpon/pigOrderDetail', { pigid: orderId })
}

/** Opens the list of all orders that were paid for with a pork card, if the server finds any. */
async function openPorkOrderListIfFound(cardId: Numeric | undefined) {
  const isStillHere = createPageCheck()
  const { code } = await api.coupon.getPigOrderList({ pigid: cardId })
  if (code === 1 && isStillHere()) await push('pages/my/discount_conpon/pigorderlist', { pigid: cardId })
}

/** Returns the buttons of a pickup card for pork, which depend on the tab that contains the card. */
function getPorkCardActions(card: PlatformCoupon, tabIndex: number): CardAction[] {
  const { classify_one: shopCategoryId, pig_order_id: orderId, pigid: cardId } = card
  const [usedTab, settledTab] = [1, 2]
  if (tabIndex === usedTab) return [{ text: '订单详情', onClick: () => openPorkOrderIfFound(orderId) }]
  if (tabIndex === settledTab) return [{ text: '订单列表', onClick: () => openPorkOrderListIfFound(cardId) }]
  const isAcceptedByPorkShop = Number(shopCategoryId) === porkCategoryId
  return isAcceptedByPorkShop ? getUseCardButtons(tabIndex, () => openShopForCard(porkShopId)) : []
}

/** Pickup cards for pork. Only one shop accepts them. Used cards have a button that opens their orders. */
export const porkCardTypes = {
  card: {
    ...voucher,
    statusByTab: statusByTabWithSettled,
    getContent(card: PlatformCoupon, tabIndex) {
      const { id, descc: description, over_time: expiryTime, consume_money } = card
      return {
        image: isDiscountCoupon(card) ? getDiscountCouponImage(tabIndex) : '/6d1fab72a54c798ad33474fb2f5aba1d.png',
        name: `卡号：${id ?? ''}`,
        yuan: consume_money,
        notes: [description, formatDeadline('提货卡有效期:', expiryTime)],
        actions: getPorkCardActions(card, tabIndex),
      }
    },
  },
} satisfies Record<string, CardType>
