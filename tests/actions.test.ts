/*
 * Tests one user action per row of a table, from the taps on a page to the requests that the
 * server gets and the texts that the page shows afterwards. A step is a text to tap, a pair of
 * texts that finds a button by the text near it, an object of form labels and values, or a
 * function that drives the phone itself. The helpers at the top return such functions, so nothing
 * in them runs while the table is built. At the end, a loop turns each row into a test and hands
 * it to `performAction`.
 */
import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { addOrder } from '../server/data/orders.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { OrderState } from '../src/records/orderState.ts'
import { PayType } from '../src/records/payType.ts'
import { choosePicture, type Phone } from './browser.ts'
import { performAction, type Action } from './performAction.ts'
import { chooseAddress } from './pickers.ts'
import { fillInPurchaseOrder } from './purchaseOrder.ts'

/**
 * Waits until buttons react again. They ignore taps for up to a second after the previous action. Wait in the page,
 * because its own timers can be late on a busy machine.
 */
const waitForTapCooldown = ({ page }: Phone) => page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1100)))

/** Requests an SMS code and enters it. */
const enterSmsCode = (mobile: string) => async (phone: Phone) => {
  // This tap sends the number that the page itself holds, and `mobile` isn't typed anywhere in
  // this helper. If a form has a field for the number, the row must fill it in first: the row
  // about the patient enters the new number in one step and then passes the same number to
  // `enterSmsCode`. The rows about bank cards type no number at all, and their expected `sendSms`
  // request still contains one. If `mobile` differs from what the page sends, the lookup below
  // finds no code for this request.
  await phone.tap('获取')
  // The lookup in the next line reads the server's data directly and doesn't wait for anything.
  // This message only appears after the page has had its reply, so the SMS exists by then. Without
  // this line, the lookup could run before the request arrives, and either fail or find an older
  // code for the same number.
  await phone.expectText('发送成功')
  // Looks up the code when the step runs, not when the table is built, because the helper returns
  // a function. The row can't know the code in advance, so its `sends` only expects six digits, as
  // in `/^\d{6}$/`. The `!` has no effect at run time: if there is no SMS for `mobile`, reading
  // `.code` throws and the test fails here. A number with several messages gives the last one,
  // which belongs to the tap above.
  await phone.fillIn('验证码', findLastSms(mobile)!.code)
}
/** Taps the first empty slot for pictures, and chooses pictures. */
const addPictures = (count: number) => (phone: Phone) => choosePicture(phone, '添加', count)

/**
 * Keeps the dates in the forms in the future, on whatever day the tests run. In 2030, for example,
 * the value is 2031: a row then enters `2031/03/05` and expects the server to get `2031-03-05`,
 * because the pages send dates with hyphens. The dates within a row differ from each other, such
 * as 5, 6 and 7 March in the freight order, so a page that mixes up two date fields fails the
 * test. The value is computed once, when the module loads, so the entered and the expected dates
 * can't disagree if the year changes during a run.
 */
const nextYear = new Date().getFullYear() + 1

/**
 * Each row is a test. `Action` explains the fields. Choose an entry that is neither the first nor the default, so that
 * the test fails if the page ignores the choice.
 */
