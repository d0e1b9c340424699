import { $navTo } from '@/actions/navigate'
import { api, withErrorToast, type Reply } from '@/api'
import type { Numeric } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { PlatformCoupon } from '@/records/coupon'
import { push, createPageCheck } from '@/runtime'
import type { CountedList, ProductCardRecord, GroupCoupon, StoredValueCard } from './replies'

/** What the wallet shows on a card or voucher. */
export interface CardContent {
  /** Stored path of the card's picture. */
  image?: string
  name?: string
  number?: Numeric
  yuan?: Numeric
  /** Lines below the name. Empty values are left out. */
  notes?: readonly (string | 0 | null | undefined)[]
  actions?: CardAction[]
}

interface CardAction {
  text: string
  onClick: () => unknown
}

/** Type of cards in the wallet, such as stored-value cards. */
export interface CardType {
  label: string
  /** The `status` that the server expects for each tab. */
  statusByTab: readonly number[]
  loadCards(status: number): Promise<Reply<CountedList<object> | null>>
  getContent(card: object, tabIndex: number): CardContent
  /** Show a link to the terms of use on each card. */
  hasRules?: boolean
  /**
   * When the user selects this card type, stay on the current tab and keep showing the previous cards until the new
   * ones have loaded.
   */
  keepTabAndCards?: boolean
  /** Don't show how many cards the user has. */
  hideCount?: boolean
  /** Reply fields with the number of cards of other types, keyed by card type. */
  otherCountFields?: Record<string, string>
}

const stamps = {
  used: '/static/image/userModule/coupon/shiyon.png',
  closed: '/5bcd00db389a5f9080cc88f7b5e48908.png',
  expired: '/static/image/userModule/coupon/guoqi.png',
}
/** Tabs of the wallet. `stamp` is a picture that marks the cards in the tab, for example as used. */
export const walletTabs = [
  { text: '未用' },
  { text: '已用', stamp: stamps.used },
  { text: '过期', stamp: stamps.closed },
]
/** Tabs for card types whose used cards are later settled with the shop. */
export const walletTabsWithSettled = [
  { text: '未用' },
  { text: '已用', stamp: stamps.used },
  { text: '结算', stamp: stamps.closed },
  { text: '过期', stamp: stamps.expired },
]
const statusByTabWithSettled = [0, 1, 5, 4]

export const cardImages = {
  stored: '/3e6195924cc2c58da688a28534ece1fb.png',
  product: '/738baa7d4070524830aaed646b8c3671.png',
}
export const groupCouponImage = '/87563e07a488b5c081bbe87c550808c7.png'
const platformCouponImage = '/4063a1bbc89c57097ee695f604e62821.jpg'
const usedPlatformCouponImage = '/static/image/getcoupon/tyq1.png'
const getDiscountCouponImage = (tabIndex: number) =>
  tabIndex === 0 ? '/static/image/getcoupon/dar.png' : '/static/image/getcoupon/da.png'
/** Small coupons that only reduce the price have `consume_type` 1. */
const isDiscountCoupon = ({ consume_type }: PlatformCoupon) => Number(consume_type) === 1

/** ID of the shop that sells and accepts stored-value cards. */
export const storedCardShopId = 7377
const porkShopId = 3841
const porkCategoryId = 3035

/** Opens the shop that accepts a card. Cards without a merchant are accepted in the platform's mall. */
const openShopForCard = (merchantId: Numeric | undefined) =>
  $navTo(Number(merchantId) ? `/pages/merchant/shop/shop?id=${merchantId}` : '/pages/third_goods/index/index')

/** Returns the button for using a card. Only the first tab has this button, because it contains the unused cards. */
const getUseActions = (tabIndex: number, onClick: () => unknown): CardAction[] =>
  tabIndex === 0 ? [{ text: '使用', onClick }] : []

/** Payment type of orders in which the user exchanges a product card. */
const productCardPayType = 99

/** Opens the order form for the product that a product card can be exchanged for. */
async function openProductCardOrder(coupon_code: string | undefined) {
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
    number: coupon.id,
    yuan: coupon.consume_money,
    actions: getUseActions(tabIndex, () => openShopForCard(coupon.merchant_id)),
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
      actions: getUseActions(tabIndex, () => openShopForCard(storedCardShopId)),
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
      const useActions = getUseActions(tabIndex, () => openProductCardOrder(coupon_code))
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
      actions: getUseActions(tabIndex, () => openShopForCard(merchant_id)),
    }),
  },
} satisfies Record<string, CardType>

/** Card types of the older wallet page, which shows platform coupons under the name of the stored-value cards. */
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
      const generalImage = tabIndex === 0 ? platformCouponImage : usedPlatformCouponImage
      return {
        image: isDiscountCoupon(coupon) ? getDiscountCouponImage(tabIndex) : generalImage,
        yuan: coupon.consume_money,
      }
    },
  },
} satisfies Record<string, CardType>

/** Opens a page about the orders of a pickup card, but only if the server finds these orders. */
async function openOrdersIfFound(
  request: Promise<Reply>,
  page: 'pigOrderDetail' | 'pigorderlist',
  pigid: Numeric | undefined,
) {
  const isStillHere = createPageCheck()
  const { code } = await request
  if (code === 1 && isStillHere()) await push(`pages/my/discount_conpon/${page}`, { pigid })
}

/** Returns the buttons of a pickup card for pork. They depend on the tab: unused, used, settled or expired. */
function getPorkCardActions({ classify_one, pig_order_id, pigid }: PlatformCoupon, tabIndex: number): CardAction[] {
  const openOrder = () =>
    openOrdersIfFound(api.coupon.getPigOrderDetai({ pig_order_id }), 'pigOrderDetail', pig_order_id)
  const openOrderList = () => openOrdersIfFound(api.coupon.getPigOrderList({ pigid }), 'pigorderlist', pigid)
  const canUse = Number(classify_one) === porkCategoryId
  const useActions = canUse ? getUseActions(tabIndex, () => openShopForCard(porkShopId)) : []
  const actionsByTab = [
    useActions,
    [{ text: '订单详情', onClick: openOrder }],
    [{ text: '订单列表', onClick: openOrderList }],
  ]
  return actionsByTab[tabIndex] ?? []
}

/** Pickup cards for pork. A single shop accepts them, and used cards link to the orders that they have paid for. */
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
        notes: [description, expiryTime && `提货卡有效期:${timeFMD(expiryTime)}`],
        actions: getPorkCardActions(card, tabIndex),
      }
    },
  },
} satisfies Record<string, CardType>
