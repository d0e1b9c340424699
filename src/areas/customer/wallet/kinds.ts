import { $navTo } from '@/actions/navigate'
import { api, withErrorToast, type Reply } from '@/api'
import type { Numeric } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { PlatformCoupon } from '@/records/coupon'
import { push, createPageCheck } from '@/runtime'
import type { Counted, GoodsTicket, GroupCoupon, StoredValueCard } from './replies'

/** A card or voucher as it is drawn. */
export interface CardView {
  /** Stored path of its face. */
  face?: string
  name?: string
  number?: Numeric
  yuan?: Numeric
  notes?: string[]
  /** Buttons beside "查看规则". */
  actions?: { text: string; act: () => unknown }[]
}

/** One kind of what a wallet holds. */
export interface WalletKind {
  label: string
  /** What the server calls each of the tabs. */
  status: readonly number[]
  ask(status: number): Promise<Reply<Counted<object> | null>>
  card(row: object, tab: number): CardView
  /** The rules can be read from each card. */
  rules?: boolean
  /** It is shown once its answer is there, and for the tab that is open. */
  follows?: boolean
  /** Its tile has no number. */
  uncounted?: boolean
  /** Its answer counts these other kinds, too, in the fields that are named here. */
  others?: Record<string, string>
}

const stamps = {
  used: '/static/image/userModule/coupon/shiyon.png',
  over: '/5bcd00db389a5f9080cc88f7b5e48908.png',
  expired: '/static/image/userModule/coupon/guoqi.png',
}
/** Tabs with the stamp that their cards carry. */
export const threeTabs = [{ text: '未用' }, { text: '已用', stamp: stamps.used }, { text: '过期', stamp: stamps.over }]
export const fourTabs = [
  { text: '未用' },
  { text: '已用', stamp: stamps.used },
  { text: '结算', stamp: stamps.over },
  { text: '过期', stamp: stamps.expired },
]
const fourStates = [0, 1, 5, 4]

export const cardFaces = {
  stored: '/3e6195924cc2c58da688a28534ece1fb.png',
  goods: '/738baa7d4070524830aaed646b8c3671.png',
}
export const groupCouponFace = '/87563e07a488b5c081bbe87c550808c7.png'
const platformFace = '/4063a1bbc89c57097ee695f604e62821.jpg'
const smallFace = (tab: number) => `/static/image/getcoupon/${tab ? 'da' : 'dar'}.png`
const isSmall = ({ consume_type }: PlatformCoupon) => Number(consume_type) === 1

/** The shop that sells stored-value cards, and takes them. */
export const cardShop = 7377
const porkShop = 3841

/** What no merchant takes is for the mall. */
const openShop = (id: Numeric | undefined) =>
  $navTo(Number(id) ? `/pages/merchant/shop/shop?id=${id}` : '/pages/third_goods/index/index')
const use = (act: () => unknown, tab: number) => (tab ? [] : [{ text: '使用', act }])

/** A goods card pays for its goods in an order of its own. */
async function exchange(coupon_code: string | undefined) {
  const isStillHere = createPageCheck()
  const reply = await withErrorToast(() => api.user.goodInfoFormTicket({ coupon_code }))
  if (!reply || !isStillHere()) return
  await push('pages/merchant/place_order/new_place_order', { id: reply.data?.id, payType: 99, coupon_code })
}

const voucher: WalletKind = {
  label: '提货券(好礼券)',
  status: [0, 1, 5],
  rules: true,
  follows: true,
  others: { stored: 'countc', goods: 'countt', group: 'countd' },
  ask: (status) => api.coupon.couponMore({ status, type: 3 }),
  card: (row: PlatformCoupon, tab) => ({
    face: isSmall(row) ? smallFace(tab) : '/6d893d121a7f0a62112f24e2c3455899.png',
    number: row.id,
    yuan: row.consume_money,
    actions: use(() => openShop(row.merchant_id), tab),
  }),
}

