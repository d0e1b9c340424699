/*
 * Builds the sample list of everything the operator places in the app: banners, menu entries,
 * pop-ups, notices and picture tiles. All of it sits in one flat array, and `slot` tells which
 * place a row belongs to. Rows are either written out in full or expanded from compact tuples,
 * through `createMenuAds` for menus and inline `map` calls for the rest. Image paths come from the
 * helpers in `pictures/paths.ts`, which take texts, drawing names and a tint. The array is
 * computed once while the module loads, so `couponCategories` must already be initialized by then.
 */
import type { AdRecord } from '../../src/records/adsAndNews.ts'
import {
  getBannerPath,
  getHalfBannerPath,
  getHomeBannerPath,
  getLineIconPath,
  getPicturePath,
  getPosterPath,
  getIconTilePath,
  getStartAdPath,
  type Tint,
} from '../pictures/paths.ts'
import { couponCategories } from './valueBuy.ts'

/**
 * One row of the list. Only `id` and `slot` are added as required fields, because the places need
 * very different data: a banner has a title and an image, a notice in slot 27 has just a
 * description and a URL, and a coupon category in slot 9 has a name and an `ico`. Code that reads
 * rows must therefore know which fields its slot fills, and must not expect an image or a `status`
 * on every row. `status` is 1 on menu entries, 0 on the two rows of slot 13, and absent from most
 * banners.
 */
interface Ad extends AdRecord {
  /**
   * Unique across all slots, and not a reliable hint at the slot: ad 121 is in slot 2, and 142 is
   * in slot 14 although 141 and 143 are in slot 4. Some IDs are computed, so check their ranges
   * before adding rows. Coupon categories count up from 900 and would reach the existing ad 911
   * with a twelfth category. The festival and promotion banners count up from 2200. School banners
   * use 4000 plus the slot, for example 4043 for slot 43, which stays unique only while that group
   * has one banner per slot.
   */
  id: number
  /** Number of the place in the app that shows the ad. For example, slot 1 is the banner of the home tab. */
  slot: number
  /**
   * Label of an entry, used beside or instead of `title`. Menu entries carry the same text in both
   * fields, as do the rows of slot 55. The regional specialties in slot 52 and the coupon
   * categories in slot 9 have only a name, while ordinary banners such as ad 101 have only a
   * title. When you move a row to another slot, compare it with the rows already there to see
   * which of the two fields they fill.
   */
  name?: string
  /**
   * Longer text next to or in place of a title. For the notices in slot 27 and for ad 651 it is
   * the whole content, since those rows have neither a title nor an image. In slot 55 it is a
   * second line under the name. Rows of one slot can differ: in slot 30, ad 311 has a description
   * and ad 312 has none, so a reader has to handle undefined even there.
   */
  description?: string
}

/**
 * Shared target of the ads that lead to the platform's own shop rather than to a single merchant,
 * whose links have the form `/pages/merchant/shop/shop?id=17`. Editing this path redirects all of
 * those ads together, including the ones built from tuples, such as the banners of slots 24 to 26.
 * It has to stay above `ads`: the array reads it while the module loads, and a `const` can't be
 * read before its declaration has run.
 */
const platformShop = '/pages/third_goods/index/index'
/**
 * Compact form of one menu entry, without the slot, which is passed once for the whole menu. The
 * order of the elements matters: `name`, `icon` and `url` are all plain strings, so the compiler
 * doesn't notice if two of them are swapped. Only `tint` is limited to the known tints. Because
 * `createMenuAds` declares its parameter with this type, the literals in its calls are checked as
 * tuples directly, whereas the inline tables further down need `as const` or a cast to keep their
 * element types.
 */
type MenuEntry = [id: number, name: string, icon: string, tint: Tint, url: string]
/** Creates the ads for a menu. The operator publishes each menu entry as an ad, and each menu has a slot of its own. */
function createMenuAds(slot: number, entries: MenuEntry[]): Ad[] {
  // Keeps the order of the entries, which decides what the home tab shows: 307 is listed after
  // 309, so it is the tenth entry and is left out there, whatever its ID. As an example, the entry
  // 301 passed with slot 3 becomes a row with `id` 301, `slot` 3, '附近商家' as both name and title,
  // and a red tile as image. The menu for slot 15 then swaps '/tile/' for '/line/' in each image,
  // so it relies on `getIconTilePath` returning a path with that folder. Without it, the
  // replacement would silently change nothing.
  return entries.map(([id, name, icon, tint, url]) => ({
    id,
    slot,
    name,
    title: name,
    image: getIconTilePath(icon, tint),
    url,
    status: 1,
  }))
}

