/*
 * Drives account actions through the app's pages and checks what they send and what the user sees
 * afterwards, from bank cards, passwords and addresses to favourites, profiles and a community
 * vote. The cases are plain data for testActions: a user, a start page with an optional query,
 * steps in order, and the expected request bodies keyed by API path. A step can be a label, a pair
 * of texts, an object of form values, or a function that works on the phone or its Playwright
 * page. Because sends is an object, a case can describe just one body per path.
 */
import { expect } from 'vitest'
import { testActions } from './performAction.ts'
import { enterSmsCode, waitForTapCooldown } from './steps.ts'

/**
 * The keys are the labels of the form fields, and the values are what gets typed or chosen. The
 * case that saves the card expects 个人 to arrive as cash_card_type 1 and the other values
 * unchanged, so edit both places together. The case that removes the card fills in the same values
 * but expects empty strings, which proves that the form's content isn't sent. Keep the card number
 * a string: its 19 digits exceed the range in which a JavaScript number is exact.
 */
const bankCardFields = { 类型: '个人', 开户行: '招商银行', 卡号: '6225880212345678901', 姓名: '林小满' }

// Order matters within steps. The SMS code is entered before the final button, and the number
// passed to enterSmsCode must equal the mobile in both expected requests. The WeChat case sets its
// mock result before the first tap; that inner callback runs in the browser, so it can't use
// variables of this module. The vote case starts in community 4 and then opens a link with sid 1,
// so small_area_id '1' shows that the link wins. Codes are matched as exactly six digits, and the
// patient request may contain more fields than the listed ones.
testActions([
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
    steps: [bankCardFields, enterSmsCode('13800000001'), '确认'],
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
    steps: [bankCardFields, enterSmsCode('13800000001'), '解除绑定', ['是否解绑银行卡？', '解除绑定']],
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
    shows: ['1号楼301'],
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
        // The label changes from 收藏 to 取消收藏 once the shop is a favourite. Checking for it first
        // ties the second tap to the finished addition, so the case can't try to remove a
        // favourite that isn't there yet.
        await phone.expectText('取消收藏')
        // The previous step has just tapped 收藏, and the next tap follows at once. Without this
        // pause the second tap could fall into the cooldown of the first, and the expected
        // ShopCollectDel request would be missing.
        await waitForTapCooldown(phone)
        // This tap leads to the ShopCollectDel request. Its id may be any number, because the
        // favourite is created during the case; it isn't compared with the shop's id, which the
        // addition sends as the string '11'.
        await phone.tap('取消收藏')
      },
    ],
    sends: {
      '/api/shop_collect/ShopCollectAdd': { user_id: 101, merchant_message_id: '11' },
      '/api/shop_collect/ShopCollectDel': { id: expect.any(Number) },
    },
  },
  {
    title: 'opens a favourite product of the mall',
    user: '林小满',
    page: 'pages/my/collect/collect',
    steps: ['铸铁炒锅'],
    sends: {},
    shows: ['商品详情', '铸铁炒锅'],
  },
  {
    title: 'opens a favourite shop by its name',
    user: '林小满',
    page: 'pages/my/collect/collect',
    steps: ['店铺', '桑溪早点铺'],
    sends: {},
    shows: ['豆浆油条', '价格确认'],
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
        // This case has a single tap, and the wait stands before it, although no earlier step in
        // the list taps anything. Keep it first, so that a cooldown that is still running can't
        // swallow the removal.
        await waitForTapCooldown(phone)
        // The text filter picks the one chip that contains 看书, and the label is then looked up
        // inside that chip. A page-wide search for 移除 could match several chips, which Playwright
        // rejects for a tap. The request carries the interests that remain, joined by a comma as
        // '烘焙,养猫', and not the removed one.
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
])
