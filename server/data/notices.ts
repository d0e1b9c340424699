import type { NoticeRow } from '../../src/areas/general/notices/notices.ts'
import { formatTime } from '../../src/common/time.ts'
import { getBannerPath, getBrochurePagePath } from '../pictures/paths.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { getChipNumber } from './farm.ts'
import { getBeefLabelQrCodePath } from './meatPlants.ts'
import { createSampleOrders } from './orders.ts'

export interface Notice extends NoticeRow {
  id: number
  /** Id of the notice type in `noticeTypes`. */
  type: number
  /** Id of the only user who gets the notice. By default, all users get it. */
  to?: number
  /** Whether the notice is unread. Only set for notices to a single user. */
  unread?: boolean
}

/** The types of notices, in the order in which the notices tab lists them. */
export const noticeTypes = [
  { id: 1, title: '订单通知', picture: 'package', tint: 'amber' },
  { id: 2, title: '支付通知', picture: 'credit-card', tint: 'green' },
  { id: 3, title: '系统通知', picture: 'bell', tint: 'red' },
] as const
/** Ids of the notice types. */
export const [orderNotice, paymentNotice, systemNotice] = [1, 2, 3]
/** Value of `url_type` for notices that open a page of the app. */
const appPageLink = 2

/** Sample notices that link to cattle sale pages. Nothing else in the app links to these pages. */
const cattleSaleLinks = [
  {
    title: '吴家牛场：单头牛可以直接下单',
    desc: '芯片尾号 120，570 斤，每斤 14 元。',
    url: '/pages/buysellcattle/gooddetailpop?id=156002600000120&weight=570&danjia=14',
  },
  {
    title: '吴家牛场：销售车里有一头牛等着下单',
    desc: '填好收货人和验证码就行。',
    url: `/pages/buysellcattle/carorderpop?list=${encodeURIComponent('[{"id":1,"dingjin":"100"}]')}`,
  },
  {
    title: '吴家牛场：买的牛到了，凭验证码签收',
    desc: '芯片尾号 201，孟家牛场发来的。',
    url: '/pages/buysellcattle/qianshoupop?cardid=156002600000201',
  },
  {
    title: '吴家牛场：看看到货的牛，再签收',
    desc: '芯片尾号 201，附产品详情。',
    url: '/pages/buysellcattle/order-qianshou?xinpian_num=156002600000201',
  },
]

/** Sample QR code labels for packaged beef. Some already belong to an animal. Cutting plants can assign the others. */
const sampleLabels = [
  ['一盒牛肉', getBeefLabelQrCodePath(880_001)],
  ['还没贴的牛肉码', getBeefLabelQrCodePath(880_021)],
  ['一卷牛肉码', getBeefLabelQrCodePath(990_003)],
  ['还没贴的牛肉饼码', getBeefLabelQrCodePath(890_011, true)],
  ['一卷牛肉饼码', getBeefLabelQrCodePath(990_012, true)],
] as const
/** The cattle in a sample batch of beef. */
export const beefBatch = [
  { niu_xinpian: getChipNumber(101), niu_jyjc: 'GY-26-4101' },
  { niu_xinpian: getChipNumber(102), niu_jyjc: 'GY-26-4102' },
  { niu_xinpian: getChipNumber(103), niu_jyjc: '' },
]
/** Photos of the quarantine certificates for the sample batch, `beefBatch`. */
export const beefCertificates = [
  { content: `${getBrochurePagePath('动物检疫', '桑溪镇畜牧兽医站', 'scroll.cow', 'amber')}|` },
  { content: `${getBrochurePagePath('运输检疫', '石桥牲畜运输队', 'scroll.delivery-truck', 'green')}|` },
]
const beefLinks = [
  {
    title: '学校食堂：这批肉饼的档案',
    desc: '两头牛，同一批分割。',
    url: '/pages/buysellcattle/info1?id=890001',
  },
  {
    title: '学校食堂：这批牛怎么养的',
    desc: '品种、喂养和健康，都在档案里。',
    url: `/pages/buysellcattle/infoyz?id=${encodeURIComponent(JSON.stringify(beefBatch))}`,
  },
  {
    title: '学校食堂：这批牛的检疫证明',
    desc: '证明的照片，点开能放大。',
    url: `/pages/buysellcattle/infoDeil?type=3&datainfo=${encodeURIComponent(JSON.stringify(beefCertificates))}`,
  },
]