export const walletKinds = {
  voucher,
  stored: {
    label: '臻享卡',
    status: [1, 2, 3],
    rules: true,
    ask: (status) => api.user.cardList({ page: 1, status }),
    card: ({ card_no, balance }: StoredValueCard, tab) => ({
      face: cardFaces.stored,
      number: card_no,
      yuan: balance,
      actions: use(() => openShop(cardShop), tab),
    }),
  },
  goods: {
    label: 'Rivell卡',
    status: [0, 1, 2],
    rules: true,
    ask: (status) => api.user.ticketList({ page: 1, is_ok: 1, status }),
    card: ({ coupon_code, coupon_name, use_order_id: order }: GoodsTicket, tab) => ({
      face: cardFaces.goods,
      name: coupon_name,
      number: coupon_code,
      actions: [
        ...(Number(order) > 0
          ? [{ text: '查看订单', act: () => $navTo(`/pages/my/order/order_detail?id=${order}`) }]
          : []),
        ...use(() => exchange(coupon_code), tab),
      ],
    }),
  },
  group: {
    label: '团团券',
    status: [0, 1, 2],
    rules: true,
    ask: (status) => api.user.myTuanzCoupon({ page: 1, page_num: 0, status }),
    card: ({ id, coupon_money, merchant_id }: GroupCoupon, tab) => ({
      face: groupCouponFace,
      number: id,
      yuan: coupon_money,
      actions: use(() => openShop(merchant_id), tab),
    }),
  },
} satisfies Record<string, WalletKind>

/** The older wallet calls the platform's coupons by the name of the cards. */
export const olderKinds = {
  voucher: {
    ...voucher,
    label: '券',
    status: fourStates,
    others: {},
    card: (row: PlatformCoupon, tab) => {
      const { face, ...view } = voucher.card(row, tab)
      return { ...view, ...(!isSmall(row) && { face }) }
    },
  },
  platform: {
    label: '臻享卡',
    status: fourStates,
    follows: true,
    uncounted: true,
    ask: (status) => api.coupon.couponMore({ status, type: 2 }),
    card: (row: PlatformCoupon, tab) => ({
      face: isSmall(row) ? smallFace(tab) : tab ? '/static/image/getcoupon/tyq1.png' : platformFace,
      yuan: row.consume_money,
    }),
  },
} satisfies Record<string, WalletKind>

/** Asks whether the orders of a card are there before their page opens. */
async function openIf(call: Promise<Reply>, path: 'pigOrderDetail' | 'pigorderlist', pigid: Numeric | undefined) {
  const isStillHere = createPageCheck()
  if ((await call).code === 1 && isStillHere()) await push(`pages/my/discount_conpon/${path}`, { pigid })
}

/** Pickup cards for pork: all are spent at one shop, and lead to the orders that they paid. */
export const porkKinds = {
  card: {
    ...voucher,
    status: fourStates,
    card: (row: PlatformCoupon, tab) => {
      const { id, descc, over_time, classify_one, pig_order_id, pigid, consume_money } = row
      const actions = [
        Number(classify_one) === 3035 ? use(() => openShop(porkShop), tab) : [],
        [
          {
            text: '订单详情',
            act: () => openIf(api.coupon.getPigOrderDetai({ pig_order_id }), 'pigOrderDetail', pig_order_id),
          },
        ],
        [{ text: '订单列表', act: () => openIf(api.coupon.getPigOrderList({ pigid }), 'pigorderlist', pigid) }],
        [],
      ]
      return {
        face: isSmall(row) ? smallFace(tab) : '/6d1fab72a54c798ad33474fb2f5aba1d.png',
        name: `卡号：${id ?? ''}`,
        yuan: consume_money,
        notes: [descc, over_time && `提货卡有效期:${timeFMD(over_time)}`].filter((note) => note) as string[],
        actions: actions[tab],
      }
    },
  },
} satisfies Record<string, WalletKind>
