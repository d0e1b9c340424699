import { formatAddress } from '@/common/formatAddress'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatRelativeDate } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { PagePath } from '@/runtime/pages'

/** A notice on the cattle trade board. Quantities and prices can be ranges that users type, such as "26-32". */
export interface TradeNotice {
  id?: number
  /** One of the values of `NoticeSubject`. */
  info_type?: Numeric
  /** One of the values of `TradeType`. Transport notices and reference prices have no type. */
  type?: Numeric
  /** Product category. */
  new_type?: string
  /** Product name. For a reference price, the breed of the cattle. */
  pinzhong?: string
  num?: Numeric
  /** Weight, size or type of the product. */
  weight?: Numeric
  price?: Numeric
  /** Delivery address. For transport notices, the departure address. */
  province?: string
  city?: string
  area?: string
  address_detail?: string
  /** Delivery address of a transport notice. */
  to_province?: string
  to_city?: string
  to_area?: string
  to_address_detail?: string
  /** Delivery date. */
  time?: string
  /** Departure date of a transport notice. */
  timeb?: string
  content?: string
  user_name?: string
  user_phone?: Numeric
  /** Result of the operator's review. 0: under review, 1: approved, 2: rejected. */
  status?: Numeric
  /** One of the values of `NoticeState`. */
  state?: Numeric
  create_at?: string
  /** Paths of pictures and videos. */
  imgs?: string[] | null
}

/** Values of `TradeNotice.info_type`. Purchases and sales are both `trade`. */
const NoticeSubject = { trade: 1, transport: 2, price: 3 } as const

/** Values of `TradeNotice.type`: whether the owner wants to buy or sell something. */
export const TradeType = { purchase: 1, sale: 2 } as const

/** Values of `TradeNotice.state`. Owners can take their notices down from the board. */
export const NoticeState = { onBoard: 1, takenDown: 2 } as const

export type NoticeKind = 'purchase' | 'sale' | 'transport' | 'price'

interface NoticeKindSettings {
  tabTitle: string
  /** Request parameters for loading notices of this kind. */
  filter: { info_type: 1 | 2 | 3; type?: 1 | 2 }
  formPage: PagePath
  detailPage: PagePath
  /** Button for responding with a notice of the opposite type. Readers of a purchase notice can offer a sale. */
  response?: { buttonText: string; type: 1 | 2 }
}

const purchaseAndSaleForm = 'pages/buysellcattle/cattel_order'

export const noticeKinds: Record<NoticeKind, NoticeKindSettings> = {
  purchase: {
    tabTitle: '采购信息',
    filter: { info_type: NoticeSubject.trade, type: TradeType.purchase },
    formPage: purchaseAndSaleForm,
    detailPage: 'pages/buysellcattle/buydetail',
    response: { buttonText: '我要销售', type: TradeType.sale },
  },
  sale: {
    tabTitle: '销售信息',
    filter: { info_type: NoticeSubject.trade, type: TradeType.sale },
    formPage: purchaseAndSaleForm,
    detailPage: 'pages/buysellcattle/selldetail',
    response: { buttonText: '我要购买', type: TradeType.purchase },
  },
  transport: {
    tabTitle: '运输信息',
    filter: { info_type: NoticeSubject.transport },
    formPage: 'pages/buysellcattle/transport',
    detailPage: 'pages/buysellcattle/yunshudetail',
  },
  price: {
    tabTitle: '价格信息',
    filter: { info_type: NoticeSubject.price },
    formPage: 'pages/buysellcattle/addprice',
    detailPage: 'pages/buysellcattle/pricedetail',
  },
}

/** Kinds of notices on the public board. Reference prices appear in a chart instead. */
export const publicNoticeKinds: NoticeKind[] = ['purchase', 'sale', 'transport']

/** Returns a tab for each kind of notice, as a pair of kind and title. */
export const getNoticeTabs = (kinds: NoticeKind[]) => kinds.map((kind) => [kind, noticeKinds[kind].tabTitle] as const)

