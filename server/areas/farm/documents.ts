/*
 * Keeps trade documents between two companies and takes them from creation to confirmation by SMS
 * code. A document belongs to the company of the person who created it and starts unconfirmed. The
 * person whose phone number matches the document's confirmer can then request a code and confirm
 * it, after which the creator can no longer delete it. The handlers share the `documents` table,
 * which starts with samples built from the order templates below. A delivery receipt can only be
 * created from an existing purchase order of the same company.
 */
import {
  DocumentStatus,
  DocumentType,
  getDocumentConfirmer,
  type TradeDocument,
} from '../../../src/areas/farm/documents/tradeDocument.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { getHerd } from '../../data/farm.ts'
import { findManagedFarmId } from '../../data/farmPeople.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatDateFromNow, formatHoursAgo } from '../../tables.ts'

const { purchaseOrder, deliveryReceipt, settlement, boxedProducts } = DocumentType
const { unconfirmed, confirmed } = DocumentStatus

/**
 * `creatorId` is for access checks on the server, and `toTradeDocument` removes it before a
 * document is sent to the app.
 */
interface StoredDocument extends TradeDocument {
  id: number
  /** ID of the shop whose owner or staff created the document. */
  creatorId: number
  type: number
  status: number
}

/**
 * The IDs follow the order of the names: 31, 32 and 33. Inserting a name anywhere but at the end
 * would shift the IDs of those after it, while documents may already hold the old ones in
 * `wuliu_mer_id`.
 */
const logisticsCompanies = ['青禾顺达冷链', '石桥牲畜运输队', '重庆渝牛物流'].map((merchant_name, index) => ({
  id: 31 + index,
  merchant_name,
}))

/** Returns the company that a person represents: the farm that they manage, or else their own shop. */
function findCompanyByPerson(person: Person) {
  // The farm takes precedence, so somebody who manages a farm and also owns a shop acts for the
  // farm in all document methods.
  const farmId = findManagedFarmId(person)
  // Each farm is also stored as a shop.
  return farmId ? findShopById(farmId) : findShopByOwner(person.id)
}

/**
 * The phone number and personal name come from the shop owner's user record, not from the shop.
 * The shop ID must exist, but a missing owner is tolerated and leaves those two fields blank.
 */
function getCompanyContact(shopId: number) {
  const { user_id: ownerId, merchant_name } = findShopById(shopId)!
  const owner = findPersonById(ownerId)
  return { phone: owner?.mobile ?? '', merchant_name, boss_name: owner?.record.user_nickname ?? '' }
}
/** Returns the buyer's name and contact details, with the field names of a trade document. */
function getDocumentBuyerFields(shopId: number) {
  const { phone, merchant_name, boss_name } = getCompanyContact(shopId)
  return { merchant_name, merchant_user: boss_name, merchant_user_phone: phone }
}
/** Returns the supplier's name and contact details, with the field names of a trade document (`yifang`: party B). */
function getDocumentSupplierFields(shopId: number) {
  const { phone, merchant_name, boss_name } = getCompanyContact(shopId)
  return { yifang_name: merchant_name, yifang_user: boss_name, yifang_phone: phone }
}

/** Creates a document number such as CG20260305812, which consists of CG, the creation date and the document's ID. */
const createDocumentNumber = (id: number, time: number) => `CG${formatTime(time, 'YYYYMMDD')}${id}`

/** Shop IDs of the companies in the sample documents. */
const [groceryId, farmId] = [11, 13]
/**
 * This runs while the module loads, so user 111 must already own a shop by then. Otherwise reading
 * `id` throws and the module can't be loaded.
 */
const porkShopId = findShopByOwner(111)!.id

/**
 * Template for the maize samples, in which the farm is the buyer. The figures agree with each
 * other: 200 bags of 50 make 10000公斤, and 10000 × 2.36 = 23600. They are stored as text, so
 * nothing recalculates the total when a sample overrides a field.
 */
