import type { Locator, Page } from 'playwright-core'
import type { FlowStep, PaymentFlow } from '../scripts/paymentFlow.ts'
import type { Phone } from '../scripts/phone.ts'
import { createTalentPortalSession } from '../server/sessions.ts'
import { chooseLunchTomorrow } from './pickers.ts'
import { sampleQueries } from './samples.ts'
import { switchToWeChatBrowser } from './weChatBrowser.ts'

/** Creates a step that taps an element which can't be found by its text alone. Reports call the step by its `name`. */
const createTapStep = (name: string, findElement: (page: Page) => Locator) =>
  Object.defineProperty((phone: Phone) => phone.tapElement(findElement(phone.page)), 'name', { value: name })

/** Taps a button of the page. Use this if the same text is also the title of the page, which appears earlier. */
const tapButton = (name: string) =>
  createTapStep(name, (page) => page.locator('.page:not(.away)').getByRole('button', { name, exact: true }))

/** Taps a button on the open sheet. Use this if the page below the sheet contains a button with the same text. */
const tapOnSheet = (text: string) =>
  createTapStep(text, (page) =>
    page.locator('.van-popup').filter({ visible: true }).last().getByText(text, { exact: true }).last(),
  )

/** Taps a button that belongs to one item of a list. `itemText` is a text that only this item contains. */
const tapInListItem = (itemText: string, buttonText: string) =>
  createTapStep(`${itemText}: ${buttonText}`, (page) =>
    page
      .locator('.page:not(.away) :is(.lm-card, article)', { hasText: itemText })
      .getByText(buttonText, { exact: true })
      .first(),
  )

/** Taps an icon button by its label. If there are several, taps the last one, which is on top of the others. */
const tapIconButton = (label: string, index = -1) =>
  createTapStep(label, (page) => page.getByLabel(label).filter({ visible: true }).nth(index))

/** Selects the first coupon or card on the open sheet. */
const tapFirstCoupon = createTapStep('first coupon', (page) => page.locator('.van-popup').getByRole('checkbox').first())

/** Pays the part of the price that the member's points don't cover. */
const tapPayRestButton = createTapStep('支付…', (page) => page.getByRole('button', { name: /^支付\d/ }))

/** Taps a day of the month in the open calendar. */
const tapCalendarDay = (day: string) =>
  createTapStep(day, (page) =>
    page.locator('.van-calendar__day').filter({ visible: true }).getByText(day, { exact: true }),
  )
/** Taps these digits on the keypad, with one step for each digit. */
const typeOnKeypad = (digits: string): FlowStep[] => [...digits]
/** Chooses next year in the open date picker, and confirms the rest of the date and the time as preselected. */
const chooseDateNextYear: FlowStep[] = [String(new Date().getFullYear() + 1), '下一步', '确认']
/** Confirms the preselected date and time in the open date picker. */
const confirmPreselectedTime: FlowStep[] = ['下一步', '确认']

/**
 * The payment flows of the app: all the ways in which users can order or pay for something. These users have every kind
 * of discount, so that the amount changes if the app forgets a discount on the way.
 */
