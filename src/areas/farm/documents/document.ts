import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'

/** What two firms agree on about a load of cattle. Party A buys, party B supplies; amounts are texts as typed. */
export interface TradeDocument {
  id?: number
  type?: Numeric
  /** 1 waits for the other party, 2 confirmed. */
  status?: Numeric
  order_num?: string
  create_at?: string
  get_time?: string
  /** The purchase order that a letter goes back to. */
  caigou_id?: Numeric
  /** Name and number of the agreement, and the number of this document on paper. */
  wenjian_name?: string
  hetong_name?: string
  hetong_num?: string
  merchant_id?: Numeric
  merchant_name?: string
  merchant_user?: string
  merchant_user_phone?: string
  yifang_name?: string
  yifang_user?: string
  yifang_phone?: string
  pinming?: string
  guige?: string
  shuliang?: string
  junjia?: string
  all_weight?: string
  jine?: string
  yuji_jine?: string
  first_price?: string
  fahuodidian?: string
  shouhuodidian?: string
  jiaohuoriqi?: string
  jishufei?: string
  yunfei?: string
  shji_yunfei?: string
  weiyuejin?: string
  weiyue_descc?: string
  shiji_jine?: string
  big_shiji_jine?: string
  /** Boxed goods alone have these. */
  caigouriqi?: string
  big_jine?: string
  goods?: BoxedGoods[] | null
}

interface BoxedGoods {
  goods_name?: string
  goods_guige?: Numeric
  goods_num?: Numeric
  goods_price?: Numeric
  goods_money?: Numeric
}

export const [purchase, statement, letter, boxed] = [1, 3, 4, 8] as const
export const [open, confirmed] = [1, 2] as const

export const documentTitles = { [purchase]: '货物采购单', [letter]: '收货确认函', [statement]: '货款结算单' }
/** The kinds that lists are asked for, in the order of their tabs. */
export const documentTabs = [purchase, letter, statement].map((type) => [type, documentTitles[type]] as const)
export type ListedType = (typeof documentTabs)[number][0]

const titleOf = (type: number) =>
  type === purchase || type === letter ? documentTitles[type] : documentTitles[statement]

/** Who has to confirm a document of this kind: party A draws up orders and letters, party B the statement. */
export const confirmerOf = (one: TradeDocument, type: Numeric) =>
  Number(type) === statement
    ? { party: '甲方', user: one.merchant_user, phone: one.merchant_user_phone }
    : { party: '乙方', user: one.yifang_user, phone: one.yifang_phone }

const parties = (one: TradeDocument): KeyValueRow[][] => [
  [
    ['甲方（需求方）', one.merchant_name],
    ['甲方制表人', one.merchant_user],
    ['甲方电话', one.merchant_user_phone],
  ],
  [
    ['乙方（供货方）', one.yifang_name],
    ['乙方确认人', one.yifang_user],
    ['乙方电话', one.yifang_phone],
  ],
]

function boxedRows(one: TradeDocument): KeyValueRow[][] {
  const [buyer, supplier] = parties(one)
  return [
    [
      ['订单编号', one.order_num],
      ['采购编号', one.hetong_num],
    ],
    [...buyer!, ['收货地点', one.shouhuodidian]],
    supplier!,
    [
      ['预计采购日期', one.caigouriqi],
      ['预计交货日期', one.jiaohuoriqi],
      ['总金额(元)', one.jine],
      ['总计金额(大写)', one.big_jine],
    ],
    ...(one.goods ?? []).map((goods): KeyValueRow[] => [
      ['品名', goods.goods_name],
      ['规格(g)', goods.goods_guige],
      ['预计数量(盒)', goods.goods_num],
      ['预计单价(元/盒)', goods.goods_price],
      ['预计总计金额(元)', goods.goods_money],
    ]),
  ]
}

/**
 * What a document says, part by part. The `copy` that a list of purchase orders hands on tells less, and always in the
 * words of party A.
 */
