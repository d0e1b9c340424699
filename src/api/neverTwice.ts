import type { catalogue } from './catalogue'

type Catalogue = typeof catalogue
type Path = { [G in keyof Catalogue]: Catalogue[G][keyof Catalogue[G]] }[keyof Catalogue]

/**
 * What would do harm if it happened twice: exchanges, draws, orders, claims, write-offs and messages to others. Each area
 * adds its own. What pays or withdraws has that in its path, and needn't be listed.
 */
const listed: readonly Path[] = [
  // Points and draws
  '/api/Integral/ReceivingGoods',
  '/api/Integral/doChange',
  '/api/Integral/sureOrder',
  '/api/MerchantMember/LotteryDraw',
  '/api/MerchantMember/doLotteryStatus',
  '/api/vantel/reduceIntegral',
  // Coupons, cards and codes
  '/api/consume_subscribe/lookSubscribe',
  '/api/consume_subscribe/lookSubscribeEnd',
  '/api/consume_subscribe/upSubscribe',
  '/api/consume_subscribe/upSubscribeEnd',
  '/api/consume_subscribe/upSubscribeTwo',
  '/api/coupon/CuponCom',
  '/api/coupon/duihuancode',
  '/api/coupon/useCoupon',
  '/api/coupon/useScCoupon',
  '/api/couponMore/getCouponFromPlatform',
  '/api/couponMore/getServiceCoupon',
  '/api/couponMore/getTaskCoupon',
  '/api/couponMore/getThird',
  '/api/couponMore/getThirdsubscribeFromBatchId',
  '/api/couponMore/getThirdsubscribeFromBatchIdNoToken',
  '/api/couponMore/lookThirdsubscribeFromBatchId',
  '/api/couponMore/lookThirdsubscribeFromBatchIdNoToken',
  '/api/couponMore/subscribeFromBatchId',
  '/api/couponMore/subscribeFromBatchIdNoToken',
  '/api/good/getSingleCoupon',
  '/api/personnel/merchant_scan',
  '/api/ticketing/Write_off',
  '/api/user/tuanFaquana',
  '/api/user/tuanFaquanb',
  '/api/user/tuansharelingqu',
  '/api/yunba/Write_off',
  // Orders, and what becomes of them
  '/api/Nhome/markOrder',
  '/api/Nhome/refundOrder',
  '/api/clean/createCleanOrder',
  '/api/doctor/row',
  '/api/door/createOrder',
  '/api/door/createTuZaiOrder',
  '/api/door/createfengeOrder',
  '/api/door/endSelfOrder',
  '/api/door/jiuOrderEnd',
  '/api/door/orderChangeStatus',
  '/api/door/refundApply',
  '/api/door/sjJiedan',
  '/api/door/upSelfOrderData',
  '/api/door/zizhuOrderLogUp',
  '/api/doorRepair/acceptOrder',
  '/api/doorRepair/makeOrder',
  '/api/index/refund',
  '/api/niu/addcaigou',
  '/api/niu/addquerenhan',
  '/api/niu/changeStatus',
  '/api/niu/addNiu',
  '/api/niu/jiedan',
  '/api/niu/makeOrderFromXp',
  '/api/order/OrderAdd',
  '/api/run_order/markOrder',
  '/api/run_order/robOrder',
  '/api/take_food/UserRefund',
  '/api/take_food/grabOrder',
  '/api/user/createOrderT',
  '/api/vantel/makeOrder',
  '/api/order/OrderEditor',
  '/api/run_order/cancelOrder',
  '/api/take_food/MerchantEditStatus',
  '/api/take_food/editTakeFoodOrder',
  // What would stand there several times, or be refused at the second
  '/api/Merchant/complaint',
  '/api/Service/doServiceBill',
  '/api/Service/serviceInformation',
  '/api/classify/ClassifyAdd',
  '/api/door/niuApply',
  '/api/door/upBill',
  '/api/good/AddShopCar',
  '/api/good/GoodAdd',
  '/api/good/addNorm',
  '/api/good_collect/GoodCollectAdd',
  '/api/loans/applyLoanNiu',
  '/api/niu/addManager',
  '/api/information/addNiu',
  '/api/information/addNiuYang',
  '/api/information/addPrice',
  '/api/information/addYunshu',
  '/api/merchant/Apply',
  '/api/merchant/addFarm',
  '/api/merchant/chulan',
  '/api/merchant/deviceBind',
  '/api/merchant/labelRegister',
  '/api/merchant/webApply',
  '/api/merchant_member/applyMember',
  '/api/niu/discuss',
  '/api/niu/jiaohuoqianshou',
  '/api/order/AddOrderDiscuss',
  '/api/run_order/addStaff',
  '/api/run_order/discussOrder',
  '/api/niu/docUpInfo',
  '/api/niu/touwei',
  '/api/user/addCard',
  '/api/user/addTicket',
  '/api/user/edit_address',
  '/api/user/tuanshareadd',
  '/api/door/makeUserAdd',
  '/api/door/applySj',
  '/api/door/comment',
  '/api/door/discussOrder',
  '/api/door/sjQueren',
  '/api/door/upGuiji',
  '/api/door/upGuijiEnd',
  '/api/door/upOrderInfoFromMer',
  '/api/niu/niuRulan',
  '/api/shop_collect/ShopCollectAdd',
  // Messages to others
  '/api/merchant_member/sendMemberBirthday',
  '/api/merchant_member/sendMemberMsg',
  '/api/merchant_member/sendMemberOne',
  '/api/run_order/doNotice',
]
/** Codes by SMS. Whoever got none asks for another without a question. */
const codes: readonly Path[] = [
  '/api/door/sendShouhuoMsg',
  '/api/niu/sendMakeOrderMsg',
  '/api/niu/sendMsgOrder',
  '/api/niu/sendShouhuoMsg',
  '/api/niu/sendcaigouMsg',
  '/api/user/sendSms',
]
const deeds = new Set<string>(listed)
const paths = new Set<string>([...listed, ...codes])

/**
 * Browsers send a request again by themselves when a connection that was used before breaks without an answer. These
 * requests have connections of their own, which the server closes after each answer, so that none is used twice.
 */
export const neverTwice = (path: string) => /pay|doCash/i.test(path) || paths.has(path)

/** Of these, what the user is asked about before he does it again. Payments have their own question: `payFlow`. */
export const isDeed = (path: string) => deeds.has(path) || /doCash/i.test(path)
