import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatAddress } from '@/common/formatAddress'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { PagePath } from '@/runtime/pages'

/** What somebody has put on the farmers' trade board. Amounts are texts as typed, such as "26-32". */
export interface TradeNotice {
  id?: number
  /** 1 purchase or sale, 2 transport, 3 reference price. */
  info_type?: Numeric
  /** Of the first: 1 purchase, anything else a sale. */
  type?: Numeric
  new_type?: string
  pinzhong?: string
  num?: Numeric
  weight?: Numeric
  price?: Numeric
  province?: string
  city?: string
  area?: string
  address_detail?: string
  to_province?: string
  to_city?: string
  to_area?: string
  to_address_detail?: string
  time?: string
  timeb?: string
  content?: string
  user_name?: string
  user_phone?: Numeric
  /** 0 under review, 1 approved, 2 refused. */
  status?: Numeric
  /** 1 on the board, 2 taken down. */
  state?: Numeric
  create_at?: string
  imgs?: string[] | null
}

export type Kind = 'purchase' | 'sale' | 'transport' | 'price'

interface KindOfNotice {
  tab: string
  /** What lists ask the server for. */
  asks: { info_type: 1 | 2 | 3; type?: 1 | 2 }
  form: PagePath
  detail: PagePath
  /** What a reader can publish in turn: the words, and the purpose of his notice. */
  reply?: { text: string; type: 1 | 2 }
}

const tradeForm = 'pages/buysellcattle/cattel_order'

export const kinds: Record<Kind, KindOfNotice> = {
  purchase: {
    tab: '采购信息',
    asks: { info_type: 1, type: 1 },
    form: tradeForm,
    detail: 'pages/buysellcattle/buydetail',
    reply: { text: '我要销售', type: 2 },
  },
  sale: {
    tab: '销售信息',
    asks: { info_type: 1, type: 2 },
    form: tradeForm,
    detail: 'pages/buysellcattle/selldetail',
    reply: { text: '我要购买', type: 1 },
  },
  transport: {
    tab: '运输信息',
    asks: { info_type: 2 },
    form: 'pages/buysellcattle/transport',
    detail: 'pages/buysellcattle/yunshudetail',
  },
  price: {
    tab: '价格信息',
    asks: { info_type: 3 },
    form: 'pages/buysellcattle/addprice',
    detail: 'pages/buysellcattle/pricedetail',
  },
}
/** Those that everybody can read on the board. */
export const boardKinds: Kind[] = ['purchase', 'sale', 'transport']
export const tabsOf = (shown: Kind[]) => shown.map((kind) => [kind, kinds[kind].tab] as const)

export const isPurchase = ({ type }: TradeNotice) => isSameNumber(type, 1)
export const onBoard = ({ state }: TradeNotice) => isSameNumber(state, 1)

/** What a tap on a row opens. The mark `flag` tells that it comes from the board, where even its owner only reads. */
export function detailOf(notice: TradeNotice, kind: Kind, flag?: number) {
  const trade = kind === 'purchase' || kind === 'sale'
  const { detail } = kinds[trade ? (isPurchase(notice) ? 'purchase' : 'sale') : kind]
  return [detail, { id: notice.id, ...(trade && { type: notice.type }), ...(flag && { flag }) }] as const
}

/** Where a notice is seen: on the board, among one's own, in detail by its owner or anybody else, on the older page. */
export type Place = 'board' | 'own' | 'owner' | 'reader' | 'older'

/** The result of the review, and the picture that says so. */
export const stamps = {
  审核中: '/f9ef5a562f4b55ac5b57e55fd0665bf5.png',
  已通过: '/41111b126c4cc0ff9eab8f3e1fba5300.png',
  未通过: '/bfd83113ffd4219b114206a13306212b.png',
}
export type Stamp = keyof typeof stamps

const results = new Map<string, Stamp>([
  ['0', '审核中'],
  ['1', '已通过'],
  ['2', '未通过'],
])
const forOwner = (place: Place) => place !== 'board' && place !== 'reader'

export function stampOf(notice: TradeNotice, place: Place): Stamp | undefined {
  const stamp = results.get(String(notice.status))
  if (place === 'older') return stamp === '审核中' && onBoard(notice) ? stamp : undefined
  if (stamp === '已通过') return stamp
  if (!forOwner(place)) return undefined
  // Among one's own, a refusal stays to be seen, and so does the review of a price.
  const stays = place === 'own' && (stamp === '未通过' || isSameNumber(notice.info_type, 3))
  return onBoard(notice) || stays ? stamp : undefined
}

