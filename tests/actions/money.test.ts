/*
 * Plays through actions that involve money or things of value, such as a withdrawal, a loan,
 * coupons, gift cards and prizes, along with messages to shop members. The cases go to testActions
 * as data, which pairs the steps of a user with the requests and texts expected from them. Many
 * cases pick an entry that isn't the first, or touch another entry beforehand. The expected id
 * then proves that the chosen entry was used, and a neighbour listed in shows proves that it kept
 * its state. Changing the order of such steps would weaken the case even if it still passed.
 */
import { expect } from 'vitest'
import { testActions } from './performAction.ts'
import { addPictures, enterSmsCode } from './steps.ts'

// Expected values keep the form in which the page sends them. The withdrawal sends '20.5' as typed
// and isMerchants as the string '2', although the query holds the number 2, whereas the birthday
// is typed as 1988/03/07 and sent as 1988-03-07. A message without a coupon has is_shop 0 and an
// empty shopTicketId; the birthday message turns the switch on before it chooses the coupon, and
// so expects 1 and 739. In the prize case, 再想想 cancels the first dialog, so only id 30 is
// expected. The pair with 是否核销 then addresses the dialog, because the list has buttons labelled 核销
// too.
testActions([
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
    // Name the prize, because both people have older prizes in the list.
    shows: [
      ['许木匠', '5 元券已核销'],
      ['陈阿婆', '鸡蛋 5 枚核销'],
    ],
  },
])
