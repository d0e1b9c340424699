/*
 * Supplies what a run through the app's pages needs: the query to open a page with, the values
 * that earlier pages have stored, the person who visits it, and the list of pages itself. Page
 * paths are the common key. The samples are listed under exact paths, whereas keptFor and
 * visitorOf match the beginning of a path and so can cover a whole folder. Records that a page
 * expects in its query are turned into JSON text. The tables are built once on import, when
 * src/pages is also read relative to the working directory, so the process has to start in the
 * project's root.
 */
import { readdirSync } from 'node:fs'
import type { PagePath } from '@/runtime/pages'
import type { Stored } from '@/common/storage'
import type { QueryValues } from '@/runtime/address'
import { payments } from '../server/pay.ts'
import { pic, qr } from '../server/pictures/paths.ts'

/** A bill that was paid with a voucher. */
const voucherBill = payments.findIndex(({ subsidy }) => subsidy) + 1

/** Two cameras of a barn, and an animal with an ear tag. */
const cameras = {
  ...{ farmName: '桑溪吴家牛场', placeName: '母牛栏', address: '' },
  ...{ device_code: 'QH-NC-0101', device_codeb: 'QH-NC-0102' },
}
/**
 * The spread groups only keep related fields on one line; the result is a single flat object. A
 * field that appears in two groups would silently take the value of the later one. The video page
 * xiangqing gets the whole record as JSON in its query, while yundongjulu gets nothing but the
 * number, so both describe the same animal as long as the second keeps reading it from here. The
 * femaleNumber equals what chip returns for 118, the id of this record, but it has to be written
 * out because chip is a constant that is only defined further down.
 */
const animal = {
  ...{ id: 118, number: '861002600118', femaleNumber: '156002600000118', url: pic('cow', 'green') },
  ...{ farm_name: '桑溪吴家牛场', house_name: '育肥一栏', breedId: '西门塔尔牛', typeId: '牛' },
  ...{ age_year: 1, age_month: 8, weight: 286 },
}
/**
 * The procurement detail page gets this whole record as JSON text in its query, not just an id to
 * look it up with. JSON keeps the difference between numbers and strings, so type and status
 * arrive as numbers, while jine arrives as the string '23600' and shuliang as a string that
 * includes its unit. Adding or removing quotes here therefore changes what the page has to handle.
 * The times are plain strings too, and they follow each other sensibly: get_time is 42 minutes
 * after create_at.
 */
const purchaseOrder = {
  ...{
    id: 1,
    type: 1,
    status: 2,
    order_num: 'CG202612210047',
    wenjian_name: '肉牛购销协议',
    hetong_name: 'NZS-RN-2026-11',
  },
  ...{ merchant_name: '桑溪吴家牛场', merchant_user: '吴春生', yifang_name: '老槐树粮油铺', yifang_user: '周德海' },
  ...{
    pinming: '饲用玉米',
    shuliang: '200袋',
    jine: '23600',
    create_at: '2026-12-21 09:30',
    get_time: '2026-12-21 10:12',
  },
}

/** From the records of the cattle market: an animal that left by itself, and a lorry that brought several. */
const marketAnimal = {
  ...{ id: 33, good_name: '利木赞牛', niu_bianhao: 'QH260033', niu_color: '公', niu_weight: '503', unit_price: '13.5' },
  ...{ good_img: pic('cow', 'green'), dwjyhgzm: pic('scroll', 'green'), create_time: '2026-12-20 15:40:00' },
  chulan: { weight: '538', unit_price: '14.2', create_at: '2026-12-22 13:10:00' },
  address: { detailed_address: '河湾肉牛合作社', nickname: '丁保田', phone: '13900000033' },
}
/**
 * Several fields repeat each other and have to be changed together. The two numbers in erbiao are
 * those of the entries in niu_info, in the same order. The counters weichulan and yichulan are 1
 * each and add up to these two entries, of which one has zai_status 1 and the other 0. The total
 * all_price is weight times price, 980 × 13.4 = 13132.00, written with two decimals. Nothing
 * computes these values, so a third animal or another weight would leave the record contradicting
 * itself unless all related fields are adapted.
 */
