import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatAddress } from '@/common/formatAddress'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { PagePath } from '@/runtime/pages'

/** A notice on the cattle trade board. Quantities and prices are text because users can type ranges such as "26-32". */
export interface TradeNotice {
  id?: number
  /** 1: purchase or sale, 2: transport, 3: reference price. */
  info_type?: Numeric
  /** 1: purchase, anything else: sale. Transport notices and reference prices have no type. */
  type?: Numeric
  /** Product category. */
  new_type?: string
  /** Product name. For a reference price, the breed of the cattle. */
  pinzhong?: string
  num?: Numeric
  /** Weight or another specification of the product. */
  weight?: Numeric
  price?: Numeric
  /** Place of delivery. For transport, the place of departure. */
  province?: string
  city?: string
  area?: string
  address_detail?: string
  /** Destination of a transport. */
  to_province?: string
  to_city?: string
  to_area?: string
  to_address_detail?: string
  /** Delivery date. */
  time?: string
  /** Departure date of a transport. */
  timeb?: string
  content?: string
  user_name?: string
  user_phone?: Numeric
  /** Result of the platform's review. 0: under review, 1: approved, 2: rejected. */
  status?: Numeric
  /** One of the values of `NoticeState`. */
  state?: Numeric
  create_at?: string
  /** Paths of pictures and videos. */
  imgs?: string[] | null
}

/** Whether a notice is on the board or its owner has taken it down. */
export const NoticeState = { onBoard: 1, takenDown: 2 } as const

export type NoticeKind = 'purchase' | 'sale' | 'transport' | 'price'

interface NoticeKindSettings {
  tabTitle: string
  /** Request params that select the notices of this kind. */
  filter: { info_type: 1 | 2 | 3; type?: 1 | 2 }
  formPage: PagePath
  detailPage: PagePath
  /** Button with which readers respond by publishing the opposite notice, such as a sale in response to a purchase. */
  response?: { buttonText: string; type: 1 | 2 }
}

const purchaseAndSaleForm = 'pages/buysellcattle/cattel_order'

export const noticeKinds: Record<NoticeKind, NoticeKindSettings> = {
  purchase: {
    tabTitle: '采购信息',
    filter: { info_type: 1, type: 1 },
    formPage: purchaseAndSaleForm,
    detailPage: 'pages/buysellcattle/buydetail',
    response: { buttonText: '我要销售', type: 2 },
  },
  sale: {
    tabTitle: '销售信息',
    filter: { info_type: 1, type: 2 },
    formPage: purchaseAndSaleForm,
    detailPage: 'pages/buysellcattle/selldetail',
    response: { buttonText: '我要购买', type: 1 },
  },
  transport: {
    tabTitle: '运输信息',
    filter: { info_type: 2 },
    formPage: 'pages/buysellcattle/transport',
    detailPage: 'pages/buysellcattle/yunshudetail',
  },
  price: {
    tabTitle: '价格信息',
    filter: { info_type: 3 },
    formPage: 'pages/buysellcattle/addprice',
    detailPage: 'pages/buysellcattle/pricedetail',
  },
}

/** Kinds of notices that everybody can see on the board. Reference prices appear in charts instead. */
export const publicNoticeKinds: NoticeKind[] = ['purchase', 'sale', 'transport']

export const getNoticeTabs = (kinds: NoticeKind[]) => kinds.map((kind) => [kind, noticeKinds[kind].tabTitle] as const)

export const isPurchaseNotice = ({ type }: TradeNotice) => isSameNumber(type, 1)
export const isNoticeOnBoard = ({ state }: TradeNotice) => isSameNumber(state, NoticeState.onBoard)

/** Returns the path and query of a notice's detail page. A `flag` hides the owner's buttons on that page. */
export function getNoticeDetailPage(notice: TradeNotice, kind: NoticeKind, flag?: number) {
  const flagParam = flag ? { flag } : {}
  if (kind === 'transport' || kind === 'price') {
    return [noticeKinds[kind].detailPage, { id: notice.id, ...flagParam }] as const
  }
  // Whether the notice is a purchase depends on its own type, not on the tab that shows it.
  const { detailPage } = isPurchaseNotice(notice) ? noticeKinds.purchase : noticeKinds.sale
  return [detailPage, { id: notice.id, type: notice.type, ...flagParam }] as const
}

/**
 * Where the app shows a notice. Only the owner sees a pending or failed review, and a button to take the notice down.
 */
export type NoticeView = 'publicList' | 'ownList' | 'readerDetail' | 'ownerDetail' | 'legacyDetail'
const isOwnerView = (view: NoticeView) => view !== 'publicList' && view !== 'readerDetail'

/** Pictures of the stamps, keyed by the result of the review. */
export const reviewStamps = {
  审核中: '/f9ef5a562f4b55ac5b57e55fd0665bf5.png',
  已通过: '/41111b126c4cc0ff9eab8f3e1fba5300.png',
  未通过: '/bfd83113ffd4219b114206a13306212b.png',
}
export type ReviewStamp = keyof typeof reviewStamps

const stampsByStatus = new Map<string, ReviewStamp>([
  ['0', '审核中'],
  ['1', '已通过'],
  ['2', '未通过'],
])

/** Returns the stamp that a view shows on a notice, if any. */
export function findReviewStamp(notice: TradeNotice, view: NoticeView): ReviewStamp | undefined {
  const stamp = stampsByStatus.get(String(notice.status))
  const isUnderReview = stamp === '审核中'
  const isApproved = stamp === '已通过'
  const isRejected = stamp === '未通过'
  if (view === 'legacyDetail') return isUnderReview && isNoticeOnBoard(notice) ? stamp : undefined
  if (isApproved) return stamp
  if (!isOwnerView(view)) return undefined
  if (isNoticeOnBoard(notice)) return stamp
  // A notice that was taken down loses its stamp, except for rejected notices and prices in the owner's list.
  const isPrice = isSameNumber(notice.info_type, 3)
  return view === 'ownList' && (isRejected || isPrice) ? stamp : undefined
}