export const isPurchaseNotice = ({ type }: Pick<TradeNotice, 'type'>) => isSameNumber(type, TradeType.purchase)
export const isNoticeOnBoard = ({ state }: TradeNotice) => isSameNumber(state, NoticeState.onBoard)

/** The usual `flag` in the URL of a detail page. Any `flag` hides the buttons for the notice's owner. */
export const hideOwnerButtonsFlag = 11

/** Returns the path and query of a notice's detail page. Pass a `flag` to hide the buttons for the notice's owner. */
export function getNoticeDetailPage(notice: TradeNotice, kind: NoticeKind, flag?: number) {
  const flagParam = flag ? { flag } : {}
  if (kind === 'transport' || kind === 'price') {
    return [noticeKinds[kind].detailPage, { id: notice.id, ...flagParam }] as const
  }
  // The tab doesn't tell whether the notice is a purchase or a sale, so use the notice's own type.
  const { detailPage } = isPurchaseNotice(notice) ? noticeKinds.purchase : noticeKinds.sale
  return [detailPage, { id: notice.id, type: notice.type, ...flagParam }] as const
}

/** The list or detail page that shows a notice. */
export type NoticeView = 'publicList' | 'ownList' | 'readerDetail' | 'ownerDetail' | 'legacyDetail'
/** Whether only the owner of a notice can see this list or detail page. */
const isOwnerView = (view: NoticeView) => ['ownList', 'ownerDetail', 'legacyDetail'].includes(view)

/** Pictures of the stamps "under review", "approved" and "rejected". */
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

/** Returns the stamp that a list or detail page shows on a notice, if any. */
export function findReviewStamp(notice: TradeNotice, view: NoticeView): ReviewStamp | undefined {
  const stamp = stampsByStatus.get(String(notice.status))
  const isUnderReview = stamp === '审核中'
  const isApproved = stamp === '已通过'
  const isRejected = stamp === '未通过'
  const isOnBoard = isNoticeOnBoard(notice)
  // The legacy page has no stamp for finished reviews.
  if (view === 'legacyDetail') return isUnderReview && isOnBoard ? stamp : undefined
  // Everybody can see that a notice is approved, but only its owner sees the other stamps.
  if (isApproved) return stamp
  if (!isOwnerView(view)) return undefined
  if (isOnBoard) return stamp
  // After a notice has been taken down, only rejected notices and prices in the owner's list keep their stamp.
  const isPrice = isSameNumber(notice.info_type, NoticeSubject.price)
  return view === 'ownList' && (isRejected || isPrice) ? stamp : undefined
}

export type OwnerActionLabel = '下架' | '已下架' | '审核未通过，重新申请'

/**
 * Returns the label of the button for the notice's owner: "take down", "taken down" or "rejected, apply again". Returns
 * undefined if there is no button.
 */
export function findOwnerActionLabel(notice: TradeNotice, view: NoticeView): OwnerActionLabel | undefined {
  const stamp = stampsByStatus.get(String(notice.status))
  if (!stamp || !isOwnerView(view)) return undefined
  const isOnBoard = isNoticeOnBoard(notice)
  const isRejected = stamp === '未通过'
  if (!isRejected) return isOnBoard ? '下架' : '已下架'
  // After a rejected notice has been taken down, only the owner's list still has the button.
  const canApplyAgain = isOnBoard || view === 'ownList'
  return canApplyAgain ? '审核未通过，重新申请' : undefined
}