const marketBatch = {
  ...{ id: 1, type: 1, chepai: '渝A7K326', erbiao: ['QH260001', 'QH260007'], weichulan: 1, yichulan: 1 },
  niu_info: [
    { niu_bianhao: 'QH260001', niu_cate: '安格斯牛', zai_status: 1 },
    { niu_bianhao: 'QH260007', niu_cate: '西门塔尔牛', zai_status: 0 },
  ],
  ...{ weight: '980', price: '13.4', all_price: '13132.00', weight_img: pic('receipt', 'sand') },
  ...{ dwjyhgzm: pic('scroll', 'green'), create_at: '2026-12-18 19:30:00' },
}

/** One kind of door on its way to the order form. */
const door = {
  ...{ id: 55110, good_id: 5511, name: '按图定制', price: 1560, start_num: 468, inventory: 99999999, good_num: 2 },
  ...{ good_name: '隐框护墙门', good_img_thumbnail: pic('door', 'pink'), postage: 35, merchant_type: 2 },
}
/**
 * Builds a number of 15 digits from a fixed start of 7 and the animal's number, filled up with
 * zeros to 8 digits: chip(201) gives 156002600000201. A number with more than 8 digits isn't cut
 * off but makes the result longer. The result is a string, and pages receive it under different
 * names: the one for 201 is passed as cardId, id, xinpian_num and cardid. The function has to
 * stand above its uses, because the constants below call it while the module is still loading.
 */
const chip = (animal: number) => `1560026${String(animal).padStart(8, '0')}`
/** On its way to 吴春生. */
const bought = chip(201)

