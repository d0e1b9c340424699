import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { createPhoneRow } from '../createPhoneRow.ts'

/** Values of `TradeDocument.type`. */
export const DocumentType = { purchaseOrder: 1, settlement: 3, deliveryReceipt: 4, boxedProducts: 8 } as const

/** Values of `TradeDocument.status`: whether the other company has confirmed the document. */
export const DocumentStatus = { unconfirmed: 1, confirmed: 2 } as const

/**
 * A purchase order, delivery receipt or settlement statement between a buyer and a supplier of cattle or feed.
 * Quantities and amounts are strings because users type them freely.
 */
export interface TradeDocument {
  id?: number
  type?: Numeric
  status?: Numeric
  order_num?: string
  create_at?: string
  /** Time of the confirmation. */
  get_time?: string
  /** ID of the purchase order that a delivery receipt refers to. */
  caigou_id?: Numeric
  /** Name of the agreement that the document belongs to. */
  wenjian_name?: string
  /** Number of the agreement that the document belongs to, despite the field's name. */
  hetong_name?: string
  /** Number on the printed copy of this document. */
  hetong_num?: string
  /** The buyer, called party A (甲方) in the document. */
  merchant_id?: Numeric
  merchant_name?: string
  merchant_user?: string
  merchant_user_phone?: string
  /** The supplier, called party B (乙方) in the document. */
  yifang_name?: string
  yifang_user?: string
  yifang_phone?: string
  /** Breed of the cattle, or name of another product. */
  pinming?: string
  /** Weight range of a single animal or package, in kilograms. */
  guige?: string
  /** Quantity, including its unit. */
  shuliang?: string
  /** Price per kilogram. */
  junjia?: string
  all_weight?: string
  /** Total price of the products. */
  jine?: string
  /** Advance payment and first instalment. */
  yuji_jine?: string
  first_price?: string
  /** Place of dispatch and place of delivery. */
  fahuodidian?: string
  shouhuodidian?: string
  /** Delivery date. It is an estimate in purchase orders, and the actual date in later documents. */
  jiaohuoriqi?: string
  /** Technical service fee. */
  jishufei?: string
  /** Estimated and actual freight costs. */
  yunfei?: string
  shji_yunfei?: string
  /** Contract penalty, which raises or lowers the final price, and its reason. */
  weiyuejin?: string
  weiyue_descc?: string
  /** Final price in digits, and in Chinese financial numerals. */
  shiji_jine?: string
  big_shiji_jine?: string
  /** Expected purchase date. Only purchases of boxed products have one. */
  caigouriqi?: string
  /** Total price of boxed products, in Chinese financial numerals. */
  big_jine?: string
  goods?: BoxedProduct[] | null
}

interface BoxedProduct {
  goods_name?: string
  /** Net weight of a box, in grams. */
  goods_guige?: Numeric
  goods_num?: Numeric
  goods_price?: Numeric
  goods_money?: Numeric
}

export const documentTitles = {
  [DocumentType.purchaseOrder]: '货物采购单',
  [DocumentType.deliveryReceipt]: '收货确认函',
  [DocumentType.settlement]: '货款结算单',
}

/** Tabs of a document list, as pairs of document type and title. */
export const documentTabs = [DocumentType.purchaseOrder, DocumentType.deliveryReceipt, DocumentType.settlement].map(
  (type) => [type, documentTitles[type]] as const,
)
/** A document type that has its own tab. */
export type ListedDocumentType = (typeof documentTabs)[number][0]

/** Buyers confirm settlement statements. Suppliers confirm all other documents. */
const needsSupplierConfirmation = (type: Numeric) => Number(type) !== DocumentType.settlement

/** Returns the representative who has to confirm a document: that of the buyer (甲方) or that of the supplier (乙方). */
export function getDocumentConfirmer(document: TradeDocument, type: Numeric) {
  if (needsSupplierConfirmation(type)) {
    return { party: '乙方', name: document.yifang_user, phone: document.yifang_phone }
  }
  return { party: '甲方', name: document.merchant_user, phone: document.merchant_user_phone }
}