const actions: Action[] = [
  // The user's account
  {
    title: 'adds printed cards of both types to the wallet, one after the other',
    user: '林小满',
    page: 'pages/my/discount_conpon/discount_conpon',
    steps: [
      '臻享卡',
      '绑卡',
      { 卡号: '8600 2101 0009', 密码: '668899' },
      '确认绑定',
      'Rivell卡',
      '绑卡',
      { 卡号: 'QHFM2026', 核验码: '5520' },
      '确认绑定',
    ],
    sends: {
      '/api/user/addCard': { card_no: '8600 2101 0009', card_key: '668899' },
      '/api/user/addTicket': { coupon_code: 'QHFM2026', jiaoyan_code: '5520' },
    },
    shows: ['NO.QHMI2026', 'NO.QHFM2026'],
  },
  {
    title: "saves the user's bank card",
    user: '林小满',
    page: 'pages/my/bank/addbank',
    steps: [
      { 类型: '个人', 开户行: '招商银行', 卡号: '6225880212345678901', 姓名: '林小满' },
      enterSmsCode('13800000001'),
      '确认',
    ],
    sends: {
      '/api/user/sendSms': { mobile: '13800000001' },
      '/api/user/bankCardEdit': {
        cash_card_type: 1,
        cash_bank_name: '招商银行',
        cash_card_no: '6225880212345678901',
        cash_holder_name: '林小满',
        cash_mobile: '13800000001',
        code: expect.stringMatching(/^\d{6}$/),
      },
    },
  },
  {
    title: "removes the user's bank card, even if the form contains a card",
    user: '林小满',
    page: 'pages/my/bank/addbank',
    steps: [
      { 类型: '个人', 开户行: '招商银行', 卡号: '6225880212345678901', 姓名: '林小满' },
      enterSmsCode('13800000001'),
      '解除绑定',
      ['是否解绑银行卡？', '解除绑定'],
    ],
    sends: {
      '/api/user/sendSms': { mobile: '13800000001' },
      '/api/user/bankCardEdit': {
        cash_card_type: '',
        cash_bank_name: '',
        cash_card_no: '',
        cash_holder_name: '',
        cash_mobile: '13800000001',
        code: expect.stringMatching(/^\d{6}$/),
      },
    },
    hides: ['招商银行'],
  },
  {
    title: "saves the user's new name and gender",
    user: '林小满',
    page: 'pages/my/set/setname/setname',
    steps: [{ 用户名: '小满', 性别: '男' }, '确认'],
    errorMessage: '修改失败',
    sends: { '/api/user/editInfo': { user_nickname: '小满', sex: 1 } },
  },
  {
    title: 'changes the login password, and signs the user out',
    user: '林小满',
    page: 'pages/my/set/password/password',
    steps: [{ 旧密码: 'qinghe123', 新密码: 'huaishu20' }, '确认修改'],
    sends: { '/api/user/changUserPasswdFromUser': { oldPasswd: 'qinghe123', newPasswd: 'huaishu20' } },
    shows: ['欢迎登录'],
  },
  {
    title: 'closes the account, and signs the user out',
    user: '许木匠',
    page: 'pages/my/set/set2',
    steps: ['注销账户', '确认注销'],
    sends: { '/api/user/cancelUser': {} },
    shows: ['欢迎登录'],
  },
  {
    title: 'unlinks the WeChat account',
    user: '周德海',
    page: 'pages/my/set/set',
    steps: ['微信关联一键认证', '立即解除'],
    sends: { '/api/user/cancel_wx': {} },
    shows: ['立即关联'],
  },
  {
    title: 'links the WeChat account',
    user: '林小满',
    page: 'pages/my/set/set',
    steps: [
      ({ page }) =>
        page.evaluate(() =>
          window.lumaro.setMockResult('weChatLogin', { openid: 'open-7', unionId: 'union-7', nickName: '满满' }),
        ),
      '微信关联一键认证',
      '绑定',
    ],
    sends: { '/api/user/editInfo': { wx_name: '满满', openid: 'open-7', uniacid: 'union-7' } },
    shows: ['满满'],
  },
  {
    title: 'deletes the second delivery address',
    user: '林小满',
    page: 'pages/my/set/address/address_detail',
    steps: [['镇中学传达室', '修改地址'], '删除地址'],
    sends: { '/api/user/del_address': { id: '2' } },
    shows: ['槐树街 20 号二楼'],
    hides: ['镇中学传达室'],
  },
  {
    title: 'adds a shop to the favourites and removes it again',
    user: '林小满',
    page: 'pages/merchant/shop/shop1',
    query: { id: 11 },
    steps: [
      '收藏',
      async (phone) => {
        // The button changes from 收藏 to 取消收藏 once the shop is a favourite. Waiting for the new
        // text makes sure that the page has reacted to the first tap before the test tries the
        // opposite action. It also separates the two requests, which need different ids: adding
        // sends the shop's id `'11'`, while removing sends 3, the id of the favourite itself.
        await phone.expectText('取消收藏')
        // The first tap has just started the cooldown, and the new text can appear well before it
        // ends. A tap during that time would have no effect: the shop would stay a favourite, and
        // the expected `ShopCollectDel` request would never arrive. The pause starts only after
        // the text is visible, so its 1.1 seconds cover the longest cooldown even if the reply was
        // quick.
        await waitForTapCooldown(phone)
        // Removes the favourite that the first step has added, in the same visit to the page. The
        // page therefore has to know the id of the new entry without being opened again. If it
        // sent the shop's id instead, the request would contain 11 and not match the expected 3.
        await phone.tap('取消收藏')
      },
    ],
    sends: {
      '/api/shop_collect/ShopCollectAdd': { user_id: 101, merchant_message_id: '11' },
      '/api/shop_collect/ShopCollectDel': { id: 3 },
    },
  },
  {
    title: 'removes the second of two favourite shops',
    user: '林小满',
    page: 'pages/my/collect/collect',
    steps: ['店铺', ['桑溪早点铺', '取消收藏']],
    sends: { '/api/shop_collect/ShopCollectDel': { id: 2 } },
    shows: ['春芽水果店'],
    hides: ['桑溪早点铺'],
  },
  {
    title: 'saves a company as the recipient of invoices',
    user: '周德海',
    page: 'pages/appmerchant/index/taitou/taitou',
    steps: [
      {
        发票内容: '商品类别',
        抬头类型: '单位',
        发票抬头: '老槐树粮油铺',
        单位税号: '92500101MA5U0011X8',
        开户银行: '桑溪信用社',
        银行账号: '6214600180000011',
        注册电话: '02300001011',
        注册地址: '槐树街 11 号',
        收票邮箱: 'zhou@qinghe.example',
      },
      '提交',
    ],
    sends: {
      '/api/door/upBill': {
        bill_type: '普通发票',
        bill_content: '商品类别',
        bill_taitou: '单位',
        bill_company_name: '老槐树粮油铺',
        bill_company_num: '92500101MA5U0011X8',
        bill_company_bankname: '桑溪信用社',
        bill_company_bank: '6214600180000011',
        bill_company_tel: '02300001011',
        bill_company_add: '槐树街 11 号',
        bill_company_email: 'zhou@qinghe.example',
      },
    },
  },

  // Carts and orders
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
        // Both unpaid orders have a 继续付款 button, so the search starts from the card that contains
        // the name of the product. The steps before this one opened the payment sheet for the
        // other order, 880102, and closed it again. A page that still remembers that order would
        // now pay for the wrong one. The row notices this twice: the payment request must contain
        // `orderid: 880101`, and order 880102 must still be shown as unpaid at the end.
        await phone.page.locator('.lm-card', { hasText: '牛腱子' }).getByText('继续付款').tap()
        // Completes the payment in the sheet that the previous line has opened, so the two lines
        // can't be swapped. The choice shows up in the expected request as `PayType.balance` with
        // the password `123456`. This is part of the same function as the tap above, because both
        // concern the second sheet, after the first one was closed without a payment.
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
      ['总计：¥3120.00', '确认收货'],
      ['请检查货物', '确认收货'],
    ],
    sends: { '/api/door/orderChangeStatus': { id: 91007, status: 6 } },
    shows: [
      ['总计：¥2170.50', '待收货'],
      ['总计：¥3120.00', '待评价'],
    ],
  },
  {
    title: 'requests a refund for a door order, with two photos',
    user: '许木匠',
    page: 'pages/doorDupplyChain/doorFactorySell/orderList',
    query: { merchantId: 3447 },
    steps: [
      // The buyer has only paid the deposit of this order.
      async (phone) => {
        // Visits the refund page of another order first, so that the page is opened twice in one
        // session with different amounts. The first visit has to show ¥651.00 and the second
        // ¥3120.00. If the page kept the order or the amount from the first visit, the check after
        // the next step would fail. The id is given directly here, while the second visit goes
        // through the button in the order list, as a user would do it.
        await phone.openPage('pages/doorDupplyChain/my/refund', { id: 91005 })
        // Waits until the page has loaded this order and worked out its amount. Going back earlier
        // could leave the page before it holds any data, and then the second visit would no longer
        // show whether old data is left over.
        await phone.expectText('¥651.00')
        // Returns to the order list through the browser's history, because the next step taps a
        // button there. Nothing was submitted during this visit, so the one refund request that
        // the row expects belongs to order 91007. The photos and the reason are also entered only
        // on the second visit.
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
    steps: ['自提', ['GH202612230003', '未提'], ['确认提货', '确认']],
    sends: { '/api/vantel/ztOrderStatus': { orderId: 8400003 } },
    shows: ['GH202612230002'],
    hides: ['GH202612230003'],
  },
  {
    title: 'pays an unpaid order with the price of the variant that the buyer has chosen',
    user: '何老师',
    page: 'pages/my/order/order',
    steps: [
      // The sample data contains no unpaid order with a variant.
      async (phone) => {
        // Adds the order directly to the data of the local server, for user 108, who is the user
        // of this row. The call sits inside a step so that it runs during this test. Written
        // straight into the table, it would already run while the module loads. The values
        // reappear in the expected payment: 8600 cents become the money `'86.00'`, and the product
        // 2101 keeps its variant 21012, its shop 11 and its address 3. A page that used a
        // different price or dropped the variant would send something else. If you change a value
        // here, change it in `sends` too.
        const id = addOrder(108, {
          order_type: OrderKind.goods,
          status: OrderState.unpaid,
          cents: 8600,
          shopId: 11,
          lines: [{ id: 2101, num: 1, norm_id: 21012 }],
          address_id: 3,
        })
        // Opens the new order by the id that `addOrder` has just returned. The order list belongs
        // to the row's `page` and may have loaded before this order existed, so the test doesn't
        // look for the order there. The id is only known at run time, which is why `sends` accepts
        // any number as `order_id`. It still has to be a number, so a page that passes on the text
        // from its query fails the test.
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

  // Money and coupons
  {
    title: "withdraws money from a merchant's own wallet instead of the shop's",
    user: '周德海',
    page: 'pages/appmerchant/index/bankCard/index-wallet',
    query: { isMerchants: 2 },
    steps: ['提现申请', { 真实姓名: '周德海', 请输入金额: '20.5' }, enterSmsCode('13800000002'), '提现'],
    sends: {
      '/api/user/sendSms': { mobile: '13800000002' },
      '/api/index/doCash': {
        name: '周德海',
        mobile: '13800000002',
        code: expect.stringMatching(/^\d{6}$/),
        money: '20.5',
        isMerchants: '2',
        type: 1,
      },
    },
    shows: ['9599.50'],
  },
  {
    title: 'registers the user as a group leader who pays the fee later, without asking for a payment',
    user: '何老师',
    page: 'pages/third_goods/teamMaster/teamMasterCenter',
    steps: ['支付服务费（默认后付）'],
    sends: { '/api/user/getHead': { end_time: expect.any(Number) } },
    shows: ['到期时间'],
  },
  {
    title: 'accepts the second of two gift cards',
    user: '何老师',
    page: 'pages/userModule/gift/giftList',
    steps: [['给孩子们买些本子。', '立即查看'], '开心收下'],
    sends: { '/api/couponMore/getThird': { id: 909, realPhone: '13800000008' } },
    shows: [
      ['谢谢你教我女儿写字。', '未领取'],
      ['给孩子们买些本子。', '已领取'],
    ],
  },
  {
    title: 'applies for a loan, with a photo of the construction permit',
    user: '许木匠',
    page: 'pages/doorDupplyChain/buyWood/fenqi',
    steps: [
      { 贷款金额: '12500.50', 房屋地址: '石桥镇木器巷 5 号', 联系人: '许小山', 手机号: '13900000055' },
      addPictures(1),
      '立即申请',
    ],
    sends: {
      '/api/loans/applyLoanZx': {
        loan_money: '12500.50',
        loan_address: '石桥镇木器巷 5 号',
        loan_name: '许小山',
        loan_mobile: '13900000055',
        loan_company: expect.stringMatching(/^\/app\/\w+\.png$/),
      },
    },
  },
  {
    title: 'claims the second coupon for merchants',
    user: '周德海',
    page: 'pages/appmerchant/index/purchaseVoucher/companyCoupon',
    steps: [['桑溪便民服务部', '立即领取']],
    sends: { '/api/couponMore/getServiceCoupon': { couponId: 12 } },
    shows: [
      ['青禾供销服务社', '立即领取'],
      ['桑溪便民服务部', '已领取'],
    ],
  },
  {
    title: "gives a coupon to the third member of the user's group",
    user: '周德海',
    page: 'pages/my/servercode/tuanuser',
    // The user first opens the sheet for another member.
    steps: [['13800000003', '发券'], '关闭', ['13800000006', '发券'], '确认发券'],
    sends: { '/api/user/tuanFaquana': { mobile: '13800000006', coupon_money: '' } },
  },
  {
    title: 'sends a message only to the member whose page is open',
    user: '周德海',
    page: 'pages/merchant/members/membershipDetails',
    query: { member_id: 11 },
    steps: ['发送消息', { 请输入标题: '新米到了', 请输入内容: '给您留了一袋' }, '确认发送'],
    sends: {
      '/api/merchant_member/sendMemberOne': {
        member_id: '11',
        title: '新米到了',
        content: '给您留了一袋',
        is_shop: 0,
        shopTicketId: '',
      },
    },
  },
  {
    title: 'sends the fourth coupon to the second member who has a birthday',
    user: '周德海',
    page: 'pages/merchant/members/memberList',
    steps: [
      ['孙桂兰的生日', '去发消息'],
      { 请输入内容: '生日快乐' },
      ({ page }) => page.getByRole('switch', { name: '优惠券' }).tap(),
      { 添加优惠券: '菜籽油 15 元券' },
      '确认发送',
    ],
    sends: {
      '/api/merchant_member/sendMemberBirthday': {
        member_id: '16',
        content: '生日快乐',
        is_shop: 1,
        shopTicketId: 739,
      },
    },
  },
  {
    title: 'registers a shop member who has scanned the QR code of an employee',
    user: '赵大勇',
    page: 'pages/merchant/members/registered',
    query: { merchant_message_id: 11, staff_user_id: 108 },
    steps: [{ 姓名: '赵大勇', 生日: '1988/03/07' }, '确认注册'],
    sends: {
      '/api/merchant_member/applyMember': {
        merchantId: '11',
        staffUserId: '108',
        memberName: '赵大勇',
        memberPhone: '13800000004',
        memberBirthday: '1988-03-07',
      },
    },
    shows: ['我的会员卡'],
  },
  {
    title: "doesn't mark a member's prize as collected if the merchant cancels, and then marks another prize",
    user: '周德海',
    page: 'pages/merchant/members/winningList',
    steps: [['陈阿婆', '核销'], '再想想', ['许木匠', '核销'], ['是否核销', '核销']],
    sends: { '/api/MerchantMember/doLotteryStatus': { id: 30 } },
    shows: [['许木匠', '已核销']],
    hides: [['陈阿婆', '已核销']],
  },

  // Shops and farms
  {
    title: 'deletes the fifth product of a shop',
    user: '周德海',
    page: 'pages/appmerchant/index/pdm/index_pdm',
    steps: [
      ['五谷礼盒', '删除'],
      ['确认删除', '删除'],
    ],
    sends: { '/api/good/GoodDel': { id: 2121 } },
    shows: ['糯米甜酒酿', '保供大米'],
    hides: ['五谷礼盒'],
  },
  ...(
    [
      ['address', 'alter-address', '店铺地址', 'merchant_address', '槐树街 66 号'],
      ['phone number', 'alter-phone', '服务电话', 'customer_phone', '13900000066'],
      ['discount for products', 'alter-spzk', '折扣', 'merchant_good_discount', '88'],
      ['discount for QR code payments', 'alter-jhsd', '折扣', 'merchant_us_card_issuing', '95'],
    ] as const
  ).map(([detail, page, label, fieldName, value]): Action => ({
    title: `saves a shop's new ${detail}`,
    user: '周德海',
    page: `pages/appmerchant/mine/${page}`,
    steps: [{ [label]: value }, '保存'],
    errorMessage: '保存失败',
    sends: { '/api/merchant/MerchantEditor': { id: 11, [fieldName]: value } },
  })),
  {
    title: "publishes a shop's freight order, and keeps only the shop's phone number for the next order",
    user: '周德海',
    page: 'pages/appmerchant/index/order/create-order',
    steps: [
      {
        货物名称: '一季稻',
        货物包装: '编织袋',
        货物重量: '3 吨',
        发货人: '小周',
        发货地址: '桑溪镇粮站 2 号库',
        收货人: '秦素芬',
        收货人电话: '13900000022',
        收货人地址: '石桥镇新码头 1 号',
        预计发货时间: `${nextYear}/03/05`,
        要求到货时间: `${nextYear}/03/06`,
        车辆要求: '厢式',
        仓储物流费: '480',
        卸货时间: `${nextYear}/03/07`,
        备注: '怕潮',
      },
      '提交',
    ],
    sends: {
      '/api/door/upSelfOrderData': {
        merchant_user_phone: '13800000002',
        goods_name: '一季稻',
        descc: '编织袋',
        weight: '3 吨',
        merchant_name: '小周',
        send_address: '桑溪镇粮站 2 号库',
        get_user_name: '秦素芬',
        get_user_phone: '13900000022',
        get_user_address: '石桥镇新码头 1 号',
        fahuo_timea: `${nextYear}-03-05`,
        daohuo_time: `${nextYear}-03-06`,
        cheliangyaoqiu: '厢式',
        postage: '480',
        xiehuoshijian: `${nextYear}-03-07`,
        beizhu: '怕潮',
      },
    },
    shows: [['发货人电话', '13800000002']],
    hides: [`${nextYear}-03-05`],
  },
  {
    title: 'deletes the second employee of a shop',
    user: '周德海',
    page: 'pages/appmerchant/index/wfm/index-wfm',
    steps: [
      ['何老师', '删除'],
      ['确认删除该员工吗?', '删除'],
    ],
    sends: { '/api/run_order/delStaff': { id: 2 } },
    shows: ['小满'],
    hides: ['何老师'],
  },
  {
    title: 'replaces the second admin of a farm',
    user: '吴春生',
    page: 'pages/guanliyuan/manage',
    query: { list: 0 },
    steps: ['吴小满', { 姓名: '孟小川', 电话: '13900000042' }, '保存'],
    sends: { '/api/niu/editManager': { id: '2', boss_name: '孟小川', phone: '13900000042' } },
    shows: ['田有根', '孟小川'],
    hides: ['吴小满'],
  },
  {
    title: "replaces a farm's vet",
    user: '吴春生',
    page: 'pages/guanliyuan/manage',
    query: { list: 1 },
    steps: ['苏半夏', { 姓名: '孟远山', 电话: '13800000013' }, '保存'],
    sends: { '/api/niu/editShouyi': { id: '1', shouyi_name: '孟远山', shouyi_phone: '13800000013' } },
    shows: ['13800000013'],
    hides: ['苏半夏'],
  },
  {
    title: 'publishes a notice about a cattle transport, with both addresses and dates',
    user: '吴春生',
    page: 'pages/buysellcattle/transport',
    steps: [
      {
        发货地址: '重庆市/重庆市/江津区',
        收货地址: '四川省/泸州市/泸县',
        详细地址: ['桑溪镇吴家牛场', '福集镇龙脑路 6 号'],
        货物名称: '活牛',
        发货时间: `${nextYear}/03/05`,
        交货时间: `${nextYear}/04/16`,
        请输入数量: '12',
        规格: '600 斤',
        其他: '要有护栏',
      },
      addPictures(1),
      '确认发布',
    ],
    sends: {
      '/api/information/addYunshu': {
        province: '重庆市',
        city: '重庆市',
        area: '江津区',
        address_detail: '桑溪镇吴家牛场',
        to_province: '四川省',
        to_city: '泸州市',
        to_area: '泸县',
        to_address_detail: '福集镇龙脑路 6 号',
        pinzhong: '活牛',
        timeb: `${nextYear}-03-05`,
        time: `${nextYear}-04-16`,
        num: '12',
        weight: '600 斤',
        imgs: expect.stringMatching(/^\/app\/\w+\.png$/),
        content: '要有护栏',
      },
    },
  },
  {
    title: 'creates a purchase order with the chosen places, lorry and logistics company',
    user: '吴春生',
    page: 'pages/buysellcattle/procurement/procurementForm',
    steps: [
      (phone) => fillInPurchaseOrder(phone, 'DJ-11'),
      {
        乙方发货地点: '四川省/泸州市/泸县',
        甲方指定到岸地点: '重庆市/重庆市/江津区',
        承运车辆要求: '5米2',
        车辆配置: '高栏',
        物流公司: '石桥牲畜运输队',
        溯源芯片类型: '高精',
        运费支付方式: '回单结',
      },
      '创建',
      ['确认创建?', '创建'],
    ],
    sends: {
      '/api/niu/addcaigou': expect.objectContaining({
        hetong_num: 'DJ-11',
        fahuodidian: '四川省泸州市泸县',
        shouhuodidian: '重庆市重庆市江津区',
        car: '5米2',
        peizhi: '高栏',
        zaizhong: '2.0～6.0吨',
        wuliu_mer_name: '石桥牲畜运输队',
        caigou_need_xinpian: '1',
        caigou_pay_type: '回单结',
      }),
    },
    shows: ['创建成功'],
  },

  // Profiles
  {
    title: 'changes the second job in a résumé',
    user: '林小满',
    page: 'pages/recruitment/user/My',
    steps: ['万家大超市', { 当时月薪: '3600' }, '修改'],
    sends: {
      '/api/Recruit/submitWorkExperience': {
        id: '2',
        company_name: '万家大超市',
        position: '收银员',
        start_time: '2022-07',
        end_time: '2024-02',
        industry: '商超',
        salary: '3600',
        content: '收银、理货，逢年过节带新人。',
      },
    },
  },
  {
    title: 'removes the second interest from a dating profile',
    user: '林小满',
    page: 'pages/userModule/dating/my/myInterest',
    steps: [
      async (phone) => {
        // The pause comes first, although no other step of this row precedes it. A tap during the
        // cooldown would simply be lost: the interest would stay in the list, and the expected
        // `updateInfo` request wouldn't be sent. The failure would then look like a fault in the
        // removal, while only the timing was wrong.
        await waitForTapCooldown(phone)
        // Narrows the search in three stages: the direct children of the chip list, the one that
        // contains 看书, and the button labelled 移除 inside it. A search for the label alone could
        // hit the button of another interest. The page sends the interests that are left as one
        // text, joined by commas. With 烘焙, 看书 and 养猫 in this order, removing the second gives
        // `烘焙,养猫`, while removing the first by mistake would give `看书,养猫`. The request therefore
        // shows which chip was removed, and that the order of the others is unchanged.
        await phone.page.locator('.lm-chips > *', { hasText: '看书' }).getByLabel('移除').tap()
      },
    ],
    sends: { '/api/love/addLoveUser': {}, '/api/love/updateInfo': { key: 'love_hobby', value: '烘焙,养猫' } },
    shows: ['烘焙', '养猫'],
    hides: ['看书'],
  },
  {
    title: 'saves a change to a dating profile that the operator has rejected',
    user: '石磊',
    page: 'pages/userModule/dating/informationDetail',
    query: { flag: 4 },
    steps: [{ 职业: '木门安装' }, '确认'],
    sends: { '/api/love/addLoveUser': {}, '/api/love/updateInfo': { key: 'love_occupation', value: '木门安装' } },
  },
  {
    title: "changes a patient's phone number, and sends the SMS code to the new number",
    user: '林小满',
    page: 'pages/registration/information',
    steps: [{ 手机号: '13900000001' }, enterSmsCode('13900000001'), '确认修改'],
    sends: {
      '/api/user/sendSms': { mobile: '13900000001' },
      '/api/doctor/patient': expect.objectContaining({
        name: '林小满',
        sex: '女',
        age: '28',
        address: '渝中区 重庆市 重庆市',
        detail_address: '槐树街18号3单元202',
        idcard: '50010119900307002X',
        idcard_a: expect.stringContaining('identification-card.blue'),
        idcard_b: expect.stringContaining('identification-card.red'),
        mobile: '13900000001',
        code: expect.stringMatching(/^\d{6}$/),
      }),
    },
  },

  // Communities
  {
    title: "votes in the community that the link contains instead of the user's current one",
    user: '林小满',
    page: 'pages/userModule/community/communityFun',
    query: { shop_id: 4 },
    steps: [
      (phone) => phone.openPage('pages/userModule/community/vote', { id: 31, sid: 1 }),
      '同意',
      '不用建',
      '确认投票',
    ],
    sends: { '/api/owner/CommitVote': { small_area_id: '1', vote_id: '31', vote_option: ['不用建'] } },
    shows: ['已投票'],
  },

  // Schools
  {
    title: 'changes a school application and one of its two special categories',
    user: '林小满',
    page: 'pages/userModule/school/schoolSignUp',
    steps: [
      '确定',
      { 学校名称: '泉水小学', 出生日期: '2014/06/05', 身份证号码: '500101201406050026' },
      '2.现役军人子女',
      '3.公安英模子女',
      addPictures(1),
      '修改',
    ],
    sends: {
      '/api/school/apply': {
        school_name: '泉水小学',
        name: '林一诺',
        sex: '女',
        nation: '汉族',
        birthday: '2014-06-05',
        idcard: '500101201406050026',
        with_fm: '女儿',
        province: '重庆市',
        county: '青禾县',
        town: '桑溪镇',
        road: '槐树街',
        house_number: '20 号 2 单元 301',
        fa_name: '林小满',
        fa_idcard: '500101198607120073',
        fa_mobile: '13800000001',
        live_province: '重庆市',
        live_county: '青禾县',
        live_town: '桑溪镇',
        live_road: '槐树街',
        live_house_number: '20 号 2 单元 301',
        live_be: '自购房',
        live_name: '林小满',
        live_idcard: '500101198607120073',
        live_with: '父母（继父母）',
        img_index: '',
        img_student: '',
        img_fa: '',
        img_add: '',
        img_old_: '',
        img_bir: '',
        prove: '',
        other: '3.公安英模子女|5.国家消防人员子女',
        other_img: [expect.stringMatching(/^data:image\/png/), expect.stringMatching(/fire-engine/)],
      },
    },
    shows: ['已提交，审核中'],
  },
  {
    title: 'registers a child for a transfer to another school',
    user: '林小满',
    page: 'pages/userModule/school/transfer/index3',
    query: { place_id: 9 },
    steps: [
      '确定',
      {
        姓名: '林一诺',
        身份证号: '500101201408150020',
        省市: '四川省',
        区县: '泸县',
        街镇: ['福集镇', '桑溪镇'],
        '路段/村社': ['龙脑路', '槐树街'],
        门牌号: ['6 号', '20 号'],
        居住房屋类别: '一般性租房',
        房产持有人姓名: '周桂芳',
        房产持有人或租赁人身份证号: '500101198607120073',
        与学生关系: '祖父母',
      },
      '下一步',
      {
        转出学校所在省市: '四川省',
        转出学校所在区县: '泸县',
        转出学校名称: '福集小学',
        就读年级: '小学2020级',
        学籍号: 'G500101201408150020',
        家长姓名: '林小满',
        联系电话: '13800000001',
        其他补充信息: '援藏干部子女',
        申报复核地点: 'Ilvaro城教管中心',
      },
      '提交保存',
    ],
    sends: {
      '/api/school/changSchooleTwo': {
        batch_id: 3,
        data: {
          place_id: '9',
          student_name: '林一诺',
          student_cardnum: '500101201408150020',
          student_province: '四川省',
          student_city: '泸县',
          student_street: '福集镇',
          student_road: '龙脑路',
          student_house_number: '6 号',
          house_street: '桑溪镇',
          house_road: '槐树街',
          house_house_number: '20 号',
          house_category: '一般性租房',
          house_name: '周桂芳',
          house_cardnum: '500101198607120073',
          house_relation: '祖父母',
          chang_school_province: '四川省',
          chang_school_city: '泸县',
          chang_school_name: '福集小学',
          student_school_grade: '小学2020级',
          student_school_num: 'G500101201408150020',
          parent_name: '林小满',
          parent_phone: '13800000001',
          supplementInfo: '援藏干部子女',
          form_add: 'Ilvaro城教管中心',
        },
      },
    },
    shows: ['申报序号为1001号', '到Ilvaro城教管中心进行现场复核'],
  },
  {
    title: "registers a child whose guardian isn't a parent at a rural primary school",
    user: '林小满',
    page: 'pages/userModule/school/transfer/index2',
    query: { place_id: 9 },
    steps: [
      '确定',
      {
        姓名: '林一诺',
        身份证号: '500101201408150020',
        省市: '四川省',
        区县: '泸县',
        街镇: ['福集镇', 'Ilvaro城街道'],
        '路段/村社': ['龙脑路', '槐树街'],
        门牌号: ['6 号', '20 号'],
        户主与学生关系: '母亲',
        户籍登记时间: '2016年',
        居住房屋类别: '一般性租房',
        房产持有人或租赁人姓名: '周桂芳',
        房产持有人或租赁人身份证号: '500101198607120073',
        房产持有人或租赁人与学生关系: '外祖父母',
        // The month of the household registration has no label of its own.
        请选择: '5月',
      },
      '下一步',
      {
        监护人类别: '其他',
        其他监护人姓名: '周桂芳',
        其他监护人联系电话: '13900000061',
        其他监护人与学生关系: '外祖父母',
        其他补充信息: '援藏干部子女',
        申报复核地点: 'Ilvaro泉教管中心',
      },
      '提交保存',
    ],
    sends: {
      '/api/school/changSchooleTwo': {
        batch_id: 2,
        data: {
          place_id: '9',
          student_name: '林一诺',
          student_cardnum: '500101201408150020',
          student_province: '四川省',
          student_city: '泸县',
          student_street: '福集镇',
          student_road: '龙脑路',
          student_house_number: '6 号',
          student_relation: '母亲',
          student_year: '2016',
          student_month: '5',
          house_street: 'Ilvaro城街道',
          house_road: '槐树街',
          house_house_number: '20 号',
          house_category: '一般性租房',
          house_name: '周桂芳',
          house_cardnum: '500101198607120073',
          house_relation: '外祖父母',
          category_guardians: '其他',
          father_name: '',
          father_cardnum: '',
          father_phone: '',
          mother_name: '',
          mother_cardnum: '',
          mother_phone: '',
          other_name: '周桂芳',
          other_phone: '13900000061',
          other_relation: '外祖父母',
          supplementInfo: '援藏干部子女',
          form_add: 'Ilvaro泉教管中心',
        },
      },
    },
    shows: ['申报序号为1001号', '7月10日至15日', '到Ilvaro泉教管中心进行线下复核'],
  },
]

// Registers the tests while the module loads, in the order of the table. The arrow function
// returns the promise of `performAction`, so Vitest waits for it; with braces and no `return`, a
// test would end before its steps are done. Rows must not build on each other. One row cancels
// order 880102, for example, and the next one expects it to be unpaid, so each test has to begin
// with the original sample data. The title is the only name of a test in the report, so keep it
// unique, also for the four rows that `map` creates from short lists.
for (const action of actions) test(action.title, () => performAction(action))