/** What pages are opened with when all of them are tried; a page that needs nothing isn't listed. */
export const samples: Partial<Record<PagePath, QueryValues>> = {
  'pages/appmerchant/index/order/Order-details': { id: 5306 },
  'pages/appmerchant/index/purchaseVoucher/pig_order_detail': { num: -1 },
  'pages/buysellcattle/buycattledetail': { id: 902 },
  'pages/buysellcattle/cardgooddetail': { id: chip(120) },
  'pages/buysellcattle/cardindex': { cardId: bought },
  'pages/buysellcattle/cardqianshoudetail': { id: bought },
  'pages/buysellcattle/cardshare': { shopname: '桑溪吴家牛场', money: 100, id: 1500003 },
  'pages/buysellcattle/cardshouyi': { id: chip(120) },
  'pages/buysellcattle/cardtouliaorecords': { id: chip(122) },
  'pages/buysellcattle/carorderpop': { list: JSON.stringify([{ id: 1, dingjin: '100' }]) },
  'pages/buysellcattle/cattlearchives': { id: chip(122) },
  'pages/buysellcattle/cattleorderpay': { orderid: 1500003 },
  'pages/buysellcattle/gooddetailpop': { id: chip(120), weight: 560, danjia: 14 },
  'pages/buysellcattle/order-qianshou': { xinpian_num: bought },
  'pages/buysellcattle/qianshoupop': { cardid: bought },
  'pages/buysellcattle/buydetail': { id: 901, type: 1, flag: 11 },
  'pages/buysellcattle/jiaoyishichang/niuDetail': { info: JSON.stringify(marketAnimal) },
  'pages/buysellcattle/jiaoyishichang/niuDetails': { info: JSON.stringify(marketBatch) },
  'pages/buysellcattle/pricedetail': { id: 951 },
  'pages/buysellcattle/procurement/detail': { info: JSON.stringify(purchaseOrder) },
  'pages/buysellcattle/selldetail': { id: 902, type: 2 },
  'pages/buysellcattle/yunshudetail': { id: 941 },
  'pages/buysellcattle/baseinfodetail': { id: 7104 },
  'pages/buysellcattle/chulandetail': { id: 7104 },
  'pages/buysellcattle/cunlandetail': { id: 122 },
  'pages/buysellcattle/rulandetail': { id: 137 },
  'pages/buysellcattle/video/addbreeding': { type: 1 },
  'pages/buysellcattle/video/addhouses': { type: 1, name: '桑溪吴家牛场' },
  'pages/buysellcattle/video/chulanForm': { list: '[112]' },
  'pages/buysellcattle/video/housesList': { farmid: 21, name: '桑溪吴家牛场' },
  'pages/buysellcattle/video/video': { info: JSON.stringify({ deviceCode: cameras }) },
  'pages/buysellcattle/video/xiangqing': { info: JSON.stringify(animal) },
  'pages/buysellcattle/video/yundongjulu': { number: animal.number },
  'pages/buysellcattle/doctorcheckdetail': { id: 806 },
  'pages/buysellcattle/doctordonedetail': { id: 804 },
  'pages/buysellcattle/merchantnickdetail': { id: 804 },
  'pages/capacity/place_order': { id: 2 },
  'pages/appmerchant/index/printer/add-printer': { id: 1, page: 1 },
  'pages/appmerchant/index/speaker/add-speaker': { id: 4, page: 1 },
  'pages/appmerchant/cooperation/QrCode': { url_img: qr('/pages/my/inviting/invitIndex?serviceId=3') },
  'pages/appmerchant/cooperation/promoteInfo': {
    code_img: qr('/pages/my/inviting/invitIndex?serviceId=3'),
    phone: '13800000002',
  },
  'pages/appmerchant/index/balance/cashsuccess': { money: '40000.01' },
  'pages/appmerchant/index/balance/newcash': { isMerchants: 1 },
  'pages/appmerchant/index/bankCard/index-wallet': { isMerchants: 1 },
  'pages/appmerchant/index/bankCard/withdrawh5': { isMerchants: 1 },
  'pages/appmerchant/index/wfm/add-wfm': { id: 1 },
  'pages/appmerchant/mine/alter-name': { title: '店铺简称' },
  'pages/appmerchant/mine/mine-nvq': { isZg: 2 },
  'pages/appmerchant/index/purchaseVoucher/billingDetails': { id: voucherBill },
  'pages/appmerchant/index/purchaseVoucher/billingDetails2': { id: voucherBill },
  'pages/appmerchant/index/purchaseVoucher/financialStatistics': { id: 11 },
  'pages/appmerchant/index/purchaseVoucher/governmentVoucher': { id: 11 },
  'pages/appmerchant/index/purchaseVoucher/merchantCoupon': { id: 11 },
  'pages/appmerchant/index/purchaseVoucher/purchaseVoucher2': {
    order_type: 0,
    is_coupon: 0,
    title: '账单明细',
    id: 11,
  },
  'pages/appmerchant/index/purchaseVoucher/taskVouchers': { id: 12, top_user: 102 },
  'pages/appmerchant/index/purchaseVoucher/taskVouchers2': { id: 12, top_user: 102 },
  'pages/appmerchant/index/purchaseVoucher/userComments': { id: 11 },
  'pages/appmerchant/index/pdm/alter-sort': { id: 2101 },
  'pages/coupon': { code: 'QINGHE2026' },
  'pages/groupBuying/groupBuyingForm': { type: 3 },
  'pages/groupBuying/groupBuyingList': { type: 1 },
  'pages/guanliyuan/addmanager': { current: 0 },
  'pages/guanliyuan/editShouyi': { id: 1, shouyi_name: '苏半夏', shouyi_phone: '13800000012' },
  'pages/guanliyuan/editmange': { id: 1, phone: '13800000014', boss_name: '田有根' },
  'pages/guanliyuan/manage': { list: 0 },
  'pages/index/housekeepingNews': { type_two: 1 },
  'pages/index/newsDetail': { id: 301 },
  'pages/infomation/HM-chat': { toUid: 102, title: '周德海' },
  'pages/infomation/report': { toUid: 102 },
  'pages/kesto/kestosource': { chip: 'KS20261108007' },
  'pages/login/code': { mobile: '13800000001' },
  'pages/login/resetpawd': { mobile: '13800000001', forget: 1 },
  'pages/merchant/allEval/allEval': { id: 2101 },
  'pages/merchant/commodity/commodity': { id: 2102 },
  'pages/merchant/commodity/commodity2': { id: 2101 },
  'pages/merchant/exploreShop/exploreShopDetail': { id: 11 },
  'pages/merchant/members/beingPushed': { isBirthday: 2 },
  'pages/merchant/members/integralDraw': { merchant_message_id: 11 },
  'pages/merchant/members/issuesInterests': { Q: 1 },
  'pages/merchant/members/membershipDetails': { member_id: 1 },
  'pages/merchant/members/modifyRemark': { member_id: 1 },
  'pages/merchant/members/myMembersDetail': { card_id: 1 },
  'pages/merchant/members/registered': { merchant_message_id: 13, staff_user_id: 0 },
  'pages/merchant/members/winningList': { merchant_message_id: 11 },
  'pages/merchant/necessities/commodity': { id: 2018 },
  'pages/merchant/necessities/goodsList': { goods_type: 4, title: '预售' },
  'pages/merchant/place_order/new_place_order': { id: 2102, coupon_code: 'QHMI2026' },
  'pages/merchant/place_order/place_order': { id: 11, totalMoney: '12.50' },
  'pages/merchant/roots/index': { id: 1 },
  'pages/merchant/shop/goodsList': { merchant_id: 11 },
  'pages/merchant/shop/nongCommerce': { id: 11 },
  'pages/merchant/shop/shop': { id: 11 },
  'pages/merchant/shop/shop1': { id: 11 },
  'pages/my/check/check_detail': { id: 1 },
  'pages/my/check/procurementdetail': { id: 806 },
  'pages/my/check/share_detail': { order_number: 'QHFX261201' },
  'pages/my/discount_conpon/pigOrderDetail': { pigid: 5018 },
  'pages/my/discount_conpon/pigorderlist': { pigid: 788 },
  'pages/my/driverorder/addCity': { type: 1 },
  'pages/my/driverorder/address-book': {
    type: 1,
    list: '[{"displayName":"林小满","phoneNumbers":[{"value":"138 0000 0001"}]},{"displayName":"镇上的老表"}]',
  },
  'pages/my/driverorder/address-list': { type: 1 },
  'pages/doorDupplyChain/buyWood/lijipay': { id: 91006, type: 2, daifutype: 2 },
  'pages/doorDupplyChain/buyWood/orderList': { merchantId: 0, shangjia: 0 },
  'pages/doorDupplyChain/buyWood/shenheOrderDetail': { id: 91004, type: 1, isCreate: 1 },
  'pages/doorDupplyChain/my/evaluation': { id: 91009 },
  'pages/doorDupplyChain/my/orderDetail': { id: 91005, type: 2, status: 99 },
  'pages/doorDupplyChain/my/refund': { id: 91005 },
  'pages/my/driverorder/driverorderdetail': { id: 7106, type: 1 },
  'pages/my/driverorder/trajectories': { id: 7107, orderId: 6010, type: 2 },
  'pages/my/driverorder/uploadRecord': { id: 7106 },
  'pages/my/integralMall/cancelAfterVerification': { id: 5 },
  'pages/my/integralMall/confirmChange': { id: 2 },
  'pages/my/integralMall/goodsDetails': { id: 2 },
  'pages/my/inviting/invitIndex': { serviceId: 2 },
  'pages/my/merchans_apply/merchans_apply2': { type: 2 },
  'pages/my/order/niuOrderDetail': { id: 880104 },
  'pages/my/order/niuevaluate': { id: 880105 },
  'pages/my/order/order_detail': { id: 5001 },
  'pages/my/order/refund_goods': { order_id: 5012 },
  'pages/my/order/wuliu': { order_id: 501200, wuliu_num: 'SF1400501200' },
  'pages/my/servercode/card': { id: 3 },
  'pages/my/servercode/servercode': {
    code_url: qr('https://lumaro.example/join?leader=102'),
    service_name: '周德海',
    top_name: '跟着周师傅囤年货',
  },
  'pages/my/servercode/tuanurldetail': { id: 1 },
  'pages/my/set/bdphone/bdphone': { phone: '13900000001' },
  'pages/my/smart_order/smart_order': { type: 3 },
  'pages/my/smart_order/smart_order_detail': { id: 8003, type: 1, status: 3 },
  'pages/pay/vxPay': { orderId: 6001 },
  'pages/publicPage/evaluate/evaluate': { id: 5001, type: 1, merchant_id: 11 },
  'pages/publicPage/pay': { merchant_id: 11 },
  'pages/publicPage/web': { url: '6901234567892' },
  'pages/tabBar/information/information-details': {
    arr: JSON.stringify({ title: '订单已发货', content: '三轮车已经出门', create_time: '2026-12-22 10:00' }),
  },
  'pages/tabBar/information/notify_list': { id: 1, tit: '订单通知' },
  'pages/third_goods/comment/comment': { id: 2001 },
  'pages/third_goods/confirm_order/confirm_order': {
    data: JSON.stringify([
      {
        goods_id: 885001,
        type: 1,
        sku: '885001-1',
        title: '铸铁炒锅',
        cover: pic('cooking', 'sand'),
        num: 1,
        price: '119.00',
        coupon: 5,
      },
    ]),
    from_cart: 1,
  },
  'pages/third_goods/goods/goods': { id: 885001, type: 1 },
  'pages/ticket/comboDetail': { id: 3 },
  'pages/ticket/ticketDetail': { id: 1 },
  'pages/ticket/tickethx': { id: 3, destroyid: 31 },
  'pages/ticket/tickethxres': { type: 'suc' },
  'pages/typeshop/typeshop': { key: 'yumi' },
  'pages/userModule/gift/giftShare': { id: 901 },
  'pages/userModule/discountCoupon/choose_coupon': { merchant_id: 11 },
  'pages/userModule/discountCoupon/combopay': { coupon_id: 703 },
  'pages/userModule/discountCoupon/couponVerification': { order_id: 5020, type: '' },
  'pages/userModule/discountCoupon/detail': { coupon_id: 731 },
  'pages/userModule/discountCoupon/mycoupondetail': { id: 701 },
  'pages/userModule/discountCoupon/orderdetail': { id: 5020 },
  'pages/userModule/discountCoupon/paysuccess': { coupon_title: '米糕豆浆双人餐' },
  'pages/userModule/discountCoupon/refund': { coupon_id: 731, buy_order_number: 'QH1' },
  'pages/userModule/discountCoupon/zfcoupondetail': { id: 752 },
  'pages/doorDupplyChain/agentSell/goodsDetail': { id: 5501, merchant_id: 3446, shangjia: 3446 },
  'pages/doorDupplyChain/agentSell/makeOrder': { merchant_id: 3446, shangjia: 3446, order: JSON.stringify(door) },
  'pages/doorDupplyChain/agentSell/shoppingCart': { merchantId: 3446, shangjia: 3446 },
  'pages/doorDupplyChain/agentSell/store': { merchantId: 3446, shangjia: 3446 },
  'pages/doorDupplyChain/agentSell/storecopy': { merchantId: 3446 },
  'pages/doorDupplyChain/doorFactorySell/goodsDetail': { id: 5503, merchant_id: 3446 },
  'pages/doorDupplyChain/doorFactorySell/makeOrder': { merchant_id: 3446, order: JSON.stringify(door) },
  'pages/doorDupplyChain/doorFactorySell/shoppingCart': { merchantId: 3447 },
  'pages/doorDupplyChain/doorFactorySell/store': { merchantId: 3446 },
  'pages/doorDupplyChain/buyWood/contractContent': { id: 34461 },
  'pages/doorDupplyChain/buyWood/contractList': { merchant_message_id: 3446, type: 2 },
  'pages/doorDupplyChain/buyWood/goodsDetail': { id: 5511, merchant_id: 3447, shangjia: 3447 },
  'pages/doorDupplyChain/buyWood/makeOrder': { merchant_id: 3447, shangjia: 3447, order: JSON.stringify(door) },
  'pages/doorDupplyChain/buyWood/shoppingCart': { merchantId: 3447, shangjia: 3447 },
  'pages/doorDupplyChain/buyWood/store': { merchantId: 3448 },
  'pages/doorDupplyChain/buyWood/storecopy': { merchantId: 3447, shangjia: 3447 },
  'pages/doorDupplyChain/index/indexcopy': { merchantId: 3446 },
  'pages/doorDupplyChain/index/storeDetail': { id: 3446 },
  'pages/wmall/my/apply/apply': { id: 5107 },
  'pages/wmall/my/order_detail/order_deteail': { id: 5107 },
  'pages/wmall/my/setorder/setorder': { tag: '取送件' },
  'pages/wmall/shopper/order_detail/order_detail': { id: 5108 },
  'pages/wmall/shopper/place_order/place_order': { id: 14, totalMoney: '22.00' },
  'pages/wmall/wmaller/order_detail/order_detail': { id: 5105 },
  'pages/yumishop/youjishop': { key: 'yumi' },
}