export type OwnerActionLabel = '下架' | '已下架' | '审核未通过，重新申请'

/**
 * Returns the label of the owner's button, which takes a notice down or publishes a new one after a rejection. Returns
 * 已下架 ("taken down") for a notice that was taken down, and undefined if there is nothing to show.
 */
export function findOwnerActionLabel(notice: TradeNotice, view: NoticeView): OwnerActionLabel | undefined {
  const stamp = stampsByStatus.get(String(notice.status))
  if (!stamp || !isOwnerView(view)) return undefined
  const isRejected = stamp === '未通过'
  if (!isRejected) return isNoticeOnBoard(notice) ? '下架' : '已下架'
  return view === 'ownList' || isNoticeOnBoard(notice) ? '审核未通过，重新申请' : undefined
}

/** Adds a unit to a typed amount, unless the amount already has a unit or is a word such as 面议 ("negotiable"). */
function addMissingUnit(amount: Numeric = '', unit: string) {
  const endsWithDigit = /\d$/.test(String(amount))
  return endsWithDigit ? `${amount}${unit}` : amount
}
/** One jin is 500 g. */
const formatPricePerJin = (price?: Numeric) => addMissingUnit(price, '元/斤')
const formatRegion = ({ province, city, area }: TradeNotice) => formatAddress(province, city, area)
/** Formats the place of delivery. For transport, that's the place of departure. */
function formatNoticePlace({ province, city, area, address_detail }: TradeNotice) {
  return formatAddress(province, city, area, address_detail)
}
function formatDestination({ to_province, to_city, to_area, to_address_detail }: TradeNotice) {
  return formatAddress(to_province, to_city, to_area, to_address_detail)
}
/** Returns 无 ("none") if the value is empty. */
const valueOrNone = (value?: Numeric) => value || '无'

/** Returns the rows that a list shows for a notice. Each list shows different rows. */
export function getNoticeCardRows(
  notice: TradeNotice,
  kind: NoticeKind,
  list: 'publicList' | 'ownList' | 'publishingCentre',
): KeyValueRow[] {
  const isOwnList = list === 'ownList'
  if (kind === 'price') {
    return [
      ['发布地区', formatRegion(notice)],
      ['价格', formatPricePerJin(notice.price)],
    ]
  }
  if (kind === 'transport') {
    return [
      ['货物名称', notice.pinzhong],
      ['发货地址', formatNoticePlace(notice)],
      ['发货时间', isOwnList ? notice.timeb : ''],
      ['收货地址', formatDestination(notice)],
      ['交货时间', isOwnList ? notice.time : ''],
      [list === 'publishingCentre' ? '特殊要求' : '其它', valueOrNone(notice.content)],
    ]
  }
  if (list === 'publishingCentre') {
    return [
      ['品种', notice.pinzhong],
      ['交货时间', notice.time],
      ['交货地址', formatNoticePlace(notice)],
      ['单价', formatPricePerJin(notice.price)],
      ['数量', addMissingUnit(notice.num, '头')],
    ]
  }
  return [
    [isOwnList ? '产品名称' : '货物名称', notice.pinzhong],
    ['期望单价', notice.price],
    ['数量', notice.num],
    ['交货时间', notice.time],
    [kind === 'sale' && !isOwnList ? '发货地址' : '交货地址', formatNoticePlace(notice)],
  ]
}

/** Returns all rows of a notice except its pictures. `cattle` is the legacy page for purchases and sales. */
export function getNoticeDetailRows(notice: TradeNotice, kind: NoticeKind | 'cattle'): KeyValueRow[] {
  if (kind === 'price') {
    return [
      ['发布地址', formatRegion(notice)],
      ['价格', formatPricePerJin(notice.price)],
    ]
  }
  if (kind === 'transport') {
    return [
      ['货物名称', notice.pinzhong],
      ['发货地址', formatNoticePlace(notice)],
      ['收货地址', formatDestination(notice)],
      ['发货时间', notice.timeb],
      ['交货时间', notice.time],
      ['数量', valueOrNone(notice.num)],
      ['规格', valueOrNone(notice.weight)],
      ['其它', valueOrNone(notice.content)],
      ['联系电话', notice.user_phone],
    ]
  }
  if (kind === 'cattle') {
    return [
      ['目的', isPurchaseNotice(notice) ? '买牛' : '卖牛'],
      ['品种', notice.pinzhong],
      ['数量', notice.num],
      ['重量', notice.weight],
      ['期望单价', notice.price],
      ['交货地址', formatNoticePlace(notice)],
      ['其他内容', valueOrNone(notice.content)],
      ['联系人', notice.user_name],
      ['手机号码', notice.user_phone],
    ]
  }
  const isSalePage = kind === 'sale'
  return [
    ['发布目的', isPurchaseNotice(notice) ? '采购' : '销售'],
    ['产品分类', notice.new_type],
    ['产品名称', notice.pinzhong],
    ['数量', notice.num],
    ['规格', notice.weight],
    ['期望单价', notice.price],
    [isSalePage ? '发货地址' : '交货地址', formatNoticePlace(notice)],
    ['交货时间', notice.time],
    [isSalePage ? '其它' : '其他', valueOrNone(notice.content)],
    ['联系人', notice.user_name],
    ['联系电话', notice.user_phone],
  ]
}

/** `TradeNotice.imgs` contains the paths of both pictures and videos. */
export const isVideoPath = (path: string) => /\.(mov|mp4)$/i.test(path)
