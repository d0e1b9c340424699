/*
 * Provides the texts that the app shows as news, terms, rules, help and school notices, told apart
 * by their numeric type. Bodies are HTML strings, put together from paragraphs and, in some
 * articles, pictures or QR codes. The array is built once, when the module loads, and it is
 * grouped by purpose rather than sorted by ID or time, so code that needs the newest article first
 * has to sort. The help articles at the end are generated from lists of titles and share one body
 * per group, while the others are written out one by one.
 */
import type { NewsArticle } from '../../src/records/adsAndNews.ts'
import { getBannerPath, getPicturePath, getQrCodePath } from '../pictures/paths.ts'
import { formatHoursAgo } from '../tables.ts'
import { toHtmlParagraphs } from './html.ts'

/**
 * The inherited `create_time` is removed first because an interface can't redeclare a field with
 * an incompatible type, and here it has to be a formatted string. Cover pictures are optional: the
 * news items have one, but most of the terms and rules don't, so code that lists articles of
 * several types must cope without it.
 */
interface Article extends Omit<NewsArticle, 'create_time'> {
  /**
   * IDs are assigned by hand and must stay unique, although they aren't in ascending order. The
   * generated help articles count up from 601 and from 611, so the first group has room for ten
   * titles before its IDs run into the second group. It uses 601 to 603 now.
   */
  id: number
  /** 1: terms and rules, 3: news, 6: help for the talent portal, 19: school notices. */
  type: number
  /**
   * Splits the help articles of type 6 into two groups: 1 for the three questions and 2 for the
   * two documents about regulations and files. Articles of other types leave it undefined.
   */
  type_two?: number
  /**
   * Calculated when the module loads, so the text stays the same while the server runs and the
   * article slowly gets older than the number of hours given. In the generated groups each title
   * is 30 hours older than the one before: 400, 430 and 460 hours for the first group.
   */
  create_time: string
  /**
   * A short summary, set on the school notices and on the delivery notice 384, where it repeats
   * the title. It is undefined for the rest.
   */
  describe?: string
  /** Page that shows this school notice instead of the usual notice page. */
  url?: string
}
/**
 * The three school notices use this constant, while the other types are written as plain numbers.
 * Notice 1901 builds its body from pairs of a form's name and its page: 'index3', for example,
 * becomes a heading paragraph followed by a QR code for the transfer page of that name. The pieces
 * are joined with an empty string, since turning the array into text directly would put commas
 * between them. Notice 1903 has an empty body because its `url` leads to a page of its own.
 */
export const schoolNoticeType = 19

/**
 * Adds the `/img` prefix itself, so pass the path just as `getBannerPath` or `getQrCodePath`
 * returns it. A path that already has the prefix would get it twice. `title_img` is different: it
 * stores the path without the prefix. The path is inserted into the attribute unchanged, so it
 * must not contain double quotes.
 */
const createPictureHtml = (path: string) => `<p><img src="/img${path}" alt=""></p>`