const maizeOrder = {
  wenjian_name: '2026年饲料供应协议',
  hetong_name: 'SX-SL-2026-03',
  pinming: '饲用玉米',
  guige: '50',
  shuliang: '200袋',
  junjia: '2.36',
  all_weight: '10000公斤',
  jine: '23600',
  yuji_jine: '5000',
  first_price: '10000',
  fahuodidian: '重庆市重庆市江津区',
  fahuo_detail: '桑溪镇槐树街12号',
  shouhuodidian: '重庆市重庆市江津区',
  shouhuo_detail: '桑溪镇南坡6组',
  jishufei: '50',
  yunfei: '260',
  ...getDocumentBuyerFields(farmId),
  ...getDocumentSupplierFields(groceryId),
}
/**
 * Template for the cattle samples, in which the farm is the supplier instead. Here 14400公斤 × 28.40
 * = 408960, and 24 animals of 600 on average, the middle of the range in `guige`, give the 14400.
 */
const cattleOrder = {
  wenjian_name: '肉牛购销协议',
  hetong_name: 'NZS-RN-2026-11',
  pinming: '西门塔尔牛',
  guige: '550-650',
  shuliang: '24头',
  junjia: '28.40',
  all_weight: '14400公斤',
  jine: '408960',
  yuji_jine: '20000',
  first_price: '200000',
  fahuodidian: '重庆市重庆市江津区',
  fahuo_detail: '桑溪镇南坡6组',
  shouhuodidian: '四川省泸州市江阳区',
  shouhuo_detail: '南坡路17号屠宰场',
  jishufei: '240',
  yunfei: '1800',
  ...getDocumentBuyerFields(porkShopId),
  ...getDocumentSupplierFields(farmId),
}
/** Creates sample values for the final price, the actual freight costs, and a contract penalty for late delivery. */
const createSampleFinalPriceFields = (finalPrice: string, finalPriceInNumerals: string) => ({
  shji_yunfei: '280',
  weiyuejin: '-120',
  weiyue_descc: '晚到半天',
  shiji_jine: finalPrice,
  big_shiji_jine: finalPriceInNumerals,
})
/**
 * The line totals are 120 × 46 = 5520 and 80 × 72 = 5760, which add up to the 11280 in `jine`.
 * Change `big_jine` along with it, because it spells out the same amount in Chinese numerals.
 */
const boxedBeefPurchase = {
  goods: [
    { goods_name: '牛腱子', goods_guige: 500, goods_num: 120, goods_price: '46', goods_money: '5520' },
    { goods_name: '牛腩', goods_guige: 1000, goods_num: 80, goods_price: '72', goods_money: '5760' },
  ],
  caigouriqi: formatDateFromNow(2),
  jiaohuoriqi: formatDateFromNow(6),
  jine: '11280',
  big_jine: '壹万壹仟贰佰捌拾元整',
  shouhuodidian: '重庆市重庆市江津区人民路86号',
  ...getDocumentBuyerFields(porkShopId),
  ...getDocumentSupplierFields(farmId),
}

/**
 * The template fields are spread first, so the ID, type, status and numbers set here win over
 * fields of the same name. A confirmed sample is dated as confirmed three hours after its
 * creation: with an age of 170 hours, `get_time` lies 167 hours back.
 */
const createSampleDocument = (
  id: number,
  creatorId: number,
  type: number,
  status: number,
  ageInHours: number,
  fields: TradeDocument,
): StoredDocument => ({
  ...fields,
  id,
  creatorId,
  type,
  status,
  order_num: createDocumentNumber(id, hoursAgo(ageInHours)),
  hetong_num: `ZZ-2026-${id}`,
  create_at: formatHoursAgo(ageInHours),
  get_time: status === confirmed ? formatHoursAgo(ageInHours - 3) : '',
})

/**
 * Sample 803 is the receipt for order 802, so its `caigou_id` must change if that ID does. Its
 * final price of 23480 is the template's 23600 less the penalty of 120.
 */