export type Control = '下架' | '已下架' | '审核未通过，重新申请'

/** What its owner can do about it, or has done. */
export function controlOf(notice: TradeNotice, place: Place): Control | undefined {
  const result = results.get(String(notice.status))
  if (!result || !forOwner(place)) return undefined
  if (result !== '未通过') return onBoard(notice) ? '下架' : '已下架'
  return place === 'own' || onBoard(notice) ? '审核未通过，重新申请' : undefined
}

/** What was typed may have its unit already, or be no number at all: 面议. */
const withUnit = (amount: Numeric = '', unit: string) => (/\d$/.test(String(amount)) ? `${amount}${unit}` : amount)
const perJin = (price?: Numeric) => withUnit(price, '元/斤')
const region = ({ province, city, area }: TradeNotice) => formatAddress(province, city, area)
const from = (one: TradeNotice) => formatAddress(one.province, one.city, one.area, one.address_detail)
const to = (one: TradeNotice) => formatAddress(one.to_province, one.to_city, one.to_area, one.to_address_detail)
const orNone = (value?: Numeric) => value || '无'

/** A notice in a list: on the board, among one's own, or on the publishing centre's first page. */
export function rowFacts(one: TradeNotice, kind: Kind, place: 'board' | 'own' | 'centre'): KeyValueRow[] {
  const own = place === 'own'
  if (kind === 'price') {
    return [
      ['发布地区', region(one)],
      ['价格', perJin(one.price)],
    ]
  }
  if (kind === 'transport') {
    return [
      ['货物名称', one.pinzhong],
      ['发货地址', from(one)],
      ['发货时间', own ? one.timeb : ''],
      ['收货地址', to(one)],
      ['交货时间', own ? one.time : ''],
      [place === 'centre' ? '特殊要求' : '其它', orNone(one.content)],
    ]
  }
  if (place === 'centre') {
    return [
      ['品种', one.pinzhong],
      ['交货时间', one.time],
      ['交货地址', from(one)],
      ['单价', perJin(one.price)],
      ['数量', withUnit(one.num, '头')],
    ]
  }
  return [
    [own ? '产品名称' : '货物名称', one.pinzhong],
    ['期望单价', one.price],
    ['数量', one.num],
    ['交货时间', one.time],
    [kind === 'sale' && !own ? '发货地址' : '交货地址', from(one)],
  ]
}

/** The whole notice, but for its pictures. `cattle` is the older page's way to tell a purchase or sale. */
export function detailFacts(one: TradeNotice, kind: Kind | 'cattle'): KeyValueRow[] {
  if (kind === 'price') {
    return [
      ['发布地址', region(one)],
      ['价格', perJin(one.price)],
    ]
  }
  if (kind === 'transport') {
    return [
      ['货物名称', one.pinzhong],
      ['发货地址', from(one)],
      ['收货地址', to(one)],
      ['发货时间', one.timeb],
      ['交货时间', one.time],
      ['数量', orNone(one.num)],
      ['规格', orNone(one.weight)],
      ['其它', orNone(one.content)],
      ['联系电话', one.user_phone],
    ]
  }
  if (kind === 'cattle') {
    return [
      ['目的', isPurchase(one) ? '买牛' : '卖牛'],
      ['品种', one.pinzhong],
      ['数量', one.num],
      ['重量', one.weight],
      ['期望单价', one.price],
      ['交货地址', from(one)],
      ['其他内容', orNone(one.content)],
      ['联系人', one.user_name],
      ['手机号码', one.user_phone],
    ]
  }
  const sale = kind === 'sale'
  return [
    ['发布目的', isPurchase(one) ? '采购' : '销售'],
    ['产品分类', one.new_type],
    ['产品名称', one.pinzhong],
    ['数量', one.num],
    ['规格', one.weight],
    ['期望单价', one.price],
    [sale ? '发货地址' : '交货地址', from(one)],
    ['交货时间', one.time],
    [sale ? '其它' : '其他', orNone(one.content)],
    ['联系人', one.user_name],
    ['联系电话', one.user_phone],
  ]
}

/** A notice keeps videos among its pictures. */
export const isVideo = (path: string) => /\.(mov|mp4)$/i.test(path)