/** What earlier pages have left on the phone for those of a folder, or for one page: `{ schoolId: 4 }`. */
const kept: Record<string, Partial<Stored>> = {}

/**
 * Merges the entries of all names that the path starts with, so a page gets the values of its
 * folder as well as its own. If two entries set the same key, the one listed later wins, whatever
 * the length of its name; a folder therefore has to stand above its pages. For a name that doesn't
 * match, the expression gives false, which Object.assign skips. Without a match the result is an
 * empty object. The target is new on each call, so adding keys to it leaves the table alone, but
 * nested objects are still shared with it.
 */
export const keptFor = (path: PagePath): Partial<Stored> =>
  Object.assign({}, ...Object.keys(kept).map((start) => path.startsWith(start) && kept[start]))

/** Who opens the pages of a folder, or one page; the longest name holds. */
const visitors: Record<string, string> = {
  'pages/': '林小满',
  'pages/appmerchant/': '周德海',
  'pages/appmerchant/index/pigindex': '郑年丰',
  'pages/appmerchant/index/purchaseVoucher/pig_order_detail': '郑年丰',
  'pages/buysellcattle/': '吴春生',
  'pages/doorDupplyChain/': '许木匠',
  'pages/doorDupplyChain/agentSell/': '陆平',
  'pages/guanliyuan/': '吴春生',
  'pages/xitong/': '吴春生',
  'pages/my/check/procurement': '吴春生',
  'pages/buysellcattle/cardshouyi': '苏半夏',
  'pages/buysellcattle/cattleorderpay': '孟远山',
  'pages/buysellcattle/doctor': '苏半夏',
  'pages/my/driverorder/add': '周德海',
  'pages/my/driverorder/createdriverOrder': '周德海',
  'pages/my/driverorder/driverInformation': '赵大勇',
  'pages/my/driverorder/driverorderIndex': '赵大勇',
  'pages/my/driverorder/driver': '赵大勇',
  'pages/my/driverorder/freightDriver': '赵大勇',
  'pages/my/driverorder/trajectories': '赵大勇',
  'pages/my/driverorder/uploadRecord': '赵大勇',
  'pages/my/integralMall/cancelAfterVerification': '赵大勇',
  'pages/my/servercode/': '周德海',
  'pages/my/servercode/card': '林小满',
  'pages/merchant/members/beingPushed': '周德海',
  'pages/merchant/members/member': '周德海',
  'pages/merchant/members/modifyRemark': '周德海',
  'pages/merchant/members/winningList': '周德海',
  'pages/third_goods/teamMaster/': '周德海',
  'pages/userModule/discountCoupon/couponVerification': '周德海',
  'pages/userModule/discountCoupon/verificationCode': '周德海',
  'pages/ticket/': '赵大勇',
  'pages/wmall/shopper/': '罗四妹',
  'pages/wmall/shopper/place_order/': '何老师',
  'pages/wmall/wmaller/': '赵大勇',
}

