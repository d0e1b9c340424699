/*
 * Follows orders through carts, payment, delivery, refunds and reviews, and checks the request and
 * the resulting status for each case. testActions receives the cases as data and gets the sample
 * orders' ids, totals and product names as expectations. Where a list holds several similar
 * orders, a pair of texts selects the entry by something unique to it and then the control inside
 * it. The neighbouring order usually appears in shows, so that an action on the wrong entry is
 * noticed. One case adds its own order to the server's data, and others visit a second order first
 * to catch state that lingers.
 */
import { expect } from 'vitest'
import { addOrder } from '../../server/data/orders.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { PayType } from '../../src/records/payType.ts'
import { chooseAddress } from '../pickers.ts'
import { testActions } from './performAction.ts'
import { addPictures } from './steps.ts'

// Confirmation dialogs are addressed by their question, as in 是否取消订单？ with 取消订单, because the
// button repeats a label from the list. A pair in hides is narrower than a single text: 红芸豆 with
// 删除 must be gone as a pair, while the name alone may still occur. The review taps nth(3), which
// counts from zero and is therefore the fourth star, so discuss_star is 4. The refund with two
// photos expects two image paths joined by a vertical bar, so a single photo wouldn't match. The
// errand's trade number is checked only by its ending, 5102.
testActions([
  {
    title: 'removes the second product from the cart of the mall',
    user: '林小满',
    page: 'pages/third_goods/cart/cart',
    steps: [['竹浆卷纸', '删除']],
    sends: { '/api/good/DelShopCar': { id: 5, del: 1 } },
    shows: ['加大双人伞', '茶籽洗发水'],
    hides: ['竹浆卷纸'],
  },
  {
    title: 'orders only the selected product from the cart of the mall',
    user: '林小满',
    page: 'pages/third_goods/cart/cart',
    steps: [({ page }) => page.getByRole('checkbox', { name: '竹浆卷纸' }).tap(), '提交订单'],
    sends: {},
    shows: ['确认订单', '竹浆卷纸'],
    hides: ['加大双人伞', '茶籽洗发水'],
  },
  {
    title: 'orders the chosen variant of a product in the mall, and not the first one',
    user: '林小满',
    page: 'pages/third_goods/goods/goods',
    query: { id: 885017, type: 1 },
    steps: ['立即购买', '蓝', ({ page }) => page.locator('.van-popup').getByText('立即购买').tap()],
    sends: {},
    shows: ['确认订单', '蓝'],
    hides: ['紫'],
  },
  {
    title: "removes the second product from the cart of the members' shop",
    user: '林小满',
    page: 'pages/Vantel/user/shoppingCart',
    steps: [
      ['红芸豆', '删除'],
      ['确认删除', '删除'],
    ],
    sends: { '/api/vantel/delCar': { goodId: 4 } },
    shows: [['老肥皂', '删除']],
    hides: [['红芸豆', '删除']],
  },
  {
    title: 'removes the second animal from the sales cart',
    user: '吴春生',
    page: 'pages/buysellcattle/cardcar',
    steps: [['156002600000124', '删除']],
    sends: { '/api/niu/delCar': { id: 1 } },
    shows: ['156002600000125'],
    hides: ['156002600000124'],
  },
  {
    title: 'cancels the second of two unpaid beef orders',
    user: '林小满',
    page: 'pages/my/order/niuOrder',
    steps: [
      ['半头牛，分割好', '取消订单'],
      ['是否取消订单？', '取消订单'],
    ],
    errorMessage: '取消订单失败',
    sends: { '/api/niu/changeStatus': { id: 880102, status: 9 } },
    shows: [
      ['NR2612880101', '待支付'],
      ['NR2612880102', '已取消'],
    ],
  },
  {
    title: 'pays for a beef order after the customer has closed the payment sheet of another one',
    user: '林小满',
    page: 'pages/my/order/niuOrder',
    steps: [
      ['半头牛，分割好', '继续付款'],
      '关闭',
      async (phone) => {
        // Both unpaid orders offer 继续付款, so the card is narrowed by 牛腱子 before the button is
        // looked up. The sheet of the other order was opened and closed just before. Expecting
        // orderid 880101 here, and NR2612880102 still unpaid, shows that the closed sheet's order
        // isn't paid by mistake.
        await phone.page.locator('.lm-card', { hasText: '牛腱子' }).getByText('继续付款').tap()
        // The payment sheet must already be open for the right order. No other step of the case
        // picks a payment method or enters a password, so the expected PayType.balance and
        // password '123456' both depend on this call.
        await phone.payWithBalance()
      },
    ],
    sends: { '/api/NewBornPay/CZ_doPay': { orderid: 880101, niu_ka: 1, type: PayType.balance, password: '123456' } },
    shows: [['NR2612880102', '待支付']],
  },
  {
    title: 'confirms the delivery of a beef order, but not of one that the farm is still packing',
    user: '林小满',
    page: 'pages/my/order/niuOrder',
    steps: [
      ['NR2612880104', '确认收货'],
      ['是否确认收货？', '确认收货'],
    ],
    errorMessage: '确认收货失败',
    sends: { '/api/niu/changeStatus': { id: 880104, status: 6 } },
    shows: [
      ['NR2612880103', '待发货'],
      ['NR2612880104', '已完成'],
    ],
    hides: [['NR2612880103', '确认收货']],
  },
  {
    title: 'confirms the second of two door deliveries',
    user: '许木匠',
    page: 'pages/doorDupplyChain/buyWood/orderList',
    query: { merchantId: 0, shangjia: 0 },
    steps: [
      (phone) => phone.page.getByRole('tab', { name: '待收货' }).tap(),
      ['总计：¥3120.00', '确认收货'],
      ['请检查货物', '确认收货'],
    ],
    sends: { '/api/door/orderChangeStatus': { id: 91007, status: 6 } },
    shows: [['总计：¥2170.50', '待收货']],
    // The order is no longer on its way, so it leaves the tab.
    hides: ['总计：¥3120.00'],
  },
  {
    title: 'requests a refund for a door order, with two photos',
    user: '许木匠',
    page: 'pages/doorDupplyChain/doorFactorySell/orderList',
    query: { merchantId: 3447 },
    steps: [
      // The buyer has only paid the deposit of this order.
      async (phone) => {
        // Visits the refund page of order 91005 before the order that is really refunded. If the
        // page kept data from an earlier visit, the later check for ¥3120.00 on order 91007 would
        // fail.
        await phone.openPage('pages/doorDupplyChain/my/refund', { id: 91005 })
        // Waits for the first order's amount before leaving. Without this check the page could be
        // left before its data has arrived, and the visit would no longer prove that an old amount
        // is replaced.
        await phone.expectText('¥651.00')
        // Returns to the order list, where the next step looks for the entry with the total
        // ¥3120.00 and its 退货/退款 button. Without going back, that step would run on the refund
        // page of 91005.
        await phone.page.goBack()
      },
      ['总计：¥3120.00', '退货/退款'],
      // The buyer has already paid the whole price, not just the deposit.
      (phone) => phone.expectText('¥3120.00'),
      { 退款原因: '颜色和样品不一样' },
      addPictures(2),
      '提交',
    ],
    sends: {
      '/api/door/refundApply': {
        id: '91007',
        refund_remarks: '颜色和样品不一样',
        refund_img: expect.stringMatching(/^\/app\/\w+\.png\|\/app\/\w+\.png$/),
      },
    },
    // The local server accepts the refund after a few seconds. The status contains this text before and after that.
    shows: [['总计：¥3120.00', '退款/退货']],
  },
  {
    title: 'refuses the second of two repair orders',
    user: '石磊',
    page: 'pages/doorDupplyChain/require/recOrder',
    steps: [['合页响，有两副松了', '拒绝']],
    sends: { '/api/doorRepair/refuseOrder': { id: 92006 } },
    shows: [
      ['库房两扇门的锁要换', '接单'],
      ['合页响，有两副松了', '已拒绝'],
    ],
  },
  {
    title: 'refunds the second of two cleaning services',
    user: '秦巧云',
    page: 'pages/userModule/housekeeping/serverOrder',
    query: { type: 7 },
    steps: [['洗衣机清洗', '退款申请'], '确定'],
    sends: { '/api/NewBornPay/CZ_refund': { out_trade_no: 'JZ20261274011', refund_marks: '' } },
    shows: [
      ['布艺沙发清洗', '退款申请'],
      ['洗衣机清洗', '已退款'],
    ],
  },
  {
    title: "hands over the second member's order at the counter",
    user: '罗四妹',
    page: 'pages/Vantel/merchants/picking',
    steps: ['自提', ['GH26128400003', '未提'], ['确认提货', '确认']],
    sends: { '/api/vantel/ztOrderStatus': { orderId: 8400003 } },
    shows: ['GH26128400002'],
    hides: ['GH26128400003'],
  },
  {
    title: 'pays an unpaid order with the price of the variant that the buyer has chosen',
    user: '何老师',
    page: 'pages/my/order/order',
    steps: [
      // The sample data contains no unpaid order with a variant.
      async (phone) => {
        // Adds the order straight to the server's data, so it has to happen before the detail page
        // is opened. The id is known only at run time, which is why this is a function step and
        // the request accepts any number as order_id. The amount is in cents: 8600 for one item
        // becomes money '86.00' in the request. Changing cents, num or norm_id here means changing
        // goods_message below as well.
        const id = addOrder(108, {
          order_type: OrderKind.goods,
          status: OrderState.unpaid,
          cents: 8600,
          shopId: 11,
          lines: [{ id: 2101, num: 1, norm_id: 21012 }],
          address_id: 3,
        })
        // Opens the new order directly, since its id can't be written into the case's page or
        // query. The following steps, 立即付款 and 微信, act on this detail page. The request should
        // then repeat shop 11, address 3 and variant 21012 from the stored order, which shows that
        // the payment uses the buyer's choice.
        await phone.openPage('pages/my/order/order_detail', { id })
      },
      '立即付款',
      '微信',
    ],
    sends: {
      '/api/index/doPay': {
        order_id: expect.any(Number),
        shop_id: 11,
        order_type: 1,
        goods_message: [{ id: 2101, norm_id: 21012, num: 1, money: '86.00' }],
        address_id: 3,
        type: 1,
      },
    },
  },
  {
    title: 'pays an order only with the second stored-value card',
    user: '林小满',
    page: 'pages/merchant/place_order/place_order',
    query: { id: 11 },
    steps: [(phone) => chooseAddress(phone, '镇中学传达室'), '立即下单', '臻享卡', 'NO.8600 2101 0002', '立即支付'],
    sends: {
      '/api/user/payCardOrder': {
        goods_message: [expect.objectContaining({ id: 2103, num: 1, good_price: '12.50' })],
        address_id: 2,
        merchant_id: '11',
        order_message: '',
        remarks: ['8600 2101 0002'],
      },
    },
    shows: ['待发货'],
  },
  {
    title: 'cancels a paid errand that no rider has accepted yet, and requests a refund',
    user: '林小满',
    page: 'pages/wmall/my/list/list',
    steps: [
      ['买两斤橘子', '取消订单'],
      ['您确认要取消订单吗？', '取消订单'],
    ],
    errorMessage: '取消失败',
    sends: { '/api/index/refund': { out_trade_no: expect.stringMatching(/5102$/) } },
    shows: [
      ['共2样商品', '未接单'],
      ['买两斤橘子', '已退款'],
    ],
  },
  {
    title: 'confirms the arrival of an order in the order list, and then offers a review',
    user: '林小满',
    page: 'pages/my/order/order',
    steps: [
      ['百花蜜 500 克', '确认收货'],
      ['是否确认收货？', '确认收货'],
    ],
    errorMessage: '确认失败',
    sends: { '/api/order/OrderEditor': { id: 5012, status: OrderState.received } },
    shows: [
      ['苹果 5 斤', '确认收货'],
      ['百花蜜 500 克', '立即评价'],
    ],
  },
  {
    title: 'shows where a product is that a shop has sent by express',
    user: '林小满',
    page: 'pages/my/order/order_detail',
    query: { id: 5012 },
    steps: [['百花蜜 500 克', '查看物流']],
    sends: {},
    shows: ['【青禾县】已到达青禾县营业点'],
  },
  {
    title: 'submits the review of an order, and marks the order as done',
    user: '林小满',
    page: 'pages/publicPage/evaluate/evaluate',
    query: { id: 5004 },
    steps: [
      ({ page }) => page.locator('.van-rate__item').nth(3).tap(),
      (phone) => phone.fillIn('请输入你的评论', '油条脆'),
      '发表评论',
    ],
    sends: {
      '/api/order/AddOrderDiscuss': {
        discuss_content: '油条脆',
        discuss_star: 4,
        merchant_message_id: 14,
        order_id: '5004',
        type: 1,
      },
      '/api/order/OrderEditor': { id: '5004', status: OrderState.done },
    },
  },
  {
    title: 'requests the return of an order, with a photo',
    user: '林小满',
    page: 'pages/my/order/refund_goods',
    query: { order_id: 5005 },
    steps: [{ 请输入退货理由: '瓶子漏了' }, addPictures(1), '确认退货'],
    sends: {
      '/api/order/OrderEditor': {
        id: 5005,
        status: OrderState.returning,
        reason: '瓶子漏了',
        refund_img: expect.stringMatching(/^data:image\/png/),
      },
    },
  },
  {
    title: 'buys a product with points, and has it sent to the second address',
    user: '林小满',
    page: 'pages/my/integralMall/confirmChange',
    query: { id: 2 },
    steps: [(phone) => chooseAddress(phone, '镇中学传达室'), '确认兑换'],
    sends: { '/api/Integral/doChange': { id: '2', type: 1, address_id: 2 } },
    shows: ['兑换成功'],
  },
  {
    title: 'confirms the arrival of a product that the user bought with points',
    user: '林小满',
    page: 'pages/my/integralMall/myExchange',
    steps: [['南坡土蜂蜜', '查看详情'], '确认收货'],
    sends: { '/api/Integral/ReceivingGoods': { id: 3 } },
    shows: [
      ['桑溪新米', '查看详情'],
      ['南坡土蜂蜜', '已收货'],
    ],
  },
])