const getDocumentBuyerRows = (document: TradeDocument): KeyValueRow[] => [
  ['甲方（需求方）', document.merchant_name],
  ['甲方制表人', document.merchant_user],
  createPhoneRow('甲方电话', document.merchant_user_phone),
]

const getDocumentSupplierRows = (document: TradeDocument): KeyValueRow[] => [
  ['乙方（供货方）', document.yifang_name],
  ['乙方确认人', document.yifang_user],
  createPhoneRow('乙方电话', document.yifang_phone),
]

const getBoxedProductRows = (product: BoxedProduct): KeyValueRow[] => [
  ['品名', product.goods_name],
  ['规格(g)', product.goods_guige],
  ['预计数量(盒)', product.goods_num],
  ['预计单价(元/盒)', product.goods_price],
  ['预计总计金额(元)', product.goods_money],
]

const getBoxedPurchaseSections = (document: TradeDocument): KeyValueRow[][] => [
  [
    ['订单编号', document.order_num],
    ['采购编号', document.hetong_num],
  ],
  [...getDocumentBuyerRows(document), ['收货地点', document.shouhuodidian]],
  getDocumentSupplierRows(document),
  [
    ['预计采购日期', document.caigouriqi],
    ['预计交货日期', document.jiaohuoriqi],
    ['总金额(元)', document.jine],
    ['总计金额(大写)', document.big_jine],
  ],
  ...(document.goods ?? []).map(getBoxedProductRows),
]

/**
 * Returns how a document refers to itself: "this order", "this receipt" or "this statement". Purchase order pages call
 * every document an order.
 */
function getDocumentSelfReference(type: number, isOrderPage: boolean) {
  if (isOrderPage || type === DocumentType.purchaseOrder) return '本订单'
  return type === DocumentType.deliveryReceipt ? '本函' : '本结算单'
}

/**
 * The total of a purchase order is always called estimated (预估). The totals of other documents are called actual
 * (实际) on purchase order pages, and estimated elsewhere.
 */
function getTotalPriceLabel(type: number, isOrderPage: boolean) {
  if (type === DocumentType.purchaseOrder) return '预估货物总金额(元)'
  return isOrderPage ? '实际货物总金额(元)' : '预估结算货款总金额(元)'
}

/** Returns the rows about payments. Purchase order pages leave out the service fee and the freight costs. */
function getDocumentPaymentRows(document: TradeDocument, isOrderPage: boolean): KeyValueRow[] {
  const firstInstalment: KeyValueRow = ['第一期货款(元)', document.first_price]
  const advancePayment: KeyValueRow = ['预付款金额(元)', document.yuji_jine]
  if (isOrderPage) return [advancePayment, firstInstalment]
  return [firstInstalment, advancePayment, ['技术服务费', document.jishufei], ['预估运费', document.yunfei]]
}

/**
 * Returns the rows about the final price. Purchase orders have none, because their price is only an estimate. Purchase
 * order pages also leave out the final price of settlement statements.
 */
function getDocumentFinalPriceRows(document: TradeDocument, isOrderPage: boolean): KeyValueRow[] {
  const isDeliveryReceipt = Number(document.type) === DocumentType.deliveryReceipt
  const isSettlement = Number(document.type) === DocumentType.settlement
  const showFinalPrice = isDeliveryReceipt || (isSettlement && !isOrderPage)
  if (!showFinalPrice) return []
  const estimatedFreight: KeyValueRow = ['运费', document.yunfei]
  const actualFreight: KeyValueRow = ['实际运费', document.shji_yunfei]
  return [
    isOrderPage ? estimatedFreight : actualFreight,
    ['增加或减少违约金额(元)', document.weiyuejin],
    ['违约事项', document.weiyue_descc],
    ['实际结算货款总金额(元)', document.shiji_jine],
    ['实际结算货款总金额(大写)', document.big_shiji_jine],
  ]
}