const documents = table('tradeDocuments', (): StoredDocument[] => [
  createSampleDocument(801, farmId, purchaseOrder, unconfirmed, 5, {
    ...maizeOrder,
    jiaohuoriqi: `${formatDateFromNow(4)} 10:00`,
  }),
  createSampleDocument(802, farmId, purchaseOrder, confirmed, 170, {
    ...maizeOrder,
    jiaohuoriqi: `${formatDateFromNow(-3)} 10:00`,
    shuliang: '160袋',
  }),
  createSampleDocument(803, farmId, deliveryReceipt, unconfirmed, 60, {
    ...maizeOrder,
    ...createSampleFinalPriceFields('23480', '贰万叁仟肆佰捌拾元整'),
    caigou_id: 802,
    jiaohuoriqi: formatDateFromNow(-3),
  }),
  createSampleDocument(804, farmId, deliveryReceipt, confirmed, 700, {
    ...maizeOrder,
    ...createSampleFinalPriceFields('19760', '壹万玖仟柒佰陆拾元整'),
    jiaohuoriqi: formatDateFromNow(-30),
  }),
  createSampleDocument(805, porkShopId, purchaseOrder, unconfirmed, 9, {
    ...cattleOrder,
    jiaohuoriqi: `${formatDateFromNow(5)} 06:30`,
  }),
  createSampleDocument(806, porkShopId, purchaseOrder, confirmed, 400, {
    ...cattleOrder,
    jiaohuoriqi: `${formatDateFromNow(-15)} 06:30`,
    shuliang: '12头',
  }),
  createSampleDocument(807, farmId, settlement, unconfirmed, 30, {
    ...cattleOrder,
    ...createSampleFinalPriceFields('406760', '肆拾万陆仟柒佰陆拾元整'),
    jiaohuoriqi: formatDateFromNow(-15),
  }),
  createSampleDocument(808, farmId, settlement, confirmed, 900, {
    ...cattleOrder,
    ...createSampleFinalPriceFields('398200', '叁拾玖万捌仟贰佰元整'),
    jiaohuoriqi: formatDateFromNow(-40),
  }),
  createSampleDocument(809, groceryId, settlement, unconfirmed, 20, {
    ...maizeOrder,
    ...createSampleFinalPriceFields('23480', '贰万叁仟肆佰捌拾元整'),
    jiaohuoriqi: formatDateFromNow(-3),
  }),
  createSampleDocument(810, porkShopId, boxedProducts, unconfirmed, 12, boxedBeefPurchase),
])

/** Converts a stored document to the record that the API returns. */
const toTradeDocument = ({ creatorId, ...document }: StoredDocument): TradeDocument => document

/** Returns the type under which the app lists a document. Purchases of boxed products count as purchase orders. */
const getListedDocumentType = ({ type }: StoredDocument) => (type === boxedProducts ? purchaseOrder : type)
/** Whether a person's company created the document. */
function isDocumentCreator(person: Person, document: StoredDocument) {
  // Compares companies, not people, so everybody who represents the same farm shares its
  // documents. A person without a company gets `undefined` here, which matches no document.
  const company = findCompanyByPerson(person)
  return document.creatorId === company?.id
}
/** Whether a person is the company representative who has to confirm the document. */
function isDocumentConfirmer(person: Person, document: StoredDocument) {
  // The match is by phone number and not by user ID, because a new document holds the other party
  // only as the contact details entered in it.
  const confirmer = getDocumentConfirmer(document, document.type)
  return confirmer.phone === person.mobile
}

/** Creates a handler that lists trade documents. `hasRole` checks whether the user is the creator or the confirmer. */
const createDocumentListHandler = (hasRole: (person: Person, document: StoredDocument) => boolean) =>
  requireLogin(({ type, status, page }, { me }) => {
    // A missing or non-numeric type or status becomes `NaN`, which equals nothing, so the list is
    // then empty.
    const matches = documents.filter(
      (document) =>
        getListedDocumentType(document) === Number(type) && document.status === Number(status) && hasRole(me, document),
    )
    // Sorting comes before paging, so that the first page starts with the highest ID of the whole
    // list and not just of one page.
    const newestFirst = matches.toSorted((a, b) => b.id - a.id)
    return ok(paginate(newestFirst.map(toTradeDocument), page))
  })