/** Creates a system notice for each link. The first is `latestHoursAgo` hours old, and each other one an hour older. */
const createSampleLinkNotices = (
  links: { title: string; desc: string; url: string }[],
  firstId: number,
  latestHoursAgo: number,
  to?: number,
) =>
  links.map(({ title, desc, url }, index) => ({
    id: firstId + index,
    type: systemNotice,
    to,
    title,
    create_time: formatHoursAgo(latestHoursAgo + index),
    img: '',
    desc,
    url_type: appPageLink,
    url,
    content: '',
  }))

const [xiaoman, dehai, chunsheng] = [101, 102, 103]
const getOrdersPaidByXiaoman = () =>
  createSampleOrders().filter((order) => order.user_id === xiaoman && order.order_pay_way)

export const notices = table('notices', (): Notice[] => [
  {
    id: 1001,
    type: 1,
    to: xiaoman,
    unread: true,
    title: '你的水果已经出门了',
    create_time: formatHoursAgo(2),
    img: '',
    desc: '骑手在路上，今天下午到。',
    url_type: 2,
    url: '/pages/my/order/order_detail?id=5003',
    content: '',
  },
  {
    id: 1002,
    type: 1,
    to: xiaoman,
    unread: true,
    title: '两件东西等你评价',
    create_time: formatHoursAgo(30),
    img: '',
    desc: '说说味道怎么样，后面的人好选。',
    url_type: 2,
    url: '/pages/my/order/order?status=4',
    content: '',
  },
  {
    id: 1003,
    type: 1,
    to: xiaoman,
    title: '买的不合适？七天内能退',
    create_time: formatHoursAgo(46),
    img: '',
    desc: '说说为什么，店家点头就退钱。',
    url_type: 2,
    url: '/pages/my/order/refund_goods?order_id=5012',
    content: '',
  },
  {
    id: 1004,
    type: 1,
    to: xiaoman,
    unread: true,
    title: '超市返你 20 元，还没去领',
    create_time: formatHoursAgo(47),
    img: '',
    desc: '带上当天的小票，到服务台出示这张券的码。',
    url_type: 2,
    url: '/pages/userModule/discountCoupon/zfcoupondetail?id=752',
    content: '',
  },
  ...getOrdersPaidByXiaoman()
    .slice(0, 4)
    .map(({ id, order_price, create_time }, index) => ({
      id: 1011 + index,
      type: 2,
      to: xiaoman,
      title: `付款成功 ${order_price} 元`,
      create_time,
      img: '',
      desc: '',
      url_type: 2,
      url: `/pages/my/order/order_detail?id=${id}`,
      content: '',
    })),
  {
    id: 1031,
    type: 3,
    title: '周日凌晨维护一小时',
    create_time: formatHoursAgo(20),
    img: getBannerPath('夜里歇一歇', '周日 1:00 到 2:00 暂停付款', 'crescent-moon.hammer-and-wrench', 'violet'),
    desc: '1:00 到 2:00 不能付款，其他功能照常。',
    url_type: 1,
    url: '',
    content: '<p>为了让付款更稳，周日凌晨 1:00 到 2:00 维护支付系统。</p><p>给你添麻烦了。</p>',
  },
  {
    id: 1033,
    type: 3,
    title: '出门玩，票在手机里买',
    create_time: formatHoursAgo(30),
    img: getBannerPath('票务开张', '古城、温泉、摩天轮，扫码进门', 'ferris-wheel.admission-tickets', 'red'),
    desc: '十八种票，单张和套票都有，到门口出示二维码。',
    url_type: 2,
    url: '/pages/ticket/ticket',
    content: '',
  },
  {
    id: 1034,
    type: 3,
    title: '镇上招服务商',
    create_time: formatHoursAgo(34),
    img: getBannerPath('镇上招服务商', '带邻居的店上平台，月月有佣金', 'handshake.convenience-store', 'blue'),
    desc: '教店家收款、接单，他们卖得多，您拿得多。',
    url_type: 2,
    url: '/pages/appmerchant/cooperation/cooperationIntro',
    content: '',
  },
  {
    id: 1035,
    type: 3,
    title: '卖家具的，可以月底再结账',
    create_time: formatHoursAgo(37),
    img: '',
    desc: '家居经销商先拿货，月结。',
    url_type: 2,
    url: '/pages/appmerchant/cooperation/jxsapply',
    content: '',
  },
  {
    id: 1036,
    type: 3,
    title: '桑溪镇吴家牛场有牛卖',
    create_time: formatHoursAgo(39),
    img: '',
    desc: '西门塔尔牛十二头，六七百斤，看牛先打电话。',
    url_type: 2,
    url: '/pages/buysellcattle/buycattledetail?id=902',
    content: '',
  },
  {
    id: 1032,
    type: 3,
    title: '年货会抽中的卡还没有领',
    create_time: formatHoursAgo(40),
    img: '',
    desc: '臻享卡和 Rivell卡各一张，先绑先得。',
    url_type: 1,
    url: '',
    content:
      '<p>臻享卡：卡号 8600 2101 0009，密码 668899</p><p>Rivell卡：卡号 QHFM2026，核验码 5520</p><p>在“我的”里打开提货卡/券，点绑卡。</p>',
  },
  {
    id: 1038,
    type: 3,
    to: dehai,
    title: '商品详情在手机上也能写了',
    create_time: formatHoursAgo(44),
    img: '',
    desc: '字大一点，配张图，买的人看得明白。',
    url_type: 2,
    url: '/pages/appmerchant/index/pdm/alter-sort?id=2101',
    content: '',
  },
  {
    id: 1039,
    type: 3,
    to: chunsheng,
    title: '吴家牛场：治过病的牛，档案补齐了',
    create_time: formatHoursAgo(50),
    img: '',
    desc: 'SX260122 的用药和买卖都记在档案里，牛场的人可以看。',
    url_type: 2,
    url: '/pages/buysellcattle/baseinfodetail?id=122&type=1',
    content: '',
  },
  ...createSampleLinkNotices(cattleSaleLinks, 1060, 51, chunsheng),
  {
    id: 1037,
    type: 3,
    title: '牛肉从哪来，扫标签就知道',
    create_time: formatHoursAgo(52),
    img: '',
    desc: '每盒牛肉、每块肉饼都有自己的码。',
    url_type: 1,
    url: '',
    content:
      '<p>截图，再从首页的扫一扫里选这张图。</p>' +
      sampleLabels.map(([name, path]) => `<p>${name}</p><p><img src="${path}" alt=""></p>`).join(''),
  },
  ...createSampleLinkNotices(beefLinks, 1070, 56),
  // Further notices, so that the list has a second page.
  ...Array.from({ length: 18 }, (_, index) => ({
    id: 1040 + index,
    type: 3,
    title: ['桑溪镇停水通知', '合作医疗开始缴费', '秸秆回收点新增两处', '防汛提醒'][index % 4]!,
    create_time: formatHoursAgo(60 + index * 40),
    img: '',
    desc: [
      '周三上午检修水管，请提前接水。',
      '今年标准不变，年底前缴清。',
      '每亩补 20 元，自己送来再加 5 元。',
      '近两日有大雨，请远离河道。',
    ][index % 4]!,
    url_type: 1,
    url: '',
    content: '<p>详情请咨询村委会，电话在村务公开栏。</p>',
  })),
])

/** Returns the notices of one type that a person gets, latest first. */
export const getNotices = (personId: number, type: number) =>
  notices.filter((notice) => notice.type === type && (!notice.to || notice.to === personId))

/**
 * Sends a notice to a person. A tap on the notice opens `url`, a page of the app.
 *
 * Anybody can load notices without a login, so `title` must not contain names, phone numbers, addresses or codes.
 */
export function notifyUser(personId: number | undefined, title: string, url: string, type = orderNotice) {
  if (!personId) return
  notices.unshift({
    title,
    url,
    type,
    url_type: appPageLink,
    img: '',
    desc: '',
    content: '',
    create_time: formatTime(nowInSeconds()),
    id: nextId(),
    to: personId,
    unread: true,
  })
}

export function notifyAboutPayment(personId: number | undefined, title: string, url: string) {
  notifyUser(personId, title, url, paymentNotice)
}

/** Tells a person whether the operator has approved an application. `subject` names what the person applied for. */
export function notifyApplicantOfDecision(
  personId: number | undefined,
  subject: string,
  isApproved: boolean,
  url: string,
) {
  const result = isApproved ? '通过了' : '没有通过'
  notifyUser(personId, `${subject}${result}`, url, systemNotice)
}