/**
 * Returns the rows of a document, grouped into sections. Purchase order pages show fewer rows, and treat every document
 * as created by the buyer.
 */
export function getDocumentSections(document: TradeDocument, isOrderPage = false): KeyValueRow[][] {
  const type = Number(document.type)
  if (type === DocumentType.boxedProducts && !isOrderPage) return getBoxedPurchaseSections(document)

  const isOrder = type === DocumentType.purchaseOrder
  const isConfirmed = Number(document.status) === DocumentStatus.confirmed
  const isCreatedByBuyer = isOrderPage || isOrder || type === DocumentType.deliveryReceipt
  const createdAt: KeyValueRow = [isCreatedByBuyer ? '甲方制表时间' : '乙方制表时间', document.create_at]
  const confirmedAt: KeyValueRow = [isCreatedByBuyer ? '乙方确认时间' : '甲方确认时间', document.get_time]
  return [
    [
      ['订单编号', document.order_num],
      ['协议名称', document.wenjian_name],
      ['协议编号', document.hetong_name],
      [`${getDocumentSelfReference(type, isOrderPage)}对应纸质版编号`, document.hetong_num],
    ],
    getDocumentBuyerRows(document),
    getDocumentSupplierRows(document),
    [
      ['品种', document.pinming],
      ['重量范围(公斤/单位)', document.guige],
      [isOrder ? '预计数量(单位)' : '数量(单位)', document.shuliang],
      ['单价(元/公斤)', document.junjia],
      ['总重量(单位)', document.all_weight],
      [isOrder ? '预估货物到岸时间' : '货物实际到岸时间', document.jiaohuoriqi],
    ],
    [
      [getTotalPriceLabel(type, isOrderPage), document.jine],
      ...getDocumentPaymentRows(document, isOrderPage),
      ...getDocumentFinalPriceRows(document, isOrderPage),
    ],
    isConfirmed ? [createdAt, confirmedAt] : [createdAt],
    [
      ['甲方指定到岸地点', document.shouhuodidian],
      ['乙方发货地点', document.fahuodidian],
    ],
  ]
}

const priceFormulas: Record<number, string> = {
  [DocumentType.purchaseOrder]: '预估货物总金额(元)=预估到岸货物总重量(单位)*到岸货物整车过磅均价(元/单位)。',
  [DocumentType.deliveryReceipt]: '实际货款总金额(元)=到岸货物实际总重量(单位)*到岸货物整车过磅均价(元/单位)。',
  [DocumentType.settlement]:
    '实际结算货款总金额(元)=到岸货物实际总重量(单位)*到岸货物整车过磅均价(元/单位)-运费(元)-增加或减少违约金额(元)。',
}

/** Returns the title that a document's clauses contain. Boxed purchases use the title of settlement statements. */
function getDocumentTitleForClauses(type: number) {
  if (type === DocumentType.purchaseOrder || type === DocumentType.deliveryReceipt) return documentTitles[type]
  return documentTitles[DocumentType.settlement]
}

/** Returns the standard clauses at the end of a document. */
export function getDocumentClauses(document: TradeDocument) {
  const type = Number(document.type)
  const title = `《${getDocumentTitleForClauses(type)}》`
  const buyer = document.merchant_name ?? ''
  const supplier = document.yifang_name ?? ''
  const formula = priceFormulas[type]
  const formulaClauses = formula ? [`2、${formula}`] : []
  return [
    `1、甲方【${buyer}】和乙方【${supplier}】一致同意，本订单只要有甲方制表具体时间和乙方确认具体时间后立即生效，作为对应协议附件，具有同等法律效力。` +
      `若纸质版${title}和在【Lumaro】平台下载对应的该份${title}电子版出现不一致时，以在【Lumaro】平台下载对应的该份${title}电子版为准。`,
    ...formulaClauses,
    '3、表中所有均价及货款金额均含税。',
  ]
}