/** Fields that users can fill in for both purchase orders and delivery receipts. */
const commonFields = [
  'merchant_name',
  'merchant_user',
  'merchant_user_phone',
  'wenjian_name',
  'hetong_name',
  'hetong_num',
  'yifang_name',
  'yifang_user',
  'yifang_phone',
  'pinming',
  'guige',
  'shuliang',
  'junjia',
  'all_weight',
  'jine',
  'yuji_jine',
  'first_price',
  'fahuodidian',
  'fahuo_province',
  'fahuo_city',
  'fahuo_area',
  'fahuo_detail',
  'shouhuodidian',
  'shouhuo_province',
  'shouhuo_city',
  'shouhuo_area',
  'shouhuo_detail',
  'jishufei',
]
/**
 * A receipt takes `yunfei` and `jiaohuoriqi` straight from the request. For a purchase order,
 * `addcaigou` fills the same two fields from `caigou_postage` and `daohuo_time`.
 */
const deliveryReceiptFields = [
  'yunfei',
  'shji_yunfei',
  'weiyuejin',
  'weiyue_descc',
  'shiji_jine',
  'big_shiji_jine',
  'jiaohuoriqi',
]
/**
 * A new order parameter must be added here or to `commonFields`, or else it won't be saved.
 */
const orderFields = [
  'car',
  'peizhi',
  'xiangchang',
  'zaizhong',
  'zaifang',
  'wuliu_mer_id',
  'wuliu_mer_name',
  'fahuo_timea',
  'daohuo_time',
  'xiehuoshijian',
  'caigou_typp',
  'caigou_descc',
  'caigou_good_img_thumbnail',
  'caigou_need_xinpian',
  'caigou_niu_need_xinpians',
  'caigou_niu_erbiao',
  'caigou_postage',
  'caigou_pay_type',
]
/**
 * The keys are checked in this order and the first gap ends the check. If both `yifang_name` and
 * `pinming` are missing, the user is only told about 乙方.
 */
const requiredFields = {
  wenjian_name: '协议名称',
  yifang_name: '乙方',
  yifang_user: '乙方确认人',
  pinming: '品种',
}

/**
 * Saves a new trade document, or returns an error reply if the input is incomplete. `additionalFields` names the
 * request parameters that only this type of document has.
 */
function createTradeDocument(
  creator: Person,
  type: number,
  params: Fields,
  additionalFields: string[],
  derivedValues: TradeDocument,
) {
  // The owning company is derived from the logged-in user, so a request can't create a document in
  // another company's name.
  const company = findCompanyByPerson(creator)
  if (!company) return refuse('您还不是商户')
  // Picking fields by name keeps request parameters such as `status` or `creatorId` out of the
  // stored document.
  const input = pickTrimmedStrings(params, [...commonFields, ...additionalFields])
  for (const [name, label] of Object.entries(requiredFields)) {
    if (!input[name]) return refuse(`请填写${label}`)
  }
  // Accepts a 1 followed by exactly ten digits. A missing number fails too, because the pattern is
  // then tested against the text "undefined".
  if (!/^1\d{10}$/.test(input.yifang_phone!)) return refuse('请填写正确的乙方电话')
  const id = nextId()
  // Later entries win: derived values replace what the user entered, and the ID, type, creator and
  // status can't be overridden by either.
  documents.push({
    ...input,
    ...derivedValues,
    id,
    type,
    creatorId: company.id,
    status: unconfirmed,
    order_num: createDocumentNumber(id, nowInSeconds()),
    create_at: formatTime(nowInSeconds()),
    get_time: '',
  })
  return ok(null, '创建成功')
}

const notFoundMessage = '没有找到这份单据'
/**
 * Both sending the code and confirming use this lookup, so a code is only sent to somebody who
 * could confirm the document. Confirmed documents are no longer found, which keeps a second
 * confirmation from changing `get_time`.
 */
const findDocumentToConfirm = (id: unknown, person: Person) =>
  documents.find(
    (document) =>
      document.id === Number(id) && document.status === unconfirmed && isDocumentConfirmer(person, document),
  )