export const paymentFlows: PaymentFlow[] = [
  {
    name: 'membership',
    as: '林小满',
    path: 'pages/third_goods/member_card/memberCenter',
    popupCloseButton: '关闭',
    steps: ['白银会员', '开通会员', '微信'],
  },
  {
    name: 'payment in a shop',
    as: '林小满',
    path: 'pages/publicPage/pay',
    query: { merchant_id: 11 },
    popupCloseButton: '取消',
    steps: [
      '我的优惠券',
      '消费满59抵8',
      '确认使用',
      ...typeOnKeypad('60'),
      '我的卡',
      tapFirstCoupon,
      '确定',
      '确认',
      '微信',
    ],
  },
  {
    name: 'mall product',
    as: '林小满',
    path: 'pages/third_goods/goods/goods',
    query: { id: 885001, type: 1 },
    steps: ['立即购买', tapOnSheet('立即购买'), '立即下单', '微信'],
  },
  {
    name: 'mall cart',
    as: '林小满',
    path: 'pages/third_goods/cart/cart',
    steps: ['全选', '提交订单', '立即下单', '微信'],
  },
  {
    name: 'mall order',
    as: '林小满',
    path: 'pages/third_goods/confirm_order/confirm_order',
    query: sampleQueries['pages/third_goods/confirm_order/confirm_order'],
    steps: ['立即下单', '微信'],
  },
  {
    name: 'merchant’s shop',
    as: '林小满',
    path: 'pages/merchant/shop/shop',
    query: { id: 11 },
    steps: [
      '选择规格',
      '10 公斤',
      tapIconButton('增加'),
      tapIconButton('关闭'),
      '价格确认',
      '提货券',
      tapFirstCoupon,
      '确定',
      '立即下单',
      '微信',
    ],
    secondAttempt: { path: 'pages/merchant/shop/shop', query: { id: 11 }, steps: ['价格确认', '立即下单', '微信'] },
  },
  {
    name: 'merchant’s product',
    as: '林小满',
    path: 'pages/merchant/commodity/commodity',
    query: sampleQueries['pages/merchant/commodity/commodity'],
    steps: ['立即下单', '确认购买', '立即下单', '微信'],
  },
  {
    name: 'takeaway',
    as: '何老师',
    path: 'pages/merchant/shop/shop',
    query: { id: 14 },
    steps: ['价格确认', '配送时间', ...chooseDateNextYear, '立即下单', '微信'],
  },
  {
    name: 'takeaway, ordered from the dish’s page',
    as: '何老师',
    path: 'pages/merchant/commodity/commodity',
    query: { id: 2407, distribution_id: 101 },
    steps: ['立即下单', '确认购买', '配送时间', ...chooseDateNextYear, '立即下单', '微信'],
  },
  {
    name: 'errand',
    as: '林小满',
    path: 'pages/wmall/index/index',
    steps: [
      ['输入想买的商品，如', '两斤橘子'],
      '前往下单',
      '商品重量',
      '八公斤内',
      '确认',
      '购买',
      '青禾县人民广场',
      '配送时间',
      ...chooseDateNextYear,
      '提交订单',
      '微信',
    ],
  },
  {
    name: 'canteen',
    as: '陈阿婆',
    path: 'pages/merchant/shop/shop',
    query: { id: 27 },
    steps: [
      tapIconButton('增加', 0),
      tapIconButton('增加', 0),
      '价格确认',
      '到店',
      '预约时间',
      '下一步',
      chooseLunchTomorrow,
      '确认',
      '立即下单',
      '微信',
    ],
  },
  {
    name: 'school fee',
    as: '林小满',
    path: 'pages/userModule/school/schoollist',
    query: { twoId: 609 },
    steps: ['桑溪中心小学', ['请输入学生学号', '20260318'], '搜索', '去缴费', '微信'],
  },
  {
    name: 'school fee, paid directly in WeChat',
    as: '林小满',
    path: 'pages/userModule/school/schoollist',
    query: { twoId: 609 },
    steps: ['青禾实验学校', ['请输入学生学号', '20250612'], '搜索', '去缴费'],
  },
  {
    name: 'campus card',
    as: '林小满',
    path: 'pages/userModule/school/schoollist',
    query: { twoId: 255 },
    steps: ['桑溪中学', ['账号', '500101201203040012'], '确认', '余额', '去充值', '300', '确认充值', '微信'],
  },
  {
    name: 'ticket',
    as: '林小满',
    path: 'pages/ticket/ticketDetail',
    query: { id: 1 },
    steps: ['立即下单', '微信'],
  },
  {
    name: 'beef order',
    as: '林小满',
    path: 'pages/my/order/niuOrder',
    steps: ['付款', '微信'],
  },
  {
    name: 'beef programme',
    as: '林小满',
    path: 'pages/groupBuying/groupBuyingForm',
    query: { type: 4 },
    steps: ['立即提交'],
  },
  {
    name: 'doors on credit',
    as: '许木匠',
    path: 'pages/doorDupplyChain/buyWood/makeOrder',
    query: sampleQueries['pages/doorDupplyChain/buyWood/makeOrder'],
    steps: ['请填写您的收货信息', '许木匠（13800000005）', '立即预定', '下单'],
  },
  {
    name: 'doors for a customer',
    as: '陆平',
    path: 'pages/doorDupplyChain/agentSell/makeOrder',
    query: sampleQueries['pages/doorDupplyChain/agentSell/makeOrder'],
    steps: [['订金', '150'], '请填写您的收货信息', '槐树街', '立即预定'],
  },
  {
    name: 'consumer’s doors, paid in WeChat’s browser',
    as: '林小满',
    path: 'pages/doorDupplyChain/agentSell/orderPay',
    query: sampleQueries['pages/doorDupplyChain/agentSell/orderPay'],
    // WeChat has already identified the consumer.
    storedValues: { openid: 'wx-7' },
    steps: [switchToWeChatBrowser, '立即支付', '微信'],
  },
  {
    name: 'door mall',
    as: '许木匠',
    path: 'pages/doorDupplyChain/cart/makeOrder',
    query: sampleQueries['pages/doorDupplyChain/cart/makeOrder'],
    steps: ['提交订单', '微信'],
  },
  {
    name: 'door deposit',
    as: '许木匠',
    path: 'pages/doorDupplyChain/buyWood/orderList',
    query: { merchantId: 0, shangjia: 0, current: 1 },
    steps: ['支付订金', '立即支付', '微信'],
  },
  {
    name: 'door repair',
    as: '许木匠',
    path: 'pages/doorDupplyChain/require/orderdetail',
    query: sampleQueries['pages/doorDupplyChain/require/orderdetail'],
    steps: ['去支付', '微信'],
  },
  {
    name: 'driver’s service fee',
    as: '赵大勇',
    path: 'pages/my/driverorder/driverorderJD',
    steps: ['桑溪镇一季稻', '立即接单', '勾选代表您阅读并同意', '立即支付', '微信'],
    secondAttempt: {
      path: 'pages/my/driverorder/freightDriver',
      query: { status: 2 },
      steps: [tapInListItem('桑溪镇一季稻', '物流服务费支付'), '勾选代表您阅读并同意', '立即支付', '微信'],
    },
  },
  {
    name: 'freight costs',
    as: '周德海',
    path: 'pages/appmerchant/index/order/order-list',
    steps: ['待收货', '支付运费', '勾选代表您阅读并同意', '立即支付', '微信'],
  },
  {
    name: 'hospital appointment',
    as: '林小满',
    path: 'pages/registration/registration',
    steps: [tapButton('预约挂号'), '内科', '08:00', tapButton('确认预约')],
  },
  {
    name: 'stored-value card',
    as: '林小满',
    path: 'pages/my/discount_conpon/discount_conpon',
    steps: ['臻享卡', '购卡', ['自定义面值', '66.6'], '购买', '微信'],
  },
  {
    name: 'homestay',
    as: '林小满',
    path: 'pages/userModule/rural/horderdetail',
    query: sampleQueries['pages/userModule/rural/horderdetail'],
    steps: [
      ['请填写至少一人姓名', '林小满'],
      '入住人数',
      '确认',
      ['联系电话', '13800000001'],
      '到店时间',
      tapCalendarDay('2'),
      '确认付款',
      '微信',
    ],
  },
  {
    name: 'laundry',
    as: '林小满',
    path: 'pages/userModule/laundry/index',
    steps: ['衣服', '衬衫', '预约取件', '立即预约', tapOnSheet('立即预约')],
  },
  {
    name: 'housekeeping',
    as: '林小满',
    path: 'pages/userModule/housekeeping/housekeepingDetails',
    query: { goodId: 101 },
    steps: ['预约', '上门时间', ...confirmPreselectedTime, '本人知晓并同意', '预约并支付', '立即支付', '微信'],
  },
  {
    name: 'gift',
    as: '林小满',
    path: 'pages/userModule/gift/giftGiving',
    steps: [
      ['请输入收礼人手机号', '13800000004'],
      ['请输入收礼金额', '35.5'],
      ['请输入祝福语', '路上慢点开'],
      ['请输入送礼人姓名', '小满'],
      '确认',
      tapOnSheet('确认'),
      '微信',
    ],
  },
  {
    name: 'points mall',
    as: '林小满',
    path: 'pages/my/integralMall/goodsDetails',
    query: { id: 7 },
    // Choose delivery instead of pickup, because only a delivery has to wait until the address has loaded.
    steps: ['立即兑换', '线上发货兑换', '确认兑换'],
  },
  {
    name: 'set meal',
    as: '林小满',
    path: 'pages/userModule/discountCoupon/detail',
    query: { coupon_id: 731 },
    steps: ['立即下单', '立即下单', '微信'],
  },
  {
    name: 'flash sale',
    as: '何老师',
    path: 'pages/seckill/seckill',
    steps: ['桑溪蜜橘 5 斤', '立即下单', '微信'],
  },
  {
    name: 'water bill',
    as: '林小满',
    path: 'pages/userModule/waterRate/waterQuery',
    query: { merchant_id: 3451 },
    steps: [['输入户号/卡号', '880018'], '查询', '去缴费', '立即缴费', '微信'],
  },
  {
    name: 'gas bill',
    as: '林小满',
    path: 'pages/userModule/fuelGas/fuelGas',
    query: { merchant_id: 6301 },
    steps: [['输入户号/卡号', '60018'], '查询', '去缴费', '立即缴费', '微信'],
  },
  {
    name: 'talent wallet',
    as: '林小满',
    path: 'pages/userModule/talent/consume/shops',
    storedValues: { talent_token: createTalentPortalSession(101) },
    steps: ['万家大超市', '向他付款', ...typeOnKeypad('30'), '确认', '支付'],
  },
  {
    name: 'talent’s set meal',
    as: '林小满',
    path: 'pages/userModule/talent/index/allservice',
    storedValues: { talent_token: createTalentPortalSession(101) },
    steps: ['人才超值购', '米糕豆浆双人餐', '立即下单', '立即下单', '人才钱包'],
  },
  {
    name: 'members’ shop',
    as: '林小满',
    path: 'pages/Vantel/user/goodsDetail',
    query: { goodId: 14 },
    steps: ['立即购买', '确认订单', '确认', tapPayRestButton, '微信'],
  },
  {
    name: 'existing smart order',
    as: '林小满',
    path: 'pages/my/smart_order/smart_order',
    query: { type: 3 },
    steps: [
      tapInListItem('取药', '设置价格'),
      ['请输入价格', '0.01'],
      '完成',
      tapInListItem('取药', '立即付款'),
      '微信',
    ],
  },
  {
    name: 'new smart order',
    as: '林小满',
    path: 'pages/tabBar/capacity/capacity',
    steps: ['上门保洁', ['请输入详细要求与内容', '把阁楼打扫干净'], '时间', ...confirmPreselectedTime, '确认发布'],
  },
  {
    name: 'job advertisement',
    as: '周德海',
    path: 'pages/recruitment/enterprise/checkstand',
    query: sampleQueries['pages/recruitment/enterprise/checkstand'],
    steps: ['30天', '立即付款', '微信'],
  },
  {
    name: 'cattle feed',
    as: '吴春生',
    path: 'pages/buysellcattle/siliaoorderlist',
    steps: [tapInListItem('春生饲料店', '继续付款'), '微信'],
  },
  {
    name: 'cattle with chips',
    as: '孟远山',
    path: 'pages/buysellcattle/cattleorderpay',
    query: sampleQueries['pages/buysellcattle/cattleorderpay'],
    steps: ['立即支付', '微信'],
    showsOrderAsPaid: true,
  },
  {
    name: 'unpaid order',
    as: '林小满',
    path: 'pages/my/order/order',
    query: { status: 0 },
    steps: [tapInListItem('待支付', '立即付款'), '微信'],
    showsOrderAsPaid: true,
  },
]