/** The operator's articles: news, terms, rules and help. */
export const articles: Article[] = [
  {
    id: 301,
    type: 3,
    title: '桑溪镇新米开仓，六个镇同时到店',
    create_time: formatHoursAgo(5),
    title_img: getPicturePath('sheaf-of-rice', 'amber'),
    details:
      createPictureHtml(getBannerPath('新米开仓', '县里六个镇的米，今天到店', 'cooked-rice.sheaf-of-rice', 'red')) +
      toHtmlParagraphs(
        '今年雨水匀，桑溪镇的一季稻比往年早熟了四天。昨天傍晚，头一批新米在镇粮站过了秤，今天一早送到各镇的店里。',
        '老槐树粮油铺的周德海说：“新米水分足，淘一遍就够，煮饭少放半指水。”',
        '<strong>怎么买</strong>：在首页搜“新米”，满 59 元送到家；也可以到店自取，店里现碾。',
      ),
  },
  {
    id: 302,
    type: 3,
    title: '农机合作社开始接秋播预约',
    create_time: formatHoursAgo(27),
    title_img: getPicturePath('tractor', 'green'),
    details: toHtmlParagraphs(
      '青禾县农机合作社从本周起接受秋播预约，旋耕、起垄、播种都能约，按亩计价，雨天顺延不收费。',
      '南坡、桑溪、石桥三个片区各有两台机器值班。先约先排，老人户优先。',
    ),
  },
  {
    id: 303,
    type: 3,
    title: '旧木门可以折价了',
    create_time: formatHoursAgo(52),
    title_img: getPicturePath('door', 'sand'),
    details: toHtmlParagraphs(
      '许木匠的门铺开始以旧换新：上门量尺时看门，实木旧门一扇抵 200 元，复合门抵 80 元。',
      '量尺免费，做门二十天，安装当天收走旧门。',
    ),
  },
  {
    id: 304,
    type: 3,
    title: '县卫生院周六加开儿童接种',
    create_time: formatHoursAgo(75),
    title_img: getPicturePath('syringe', 'teal'),
    details: toHtmlParagraphs('本周六上午八点到十一点半，县卫生院一楼加开儿童接种窗口。请带上接种本，先在手机上取号。'),
  },
  {
    id: 305,
    type: 3,
    title: '去县城的班车多了一趟晚班',
    create_time: formatHoursAgo(126),
    title_img: getPicturePath('bus', 'blue'),
    details: toHtmlParagraphs('桑溪镇到县城的班车从下周一起增加 19:40 一趟，末班回镇 20:50。票价不变，刷码上车。'),
  },
  {
    id: 306,
    type: 3,
    title: '老槐树下的露天电影，周五晚上见',
    create_time: formatHoursAgo(170),
    title_img: getPicturePath('film-projector', 'violet'),
    details: toHtmlParagraphs('自带小板凳，七点半开场。下雨就改到镇文化站一楼。'),
  },
  // Terms that users accept when they order or pay.
  {
    id: 363,
    type: 1,
    title: '平台免责申明',
    create_time: formatHoursAgo(2000),
    details: toHtmlParagraphs(
      '平台帮你找到上门服务的商家，服务由商家提供，质量和安全由商家负责。',
      '下单前请和商家说清楚要做什么、多少钱、多久做完。临时加价可以拒绝，并打客服电话告诉我们。',
      '老人、孩子单独在家时，请有家人在场。贵重物品请提前收好。',
      '商家弄坏了东西，平台协助你要求赔偿，先把现场拍下来。',
    ),
  },
  {
    id: 374,
    type: 1,
    title: '个人信息与隐私协议保护条款',
    create_time: formatHoursAgo(2000),
    details: toHtmlParagraphs(
      '一、你填的姓名和手机号只用来联系你，不卖给别人，也不发广告。',
      '二、不想再被联系，打客服电话说一声，我们当天删除。',
    ),
  },
  {
    id: 375,
    type: 1,
    title: '自动填写信息授权书',
    create_time: formatHoursAgo(2000),
    details: toHtmlParagraphs('你同意以后，下次填表时可以用上次的手机号。你随时可以收回同意。'),
  },
  {
    id: 381,
    type: 1,
    title: 'Lumaro软件使用协议',
    create_time: formatHoursAgo(2000),
    details: toHtmlParagraphs(
      '一、一个手机号注册一个账号，密码和支付密码请自己保管，不要借给别人。',
      '二、在这里发布的内容要真实，不能冒充别人，不能卖假货。违反的，我们会停用账号。',
      '三、付款前请核对金额和收款方。付错了，先联系对方退款，对方不退的，找平台客服。',
      '四、你可以随时注销账号。注销前请用完余额和卡券。',
    ),
  },
  {
    id: 382,
    type: 1,
    title: 'Lumaro货物运输信息服务协议',
    create_time: formatHoursAgo(2000),
    details: toHtmlParagraphs(
      '一、平台把货主的订单告诉司机，把司机的位置告诉货主，不参与装卸和运输。',
      '二、货主要写清货物的名称、重量和地址。瞒报重量造成的费用，由货主承担。',
      '三、信息费在司机接单后收取。司机没来的，原路退回。',
    ),
  },
  {
    id: 383,
    type: 1,
    title: '货物运输协议',
    create_time: formatHoursAgo(2000),
    details: toHtmlParagraphs(
      '一、司机按约定的时间到装货点，晚到超过一小时，货主可以取消订单，不收费。',
      '二、货物从装车到签收由司机负责，损坏或者丢失的，按货物的价值赔偿。',
      '三、易燃、易爆、腐蚀的东西不能运。',
      '四、收货人当面点清后签收，签收后三天内付清运费。',
    ),
  },
  // Rules that the mall shows in a pop-up.
  {
    id: 367,
    type: 1,
    title: '通用券规则',
    create_time: formatHoursAgo(900),
    details: toHtmlParagraphs(
      '<strong>通用券规则</strong>',
      '点“开始抢券”，转盘停下来就能领。领到的券在卡包里，全场都能用。',
      '一种券一个账号领一张，过期作废，不找零。',
    ),
  },
  {
    id: 368,
    type: 1,
    title: '卡券规则',
    create_time: formatHoursAgo(1200),
    details: toHtmlParagraphs(
      '<strong>卡券规则</strong>',
      '提货券和团团券在写明的店里用，一次用完，不找零。',
      '臻享卡按余额付，一单可以用几张。',
      'Rivell卡换卡上写的那样东西，运费店家出。',
      '过期的卡券不能再用，也不退钱。',
    ),
  },
  {
    id: 369,
    type: 1,
    title: '会员规则',
    create_time: formatHoursAgo(1200),
    details: toHtmlParagraphs(
      '<strong>会员规则</strong>',
      '标了会员价的商品，会员按会员价付款，在购物车和下单时自动减。',
      '会员卡从付款那天算起，没到期再买，时间往后加。',
      '一个账号一张卡，不能转让。到期前七天会提醒你。',
    ),
  },
  {
    id: 370,
    type: 1,
    title: '政府消费券规则',
    create_time: formatHoursAgo(1200),
    details: toHtmlParagraphs(
      '<strong>政府消费券规则</strong>',
      '消费券由县商务局分批发放，领到后在这里自动抵扣。',
      '每单用一张，过期作废，不找零。',
    ),
  },
  {
    id: 372,
    type: 1,
    title: '会员奖品规则',
    create_time: formatHoursAgo(700),
    details: toHtmlParagraphs(
      '<strong>会员奖品规则</strong>',
      '点“开心收下”后，三个月会员马上生效；已经是会员的，时间往后加。',
      '一个账号每期领一次，不能转让。',
    ),
  },
  {
    id: 373,
    type: 1,
    title: '提货卡规则',
    create_time: formatHoursAgo(700),
    details: toHtmlParagraphs(
      '<strong>提货卡规则</strong>',
      '点“开心收下”后，提货卡放进你的卡券，下单时抵扣。',
      '每期抽一次，卡里的钱一次用完，不找零。',
    ),
  },
  {
    id: 376,
    type: 1,
    title: '订金说明',
    create_time: formatHoursAgo(700),
    details: toHtmlParagraphs(
      '<strong>订金说明</strong>',
      '销售方审批后，订金以审批的金额为准。付了订金，工厂开始生产。',
      '付款期选“无账期”的，一次付清全款，不再收尾款。',
    ),
  },
  {
    id: 377,
    type: 1,
    title: '运费说明',
    create_time: formatHoursAgo(700),
    details: toHtmlParagraphs(
      '<strong>运费说明</strong>',
      '长途运输费按件数和路程算，以审批的金额为准。',
      '货到以后，和尾款一起在付款截止日期前付清。',
    ),
  },
  {
    id: 1901,
    type: schoolNoticeType,
    title: '转学和新生报名开始了',
    describe: '四张表各有一个码，用“报名信息采集系统”扫一扫',
    create_time: formatHoursAgo(20),
    details: [
      ['春季转学', 'index'],
      ['秋季转学', 'index3'],
      ['城区小学新生', 'index1'],
      ['小学新生', 'index2'],
    ]
      .map(
        ([name, page]) =>
          toHtmlParagraphs(name!) +
          createPictureHtml(getQrCodePath(`/pages/userModule/school/transfer/${page}?place_id=3`)),
      )
      .join(''),
  },
  {
    id: 1902,
    type: schoolNoticeType,
    title: '元旦放假三天',
    describe: '12月31日下午四点放学，食堂晚餐照常',
    create_time: formatHoursAgo(46),
    details: toHtmlParagraphs(
      '12月31日下午四点放学，住校生可以留校，食堂晚餐照常。',
      '1月4日早上八点上课，校车时间不变。',
    ),
  },
  {
    id: 1903,
    type: schoolNoticeType,
    title: '在哪里扫报名的码',
    describe: '打开采集系统，按管理员的提示扫码',
    create_time: formatHoursAgo(70),
    details: '',
    url: '/pages/userModule/school/transfer/guide',
  },
  // Some shops show this notice in a pop-up.
  {
    id: 384,
    type: 1,
    title: '这几天送得慢一点',
    describe: '这几天送得慢一点',
    create_time: formatHoursAgo(30),
    title_img: getBannerPath('蜂蜜怕热', '中午不送，早晚各一趟', 'honey-pot.honeybee', 'amber'),
    details: toHtmlParagraphs(
      '天热，蜂蜜中午不出门。上午下的单傍晚送到，下午下的单第二天一早送到。',
      '急用请打店里电话，可以到店自取。',
    ),
  },
  {
    id: 385,
    type: 1,
    title: '卡券使用说明',
    create_time: formatHoursAgo(900),
    title_img: getPicturePath('ticket', 'red'),
    details: toHtmlParagraphs(
      '一张卡只能兑一次。兑换后三天内发货，生鲜不退，坏了包赔。',
      '遗失卡片请带身份证到服务点挂失。',
    ),
  },
  ...['技能补贴怎么申请', '证书遗失了怎么补', '外地的证书能不能用'].map((title, index) => ({
    id: 601 + index,
    type: 6,
    type_two: 1,
    num: index + 1,
    title,
    create_time: formatHoursAgo(400 + index * 30),
    details: toHtmlParagraphs('带上身份证和证书原件，到县人才服务中心二楼三号窗口，当场受理，十个工作日答复。'),
  })),
  ...['人才服务管理办法', '档案转入须知'].map((title, index) => ({
    id: 611 + index,
    type: 6,
    type_two: 2,
    title,
    create_time: formatHoursAgo(600 + index * 30),
    details: toHtmlParagraphs('本办法适用于在青禾县工作的各类人才。具体条目以服务中心公布的文本为准。'),
  })),
]