/** Purchase orders, delivery receipts and settlement statements between two companies. */
export const tradeDocumentArea: Area = {
  cattel: {
    wuliumer: () => ok(logisticsCompanies),
    getmerboss: requireLogin((_params, { me }) => {
      // Staff get the contact details of the company's owner here, not their own.
      const company = findCompanyByPerson(me)
      return company ? ok(getCompanyContact(company.id)) : refuse('您还不是商户')
    }),
    getxinpian: requireLogin(({ niu_xinpian }, { me }) => {
      const searchText = String(niu_xinpian ?? '').trim()
      // Animals without a chip number need a string as default, because `includes` can't be called
      // on `undefined`. The search matches any part of a number, so 12 also finds 3125.
      const chips = getHerd(findManagedFarmId(me) ?? 0).penned.map(({ xinpian_num = '' }) => ({ xinpian_num }))
      return ok(chips.filter(({ xinpian_num }) => xinpian_num.includes(searchText)))
    }),
    addcaigou: requireLogin((params, { me }) =>
      createTradeDocument(me, purchaseOrder, params, orderFields, {
        jiaohuoriqi: String(params.daohuo_time ?? ''),
        yunfei: String(params.caigou_postage ?? ''),
      }),
    ),
    mycaigoulistbefore: requireLogin((_params, { me }) => {
      // Compares the stored type, so purchases of boxed products are left out, although the paged
      // lists show them among the purchase orders. `addquerenhan` applies the same rule, so each
      // order listed here can be used for a receipt.
      const orders = documents.filter((document) => document.type === purchaseOrder && isDocumentCreator(me, document))
      return ok(orders.map(toTradeDocument))
    }),
    addquerenhan: requireLogin((params, { me }) => {
      const order = documents.find(
        (document) =>
          document.id === Number(params.caigou_id) &&
          document.type === purchaseOrder &&
          isDocumentCreator(me, document),
      )
      if (!order) return refuse('请选择采购单')
      // Stores the ID of the order that was found, which is a number, rather than the raw request
      // value.
      return createTradeDocument(me, deliveryReceipt, params, deliveryReceiptFields, { caigou_id: order.id })
    }),
    myjiaohuodan: createDocumentListHandler(isDocumentCreator),
    jiaohuodan: createDocumentListHandler(isDocumentConfirmer),
    delmycaigou: requireLogin(({ id }, { me }) => {
      const index = documents.findIndex((document) => document.id === Number(id) && isDocumentCreator(me, document))
      if (index < 0) return refuse(notFoundMessage)
      // The creator gets this separate message because they may know that the document exists.
      // Anybody else has already received the not-found reply above.
      if (documents[index]!.status !== unconfirmed) return refuse('对方已经确认，不能删除')
      documents.splice(index, 1)
      return ok(null, '删除成功')
    }),
    caigoudetail: requireLogin(({ order_id }, { me }) => {
      const document = documents.find(({ id }) => id === Number(order_id))
      // Both parties can read the document in any status. Others get the same reply as for an
      // unknown ID, so they can't tell whether the document exists.
      const canRead = document && (isDocumentCreator(me, document) || isDocumentConfirmer(me, document))
      return canRead ? ok(toTradeDocument(document)) : refuse(notFoundMessage)
    }),
    sendcaigouMsg: requireLogin(({ order_id }, { me }) =>
      findDocumentToConfirm(order_id, me) ? sendSmsCode(me.mobile) : refuse(notFoundMessage),
    ),
    jiaohuoqianshou: requireLogin(({ order_id, code }, { me }) => {
      const document = findDocumentToConfirm(order_id, me)
      if (!document) return refuse(notFoundMessage)
      // The code is checked only after the document has been found, so a request with a wrong ID
      // is refused before the code is looked at.
      if (!redeemSmsCode(me.mobile, code)) return refuse('验证码不对')
      // Status and time are set together. From then on, `findDocumentToConfirm` skips the document
      // and `delmycaigou` refuses to delete it.
      Object.assign(document, { status: confirmed, get_time: formatTime(nowInSeconds()) })
      return ok(null, '确认成功')
    }),
  },
}