const buyerLabel = '甲方(需求方)'
const supplierLabel = '乙方(供货方)'

/**
 * Returns the label of the user's trading partner, who is either the buyer or the supplier. Only pass `typeToConfirm`
 * for documents that the user has to confirm. Otherwise, the user has created the document.
 */
export function getTradingPartnerLabel(document: TradeDocument, typeToConfirm?: Numeric) {
  const type = typeToConfirm ?? document.type ?? DocumentType.purchaseOrder
  const isSupplierConfirming = needsSupplierConfirmation(type)
  const confirmerLabel = isSupplierConfirming ? supplierLabel : buyerLabel
  const creatorLabel = isSupplierConfirming ? buyerLabel : supplierLabel
  const isUserConfirming = typeToConfirm !== undefined
  return isUserConfirming ? creatorLabel : confirmerLabel
}

/** Returns the rows with the numbers of a document and its agreement. */
function getDocumentNumberRows(document: TradeDocument, isUserConfirming: boolean): KeyValueRow[] {
  const agreementNumber: KeyValueRow = ['协议编号', document.hetong_name]
  const printedCopyNumber: KeyValueRow = ['本订单对应纸质版编号', document.hetong_num]
  if (!isUserConfirming) return [['协议名称', document.wenjian_name], agreementNumber, printedCopyNumber]
  // Purchases of boxed products have no agreement. Their `hetong_num` is the purchase number.
  if (Number(document.type) === DocumentType.boxedProducts) return [['采购编号', document.hetong_num]]
  return [printedCopyNumber, agreementNumber]
}

/** Lists the products of a document and the number of boxes of each product, such as "牛腱子120盒，牛腩80盒". */
const formatBoxedProducts = ({ goods }: TradeDocument) =>
  (goods ?? [])
    .map(({ goods_name, goods_num }) => [goods_name, goods_num && `${goods_num}盒`].filter(Boolean).join(''))
    .filter(Boolean)
    .join('，')

/** Labels for the total price on a document's card, depending on the type of document. */
export const totalPriceLabels = {
  boxed: '总金额(元)',
  estimated: '预估货物总金额(元)',
  final: '实际结算货款总金额(元)',
}

/** Returns the rows that tell the user which price and which products they are about to confirm. */
function getPriceAndProductRows(document: TradeDocument, type: Numeric): KeyValueRow[] {
  if (Number(type) === DocumentType.boxedProducts) {
    return [
      [totalPriceLabels.boxed, document.jine],
      ['品名', formatBoxedProducts(document)],
    ]
  }
  const isOrder = Number(type) === DocumentType.purchaseOrder
  return [
    isOrder ? [totalPriceLabels.estimated, document.jine] : [totalPriceLabels.final, document.shiji_jine],
    ['品种', document.pinming],
    ['数量', document.shuliang],
  ]
}

/**
 * Returns the rows that a list shows for a document. Only pass `typeToConfirm`, the type of the current tab, for
 * documents that the user has to confirm.
 */
export function getDocumentCardRows(document: TradeDocument, typeToConfirm?: Numeric): KeyValueRow[] {
  const isUserConfirming = typeToConfirm !== undefined
  const numberAndPartnerRows: KeyValueRow[] = [
    ['订单编号', document.order_num],
    ...getDocumentNumberRows(document, isUserConfirming),
    [buyerLabel, document.merchant_name],
    [supplierLabel, document.yifang_name],
  ]
  if (!isUserConfirming) return [...numberAndPartnerRows, ['甲方制表时间', document.create_at]]

  // Suppliers create settlement statements. Buyers create all other documents that somebody has to confirm.
  const isCreatedBySupplier = Number(typeToConfirm) === DocumentType.settlement
  return [
    ...numberAndPartnerRows,
    ...getPriceAndProductRows(document, document.type ?? typeToConfirm),
    [isCreatedBySupplier ? '乙方制表时间' : '甲方制表时间', document.create_at],
  ]
}