export function documentRows(one: TradeDocument, copy = false): KeyValueRow[][] {
  const type = Number(one.type)
  if (type === boxed && !copy) return boxedRows(one)
  const ordered = type === purchase
  const byA = copy || ordered || type === letter
  const settled = type === letter || (type === statement && !copy)
  const paper = copy || ordered ? '本订单' : type === letter ? '本函' : '本结算单'
  const sum = ordered ? '预估货物总金额(元)' : copy ? '实际货物总金额(元)' : '预估结算货款总金额(元)'
  const payments: KeyValueRow[] = [
    ['第一期货款(元)', one.first_price],
    ['预付款金额(元)', one.yuji_jine],
  ]
  return [
    [
      ['订单编号', one.order_num],
      ['协议名称', one.wenjian_name],
      ['协议编号', one.hetong_name],
      [`${paper}对应纸质版编号`, one.hetong_num],
    ],
    ...parties(one),
    [
      ['品种', one.pinming],
      ['重量范围(公斤/单位)', one.guige],
      [ordered ? '预计数量(单位)' : '数量(单位)', one.shuliang],
      ['单价(元/公斤)', one.junjia],
      ['总重量(单位)', one.all_weight],
      [ordered ? '预估货物到岸时间' : '货物实际到岸时间', one.jiaohuoriqi],
    ],
    [
      [sum, one.jine],
      ...(copy ? payments.toReversed() : payments),
      ...(copy
        ? []
        : ([
            ['技术服务费', one.jishufei],
            ['预估运费', one.yunfei],
          ] satisfies KeyValueRow[])),
      ...(settled
        ? ([
            copy ? ['运费', one.yunfei] : ['实际运费', one.shji_yunfei],
            ['增加或减少违约金额(元)', one.weiyuejin],
            ['违约事项', one.weiyue_descc],
            ['实际结算货款总金额(元)', one.shiji_jine],
            ['实际结算货款总金额(大写)', one.big_shiji_jine],
          ] satisfies KeyValueRow[])
        : []),
    ],
    [
      [byA ? '甲方制表时间' : '乙方制表时间', one.create_at],
      ...(Number(one.status) === confirmed ? [[byA ? '乙方确认时间' : '甲方确认时间', one.get_time] as const] : []),
    ],
    [
      ['甲方指定到岸地点', one.shouhuodidian],
      ['乙方发货地点', one.fahuodidian],
    ],
  ]
}

const sums: Record<number, string> = {
  [purchase]: '预估货物总金额(元)=预估到岸货物总重量(单位)*到岸货物整车过磅均价(元/单位)。',
  [letter]: '实际货款总金额(元)=到岸货物实际总重量(单位)*到岸货物整车过磅均价(元/单位)。',
  [statement]:
    '实际结算货款总金额(元)=到岸货物实际总重量(单位)*到岸货物整车过磅均价(元/单位)-运费(元)-增加或减少违约金额(元)。',
}

/** What holds for every document of a kind. */
export function clauses(one: TradeDocument) {
  const type = Number(one.type)
  const title = `《${titleOf(type)}》`
  const [buyer, supplier] = [one.merchant_name ?? '', one.yifang_name ?? '']
  return [
    `1、甲方【${buyer}】和乙方【${supplier}】一致同意，本订单只要有甲方制表具体时间和乙方确认具体时间后立即生效，作为对应协议附件，具有同等法律效力。` +
      `若纸质版${title}和在【Lumaro】平台下载对应的该份${title}电子版出现不一致时，以在【Lumaro】平台下载对应的该份${title}电子版为准。`,
    ...(sums[type] ? [`2、${sums[type]}`] : []),
    '3、表中所有均价及货款金额均含税。',
  ]
}

const [partyA, partyB] = ['甲方(需求方)', '乙方(供货方)']

/** Whom a document in a list is agreed with: party A draws up all but the statement, and the other one confirms it. */
export const otherParty = (one: TradeDocument, toConfirm?: Numeric) =>
  (confirmerOf(one, toConfirm ?? one.type ?? purchase).party === '乙方') === (toConfirm === undefined) ? partyB : partyA

/** A document in a list. Where it waits for a confirmation, the list's kind says who has drawn it up. */
export function listedRows(one: TradeDocument, toConfirm?: Numeric): KeyValueRow[] {
  const paper: KeyValueRow = ['本订单对应纸质版编号', one.hetong_num]
  const agreement: KeyValueRow = ['协议编号', one.hetong_name]
  const numbers: KeyValueRow[] =
    toConfirm === undefined
      ? [['协议名称', one.wenjian_name], agreement, paper]
      : Number(one.type) === boxed
        ? [['采购编号', one.hetong_num]]
        : [paper, agreement]
  return [
    ['订单编号', one.order_num],
    ...numbers,
    [partyA, one.merchant_name],
    [partyB, one.yifang_name],
    [Number(toConfirm) === statement ? '乙方制表时间' : '甲方制表时间', one.create_at],
  ]
}