/**
 * Finds the visitor by comparing the beginning of the path as plain text, without regard to where
 * a folder or file name ends. That is why an entry without a slash at its end can stand for
 * several pages: 'pages/my/driverorder/add' covers addCity, address-book and address-list, and
 * 'pages/buysellcattle/doctor' covers doctorcheckdetail and doctordonedetail. The same goes for
 * pages added later, so a new file whose name begins like an existing entry takes over that
 * visitor. An entry that is meant for a folder alone needs the slash.
 */
export const visitorOf = (path: PagePath) => {
  // A path can match several entries. For 'pages/my/servercode/card' there are three: 'pages/',
  // 'pages/my/servercode/' and the full name of the page, since a text also starts with itself.
  // The entry 'pages/' matches every path in builtPages, because each of them is created with that
  // beginning. So the list isn't empty for them, and the next line relies on this when it takes
  // the first element. Removing that general entry would leave pages without a visitor, for
  // example 'pages/coupon'.
  const names = Object.keys(visitors).filter((start) => path.startsWith(start))
  // Sorts the longest name to the front, so the most specific entry decides. For
  // 'pages/my/servercode/card' the lengths are 24, 20 and 6, and the entry for the page wins over
  // those for its folder and for the whole app. Ties can't occur, because two different beginnings
  // of the same path differ in length. The order of the table therefore doesn't matter here,
  // unlike in keptFor. The exclamation marks only satisfy the type checker: without a match, the
  // function would return undefined in spite of its type, and no error would be thrown.
  return visitors[names.toSorted((a, b) => b.length - a.length)[0]!]!
}

/** Every page that has been built. */
export const builtPages = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.vue'))
  .map((file) => `pages/${file.slice(0, -'.vue'.length).replaceAll('\\', '/')}` as PagePath)