/** Adds a unit to an amount, unless the user has typed a unit or a word such as 面议 ("negotiable"). */
function addMissingUnit(amount: Numeric = '', unit: string) {
  const endsWithDigit = /\d$/.test(String(amount))
  return endsWithDigit ? `${amount}${unit}` : amount
}
/** Adds the unit 元/斤 (yuan per jin) to a price. One jin is 500 g. */
const formatPricePerJin = (price?: Numeric) => addMissingUnit(price, '元/斤')
const formatNoticeRegion = ({ province, city, area }: TradeNotice) => formatAddress(province, city, area)
/** Formats the delivery address. For transport notices, the same fields contain the departure address. */
function formatNoticeAddress({ province, city, area, address_detail }: TradeNotice) {
  return formatAddress(province, city, area, address_detail)
}
function formatTransportDestination({ to_province, to_city, to_area, to_address_detail }: TradeNotice) {
  return formatAddress(to_province, to_city, to_area, to_address_detail)
}
/** Replaces an empty value with 无 ("none"). */
const formatValueOrNone = (value?: Numeric) => value || '无'

/** Returns the rows on the card of a notice, which depend on the list that contains the card. */
export function getNoticeCardRows(
  notice: TradeNotice,
  kind: NoticeKind,
  list: 'publicList' | 'ownList' | 'publishingCentre',
): KeyValueRow[] {
  const isOwnList = list === 'ownList'
  if (kind === 'price') {
    return [
      ['发布地区', formatNoticeRegion(notice)],
      ['品种', notice.pinzhong],
      ['价格', formatPricePerJin(notice.price)],
      ['发布时间', formatRelativeDate(notice.create_at)],
    ]
  }
  if (kind === 'transport') {
    return [
      ['货物名称', notice.pinzhong],
      ['发货地址', formatNoticeAddress(notice)],
      ['发货时间', notice.timeb],
      ['收货地址', formatTransportDestination(notice)],
      ['交货时间', notice.time],
      ['数量', notice.num],
      [list === 'publishingCentre' ? '特殊要求' : '其它', formatValueOrNone(notice.content)],
    ]
  }
  if (list === 'publishingCentre') {
    return [
      ['品种', notice.pinzhong],
      ['交货时间', notice.time],
      ['交货地址', formatNoticeAddress(notice)],
      ['单价', formatPricePerJin(notice.price)],
      ['数量', addMissingUnit(notice.num, '头')],
      ['规格', notice.weight],
    ]
  }
  return [
    [isOwnList ? '产品名称' : '货物名称', notice.pinzhong],
    ['期望单价', notice.price],
    ['数量', notice.num],
    ['规格', notice.weight],
    ['交货时间', notice.time],
    [kind === 'sale' && !isOwnList ? '发货地址' : '交货地址', formatNoticeAddress(notice)],
  ]
}

/** Returns the rows of a notice's detail page. `cattle` stands for the legacy page, which shows purchases and sales. */
export function getNoticeDetailRows(notice: TradeNotice, kind: NoticeKind | 'cattle'): KeyValueRow[] {
  if (kind === 'price') {
    return [
      ['发布地址', formatNoticeRegion(notice)],
      ['品种', notice.pinzhong],
      ['价格', formatPricePerJin(notice.price)],
      ['发布时间', notice.create_at],
    ]
  }
  if (kind === 'transport') {
    return [
      ['货物名称', notice.pinzhong],
      ['发货地址', formatNoticeAddress(notice)],
      ['收货地址', formatTransportDestination(notice)],
      ['发货时间', notice.timeb],
      ['交货时间', notice.time],
      ['数量', formatValueOrNone(notice.num)],
      ['规格', formatValueOrNone(notice.weight)],
      ['其它', formatValueOrNone(notice.content)],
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
      ['交货地址', formatNoticeAddress(notice)],
      ['其他内容', formatValueOrNone(notice.content)],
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
    [isSalePage ? '发货地址' : '交货地址', formatNoticeAddress(notice)],
    ['交货时间', notice.time],
    [isSalePage ? '其它' : '其他', formatValueOrNone(notice.content)],
    ['联系人', notice.user_name],
    ['联系电话', notice.user_phone],
  ]
}

/** Whether a path in `TradeNotice.imgs` is a video. All other paths are pictures. */
export const isVideoPath = (path: string) => /\.(mov|mp4)$/i.test(path)