/** The operator's banners, menu entries and pop-ups. */
export const ads: Ad[] = [
  {
    id: 101,
    slot: 1,
    title: '新米开仓',
    image: getHomeBannerPath('新米开仓', '县里六个镇的米，今天到店', 'cooked-rice.sheaf-of-rice', 'red'),
    url: platformShop,
  },
  {
    id: 102,
    slot: 1,
    title: '南坡的蜜熟了',
    image: getHomeBannerPath('南坡的蜜熟了', '老何家土蜂蜜，现摇现装', 'honey-pot.honeybee', 'amber'),
    url: platformShop,
  },
  {
    id: 103,
    slot: 1,
    title: '春耕不耽误',
    image: getHomeBannerPath('春耕不耽误', '种子化肥，打个电话送到田边', 'tractor.seedling', 'green'),
    url: '/pages/index/newsDetail?id=302',
  },
  {
    id: 331,
    slot: 33,
    title: '年前招工',
    image: getHomeBannerPath('年前招工', '镇上四家店缺人手', 'briefcase.convenience-store', 'violet'),
    url: '/pages/index/newsDetail?id=302',
  },
  {
    id: 332,
    slot: 33,
    title: '先写简历',
    image: getHomeBannerPath('先写简历', '写好一次，投哪家都行', 'memo.handshake', 'blue'),
    url: '/pages/recruitment/user/My',
  },
  {
    id: 471,
    slot: 47,
    title: '工厂直供',
    image: getBannerPath('工厂直供', '先看样，再下单，按合同送货', 'door.delivery-truck', 'amber'),
    url: '/pages/doorDupplyChain/index/indexcopy?merchantId=3446',
  },
  {
    id: 481,
    slot: 48,
    title: '整木定制',
    image: getHalfBannerPath('整木定制', '门墙柜一起做', 'couch-and-lamp', 'sand'),
    url: '/pages/doorDupplyChain/index/indexcopy?merchantId=3447',
  },
  {
    id: 482,
    slot: 48,
    title: '五金建材',
    image: getHalfBannerPath('五金建材', '现货现发', 'hammer', 'teal'),
    url: '/pages/doorDupplyChain/index/indexcopy?merchantId=3448',
  },
  {
    id: 491,
    slot: 49,
    title: '月底结账提醒',
    image: getBannerPath('尾款按时付', '下次订货更方便', 'receipt.calendar', 'blue'),
    url: '/pages/doorDupplyChain/index/storeDetail?id=3446',
  },
  {
    id: 181,
    slot: 18,
    title: '周末相亲会',
    image: getBannerPath('周末相亲会', '老槐树下，人都在', 'bouquet.red-paper-lantern', 'pink'),
    url: '/pages/userModule/dating/blindDate?id=601',
  },
  {
    id: 211,
    slot: 21,
    title: '找个人一起赶集',
    image: getBannerPath('找个人一起赶集', '填好资料，三天内审核', 'love-letter.bouquet', 'pink'),
    url: '',
  },
  {
    id: 191,
    slot: 19,
    title: '橘园采摘交友',
    image: getBannerPath('橘园采摘交友', '一人一筐，边摘边聊', 'tangerine.basket', 'amber'),
    url: '/pages/userModule/dating/blindDate?id=602',
  },
  {
    id: 201,
    slot: 20,
    title: '下一场，等你来',
    image: getBannerPath('下一场，等你来', '老槐树下，周六上午九点', 'bouquet.red-paper-lantern', 'pink'),
    url: '/pages/userModule/dating/blindDate?id=601',
  },
  {
    id: 121,
    slot: 2,
    title: '木门以旧换新',
    image: getBannerPath('木门以旧换新', '许木匠上门量尺，旧门抵 200 元', 'door.hammer', 'sand'),
    url: '/pages/index/newsDetail?id=303',
  },
  {
    id: 122,
    slot: 2,
    title: '会员日',
    image: getBannerPath('每月八号会员日', '粮油生鲜，会员再减一成', 'shopping-bags.party-popper', 'pink'),
    url: '/pages/third_goods/member_card/memberCenter',
  },
  ...createMenuAds(3, [
    [301, '附近商家', 'storefront-duotone', 'red', '/pages/merchant/shoplist/shoplist'],
    [302, '养牛', 'cow-duotone', 'green', '/pages/buysellcattle/servicecenter'],
    [303, '木门', 'door-open-duotone', 'amber', '/pages/doorDupplyChain/index/index'],
    [304, '校园卡', 'graduation-cap-duotone', 'violet', '/pages/userModule/school/schoollist?twoId=255'],
    [305, '小区', 'buildings-duotone', 'teal', '/pages/userModule/community/communityList'],
    [306, '家政', 'broom-duotone', 'teal', '/pages/userModule/housekeeping/newHousekeeping/index'],
    [308, '招聘', 'briefcase-duotone', 'violet', '/pages/recruitment/index'],
    [310, '人才服务', 'medal-duotone', 'violet', '/pages/userModule/talent/signIn/talentnav?classify_id=330'],
    [309, '相亲', 'heart-duotone', 'red', '/pages/userModule/dating/index'],
    // The home tab only shows the first nine entries. This tenth one only appears on the page with all services. It
    // must be in this menu, because only the entries of this menu open the application form for users who aren't
    // drivers yet.
    [307, '货运司机', 'truck-duotone', 'blue', '/pages/my/driverorder/freightDriver'],
  ]),
  {
    id: 311,
    slot: 30,
    title: '人才公寓',
    description: '人才公寓还有六套，年底前申请，元旦后就能搬进去',
    image: getBannerPath('青禾服务到家', '家政、住房、补贴，一处办好', 'house-with-garden.key', 'violet'),
    thumb: getBannerPath('有事打电话', '工作日九点到五点都有人', 'telephone-receiver.calendar', 'teal'),
    url: '/pages/userModule/talent/infolist/tongzhi',
  },
  {
    id: 312,
    slot: 30,
    title: '返乡创业',
    image: getBannerPath('回青禾，做点事', '贷款贴息，场地有补贴', 'rocket.seedling', 'green'),
    url: '/pages/userModule/talent/infolist/rencai',
  },
  {
    id: 281,
    slot: 28,
    title: '年前大扫除',
    image: getBannerPath('年前大扫除', '油烟机、玻璃、空调，一次做完', 'broom.bucket', 'teal'),
    url: '/pages/userModule/housekeeping/merchantsList?cateId=2&title=深度保洁',
  },
  {
    id: 282,
    slot: 28,
    title: '服务馆',
    image: getBannerPath('先见面，再下单', '三家服务馆，就在家门口', 'office-building.handshake', 'sand'),
    url: '/pages/userModule/housekeeping/newHousekeeping/lifeHall',
  },
  {
    id: 131,
    slot: 13,
    title: '欢迎',
    image: getPicturePath('red-paper-lantern', 'red'),
    url: '',
    status: 0,
  },
  {
    id: 132,
    slot: 13,
    title: '新米节',
    image: getStartAdPath('青禾新米节', '周六早上八点，河边集市见', 'cooked-rice.sheaf-of-rice', 'amber'),
    url: '/pages/index/newsDetail?id=301',
    status: 0,
  },
  {
    id: 141,
    slot: 4,
    title: '卡券节',
    image: getBannerPath('卡券节', '粮油店满 59 减 8', 'ticket.red-envelope', 'red'),
    url: '/pages/my/discount_conpon/discount_conpon',
  },
  {
    id: 143,
    slot: 4,
    title: '新米到店',
    image: getBannerPath('新米到店', '六个镇的米，现碾现装', 'cooked-rice.sheaf-of-rice', 'amber'),
    url: platformShop,
  },
  {
    id: 144,
    slot: 4,
    title: '来镇上开店',
    image: getBannerPath('来镇上开店', '个人、企业都能申请', 'convenience-store.party-popper', 'green'),
    url: '/pages/my/merchans_apply/merchans_select',
  },
  {
    id: 142,
    slot: 14,
    title: '再逛逛',
    image: getBannerPath('再逛逛', '春芽水果店，早上摘中午到', 'red-apple.grapes', 'green'),
    url: '/pages/merchant/shop/shop?id=17',
  },
  // Banners of the discount coupon page, `discountCoupon/index2`.
  {
    id: 911,
    slot: 12,
    title: '有券的店',
    image: getBannerPath('有券的店', '小炒、面馆、早点，都有券', 'ticket.shallow-pan-of-food', 'red'),
    url: '/pages/userModule/discountCoupon/couponShop',
  },
  {
    id: 912,
    slot: 12,
    title: '一元起的套餐',
    image: getBannerPath('一元起的套餐', '早点三块八，吃饱再上班', 'steaming-bowl.ticket', 'amber'),
    url: '/pages/userModule/discountCoupon/discountShop',
  },
  {
    id: 913,
    slot: 12,
    title: '消费券来了',
    image: getBannerPath('消费券来了', '先预约，再抽券', 'party-popper.ticket', 'pink'),
    url: '/pages/userModule/discountCoupon/index',
  },
  {
    id: 351,
    slot: 35,
    title: '年货先到会员家',
    image: getBannerPath('年货先到会员家', '积分抵现金，送到家门口', 'red-paper-lantern.wrapped-gift', 'red'),
    url: '/pages/Vantel/user/goodsList?cateId=4',
  },
  {
    id: 361,
    slot: 36,
    title: '橘子下山了',
    image: getBannerPath('橘子下山了', '南坡村现摘现发', 'tangerine.basket', 'amber'),
    url: '/pages/userModule/country/goodsList?id=1',
  },
  {
    id: 371,
    slot: 37,
    title: '周末去村里',
    image: getBannerPath('周末去村里', '看牛，起网，吃碗面', 'houses.mountain', 'green'),
    url: '/pages/userModule/country/videoDetail',
  },
  ...couponCategories.map(([ico, name], index) => ({ id: 900 + index, slot: 9, name, ico: String(ico), url: '' })),
  // The app shows this entry on a red background, so its icon is white.
  { id: 259, slot: 15, name: '扫一扫', title: '扫一扫', image: getLineIconPath('scan-bold'), url: '', status: 1 },
  ...createMenuAds(15, [
    [152, '订单', 'receipt-duotone', 'red', '/pages/my/order/order?status=0'],
    [153, '卡券', 'ticket-duotone', 'red', '/pages/my/discount_conpon/discount_conpon'],
    [154, '会员', 'crown-simple-duotone', 'red', '/pages/third_goods/member_card/memberCenter'],
  ]).map((ad) => ({ ...ad, image: ad.image?.replace('/tile/', '/line/') })),
  // One-line notices. Pages only show the second and the third one.
  { id: 271, slot: 27, description: '桑溪镇新米开仓，六个镇同时到店', url: '/pages/index/newsDetail?id=301' },
  {
    id: 272,
    slot: 27,
    description: '逢五逢十赶集，农商会的摊位上午十点前多送一把小葱',
    url: '/pages/index/newsDetail?id=302',
  },
  { id: 273, slot: 27, description: '特产馆满 99 元包邮，寄到外省也一样', url: '' },
  // Banners of the festival page (slot 22) and of the four tabs of the promotions page (slots 23 to 26).
  ...(
    [
      [22, '年货到镇上', '南坡的蜜、桑溪的米，腊月前送到', 'red-paper-lantern.honey-pot', 'red', platformShop],
      [22, '积分换好礼', '手里的积分，能换米换油', 'coin.wrapped-gift', 'amber', '/pages/my/integralMall/index'],
      [23, '今天秒杀', '卖到半夜，卖完为止', 'alarm-clock.tangerine', 'red', '/pages/seckill/seckill'],
      [24, '精品好货', '每样都有人去地里看过', 'basket.leafy-green', 'green', platformShop],
      [25, '叫上邻居', '人齐了就便宜', 'house-with-garden.grapes', 'violet', platformShop],
      [26, '分享有钱赚', '邻居买了，您也有一份', 'red-envelope.coin', 'amber', platformShop],
    ] as const
  ).map(([slot, title, text, drawings, tint, url], index) => ({
    id: 2200 + index,
    slot,
    title,
    image: getBannerPath(title, text, drawings, tint),
    url,
  })),
  { id: 651, slot: 65, description: '付好钱，卡就在臻享卡里。买了不能退，可以送人。' },
  {
    id: 381,
    slot: 38,
    name: 'Lumaro商城',
    title: 'Lumaro商城',
    image: getPicturePath('shopping-bags', 'red'),
    url: '',
  },
  ...(
    [
      [421, '春芽果园', 'red-apple', 'red', '/pages/merchant/shop/shop?id=17'],
      [422, '何家蜂园', 'honeybee', 'amber', '/pages/merchant/shop/shop?id=16'],
      [423, '老槐树粮油', 'sheaf-of-rice', 'sand', '/pages/merchant/shop/shop?id=11'],
      [424, '吴家牛场', 'cow', 'green', '/pages/merchant/shop/shop?id=13'],
      [425, '许木匠', 'hammer', 'blue', '/pages/merchant/shop/shop?id=12'],
      [426, '桑溪早点', 'steaming-bowl', 'pink', '/pages/merchant/shop/shop?id=14'],
      [427, '小满理发', 'scissors', 'violet', '/pages/merchant/shop/shop?id=15'],
      [428, '农家集市', 'hut', 'teal', '/pages/merchant/shop/shop?id=3006'],
    ] as const
  ).map(([id, title, drawing, tint, url]) => ({ id, slot: 42, title, image: getPicturePath(drawing, tint), url })),
  {
    id: 401,
    slot: 40,
    title: '草莓上市',
    image: getPosterPath('草莓上市', '清早摘，中午到', 'strawberry', 'pink'),
    url: platformShop,
  },
  {
    id: 402,
    slot: 40,
    title: '葡萄甜了',
    image: getPosterPath('葡萄甜了', '挂到熟才剪', 'grapes', 'violet'),
    url: platformShop,
  },
  {
    id: 451,
    slot: 45,
    title: '会员卡',
    image: getPosterPath('一张卡省一年', '会员价天天有', 'crown', 'amber'),
    url: '',
  },
  {
    id: 551,
    slot: 55,
    name: '镇上新闻',
    title: '镇上新闻',
    description: '近来有什么事',
    image: getPicturePath('houses', 'green'),
    url: '/pages/index/news',
  },
  {
    id: 552,
    slot: 55,
    name: '智能订单',
    title: '智能订单',
    description: '有事喊一声',
    image: getPicturePath('bellhop-bell', 'amber'),
    url: '/pages/tabBar/capacity/capacity',
  },
  {
    id: 553,
    slot: 55,
    name: '云巴',
    title: '云巴',
    description: '报名抽体验券',
    image: getPicturePath('bus', 'blue'),
    url: '/pages/cloud/cloud',
  },
  {
    id: 554,
    slot: 55,
    name: '卫生院',
    title: '卫生院',
    description: '预约挂号，看记录',
    image: getPicturePath('hospital', 'teal'),
    url: '/pages/registration/registration',
  },
  // A banner, followed by regional specialties. Ads 284 and 287 have several pictures, separated by "-".
  ...(
    [
      [283, '山货专场', getHomeBannerPath('山货专场', '贵州直发，三天到家', 'mushroom.chestnut', 'green'), 17],
      [284, '都匀毛尖', ['teapot', 'herb', 'seedling'].map((name) => getPicturePath(name, 'green')).join('-'), 11],
      [285, '遵义朝天椒', getPicturePath('hot-pepper', 'red'), 17],
      [287, '威宁火腿', ['bacon', 'sandwich'].map((name) => getPicturePath(name, 'sand')).join('-'), 24],
    ] as [number, string, string, number][]
  ).map(([id, name, image, shopId]) => ({ id, slot: 52, name, image, url: `/pages/merchant/shop/shop?id=${shopId}` })),
  // Banners of the school pages.
  ...(
    [
      [8, '中午吃好', '这周食堂有排骨', 'pot-of-food.backpack', 'amber', ''],
      [43, '校园卡在手机上', '余额、充值、挂失', 'credit-card.school', 'violet', ''],
      [34, '按时交费', '一人来交就好', 'school.coin', 'violet', ''],
      [44, '校园公告', '放假、报名都在这里', 'megaphone.school', 'teal', '/pages/userModule/school/annunciate'],
      [31, '开学要带什么', '一张清单，照着准备', 'backpack.pencil', 'sand', '/pages/userModule/school/annunciate'],
    ] as const
  ).map(([slot, title, text, drawings, tint, url]) => ({
    id: 4000 + slot,
    slot,
    title,
    image: getBannerPath(title, text, drawings, tint),
    url,
  })),
  {
    id: 561,
    slot: 56,
    title: '牛市逢五开市',
    image: getBannerPath('牛市逢五开市', '早上六点过磅，看好再谈价', 'cow.alarm-clock', 'green'),
    url: '/pages/buysellcattle/todayprice',
  },
  {
    id: 562,
    slot: 56,
    title: '拉牛找熟手',
    image: getBannerPath('拉牛找熟手', '高栏车，路上停车喂水', 'delivery-truck.cow', 'blue'),
    url: '/pages/my/driverorder/createdriverOrder',
  },
  {
    id: 531,
    slot: 53,
    title: '预定好牛',
    image: getBannerPath('预定好牛', '先说要什么，出栏就送来', 'cow.calendar', 'amber'),
    url: '',
  },
]
