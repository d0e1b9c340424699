/*
 * Supplies sample shops with their products as plain data, from food stalls and canteens to home
 * services and cattle plants. `shops.ts` maps each entry through `createShop`, so an entry holds
 * only what sets the shop apart, and the defaults there fill in the rest. The named shop IDs stand
 * before the array because its literal reads them while the module loads; declared below it, they
 * would throw a `ReferenceError`. The only import is a type, which disappears at runtime, so
 * `shops.ts` can import this module without creating a cycle.
 */
import type { Tint } from '../pictures/paths.ts'

/**
 * The order counts, because `shops.ts` spreads this tuple into `getPicturePath(drawing, tint)` and
 * destructures it by position. The same shape serves for a shop's main picture and for its
 * products' pictures, which lets the resulting paths be compared.
 */
type Picture = [drawing: string, tint: Tint]

/** Type and amount of cattle feed: concentrate (`siliao`), hay (`gancao`) or silage (`qingzhu`). One jin is 500 g. */
type Feed = [type: 'siliao' | 'gancao' | 'qingzhu', amountInJin: number]

/**
 * One entry of `stalls`. The mapping in `shops.ts` names each field it takes, so a field added
 * here has no effect on the shop until it is added there too. Optional fields get their fallbacks
 * in that mapping: no `owner` becomes user ID 0, and no `takesCards` becomes `user_card_status:
 * 0`. The first category has a side effect: shops 25 to 28 have category 2, so they also accept
 * city vouchers.
 */
interface Stall {
  /**
   * Must be unique among all shops, not just in this array. `findShopById` returns the first
   * match, and the shops written out in `shops.ts` come before the stalls, so a stall that reused
   * 11 would never be found by its ID. The ID also selects the member price and the talent portal
   * category, and its last three digits end the phone number: 21 gives 0771-6810021 and 7377 gives
   * 0771-6810377.
   */
  id: number
  /** ID of the merchant who runs the shop. Missing if nobody can sign in as this merchant. */
  owner?: number
  /**
   * Fills both `merchant_name` and `shop_name` of the shop record, so the two start out identical.
   */
  name: string
  /**
   * Used twice by `createShop`, as the short description (`merchant_sketch`) and as the
   * introduction (`merchant_introduce`).
   */
  sketch: string
  /**
   * Becomes the main picture, `merchant_img`. A product with the same drawing and tint is left out
   * of `merchant_imgs`: shop 21 shares butter on sand with its first product, so only its other
   * three products appear there. Both values must match, so shop 25 keeps its first product, which
   * has the same drawing in red instead of amber.
   */
  picture: Picture
  /**
   * Latitude comes before longitude. Both are plain numbers, so the compiler won't notice if they
   * are swapped. `createShop` copies them to `latitude` and `longitude` and again to `lat` and
   * `lng`.
   */
  place: [address: string, latitude: number, longitude: number]
  /** IDs of the shop's category and subcategory. */
  categoryIds: [categoryId: number, subcategoryId: number]
  /**
   * Short phrases separated by slashes, such as the two in "现做/可以送到家". The string is passed on
   * unsplit as `merchant_label`, so a slash inside a phrase would look like a separator.
   */
  label: string
  /**
   * The shop's own sales figure, stored as `shop_sales_num`. It isn't calculated from the
   * products' `soldCount`: shop 28 has 5230 here, while its single product has 5100. Changing one
   * doesn't update the other.
   */
  sold: number
  /**
   * Average rating. Without it, the mapping passes 4.9 explicitly, because `createShop` spreads
   * these fields over its defaults and an `undefined` would overwrite the default rating. Only
   * shop 23 sets its own, 4.7.
   */
  avg?: number
  /** Key of the shop's trade, such as `yumi` ("maize") for feed shops. The app can list all shops with the same key. */
  trade?: string
  /** Whether customers can pay with stored-value cards. */
  takesCards?: boolean
  /** The shop's products. `feed` is the amount of cattle feed that a buyer gets with one unit. */
  products: [name: string, description: string, picture: Picture, price: number, soldCount: number, feed?: Feed][]
}

/** The shop that sells stored-value cards and accepts these cards as payment. */
export const cardShopId = 7377
/** The shop where customers exchange their pickup cards for pork. */
export const porkShopId = 3841
/** The shop whose products users choose from when they apply for the beef programme. */
const beefShopId = 36942

/** The slaughterhouse and the cutting plant for cattle. Both are listed as shops. */
export const slaughterhouseId = 35
/**
 * Shares category 4 and subcategory 43 with the slaughterhouse, but its entry has no `trade`, so
 * it lacks the `tuzai` key that shops 34 and 35 have in common.
 */
export const cuttingPlantId = 39

/** Sample data for small shops and their products. The ID of a product starts with the ID of its shop. */
export const stalls: Stall[] = [
  {
    id: 21,
    name: '石桥豆腐坊',
    sketch: '老卤点浆，清早六点第一锅',
    picture: ['butter', 'sand'],
    place: ['青禾县石桥镇桥头 2 号', 29.5331, 106.5688],
    categoryIds: [1, 16],
    label: '现做/可以送到家',
    sold: 3460,
    products: [
      ['老豆腐 2 块', '煎着吃不散', ['butter', 'sand'], 5, 1820],
      ['鲜豆浆 1 升', '不过滤，香', ['glass-of-milk', 'amber'], 6, 930],
      ['黄豆芽 1 斤', '井水发的', ['seedling', 'green'], 3.5, 610],
      ['豆腐乳 1 罐', '封坛两个月', ['jar', 'red'], 15, 204],
    ],
  },
  {
    id: 22,
    name: '南坡菜园',
    sketch: '一早下地，九点前送到',
    picture: ['leafy-green', 'green'],
    place: ['青禾县南坡村 5 组', 29.5651, 106.5407],
    categoryIds: [1, 13],
    label: '当天采/满 39 送到家/不打农药',
    sold: 2875,
    products: [
      ['小青菜 2 斤', '露水还在', ['leafy-green', 'green'], 6, 1104],
      ['西红柿 3 斤', '自然红的', ['tomato', 'red'], 10.5, 872],
      ['黄瓜 2 斤', '顶花带刺', ['cucumber', 'green'], 7, 655],
      ['茄子 2 斤', '紫皮，嫩', ['eggplant', 'violet'], 8, 244],
    ],
  },
  {
    id: 23,
    name: '老赵鲜肉铺',
    sketch: '本地土猪，一天一头',
    picture: ['cut-of-meat', 'red'],
    place: ['青禾县人民路菜市 8 号摊', 29.5441, 106.5541],
    categoryIds: [1, 15],
    label: '当天屠宰/有检疫证',
    sold: 1932,
    avg: 4.7,
    products: [
      ['五花肉 1 斤', '三层，做红烧', ['bacon', 'red'], 19.8, 903],
      ['筒子骨 2 斤', '敲好了', ['meat-on-bone', 'sand'], 24, 512],
      ['土鸡蛋 20 枚', '散养', ['egg', 'amber'], 26, 517],
    ],
  },
  {
    id: 24,
    name: '河边鱼档',
    sketch: '水库鱼，现杀现洗',
    picture: ['fish', 'blue'],
    place: ['青禾县河边集市 3 号', 29.5405, 106.5609],
    categoryIds: [1, 15],
    label: '活鱼/帮忙杀好',
    sold: 1210,
    products: [
      ['草鱼 1 条', '三斤上下', ['fish', 'blue'], 33, 640],
      ['河虾 1 斤', '一早起的网', ['shrimp', 'red'], 45, 211],
    ],
  },
  {
    id: 25,
    name: '桃花小炒',
    sketch: '十二张桌子，一口铁锅',
    picture: ['shallow-pan-of-food', 'amber'],
    place: ['青禾县人民路 52 号', 29.5452, 106.5517],
    categoryIds: [2, 22],
    label: '现炒/可以订席',
    sold: 4120,
    products: [
      ['回锅肉', '二刀肉', ['shallow-pan-of-food', 'red'], 36, 1650],
      ['酸菜鱼', '现杀草鱼', ['pot-of-food', 'amber'], 58, 980],
      ['白米饭', '木桶蒸的', ['cooked-rice', 'sand'], 2, 3900],
    ],
  },
  {
    id: 26,
    name: '陈家面馆',
    sketch: '手擀面，骨头汤',
    picture: ['steaming-bowl', 'amber'],
    place: ['青禾县槐树街 3 号', 29.5484, 106.5561],
    categoryIds: [2, 23],
    label: '五点半开门',
    sold: 6033,
    products: [
      ['牛肉面', '大块牛腱', ['steaming-bowl', 'red'], 16, 3012],
      ['素椒杂酱面', '干拌', ['spaghetti', 'amber'], 10, 2110],
    ],
  },
  {
    id: 27,
    owner: 116,
    name: '桑溪长者食堂',
    sketch: '六十岁以上，午饭八元一份',
    picture: ['bento-box', 'teal'],
    place: ['青禾县桑溪镇社区中心一楼', 29.5475, 106.5552],
    categoryIds: [2, 344],
    label: '软烂少盐/能送上门',
    sold: 8120,
    products: [
      ['两荤一素午饭', '每天换样', ['bento-box', 'teal'], 8, 6200],
      ['小米粥', '熬一个钟头', ['bowl-with-spoon', 'amber'], 2, 1900],
    ],
  },
  {
    id: 28,
    name: '石桥长者食堂',
    sketch: '早中晚三餐，周末也开',
    picture: ['pot-of-food', 'teal'],
    place: ['青禾县石桥镇敬老院旁', 29.5325, 106.5692],
    categoryIds: [2, 344],
    label: '三餐都有',
    sold: 5230,
    products: [['一荤两素午饭', '可以只要半份', ['pot-of-food', 'teal'], 8, 5100]],
  },
  {
    id: 29,
    owner: 115,
    name: '放心家政',
    sketch: '阿姨都有健康证，不满意重做',
    picture: ['broom', 'teal'],
    place: ['青禾县书院街 15 号', 29.5461, 106.5498],
    categoryIds: [112, 1121],
    label: '持证上岗/不满意重做',
    sold: 742,
    products: [
      ['吸水抹布 10 条', '阿姨们自己用的', ['sponge', 'amber'], 15.8, 530],
      ['平板拖把', '送两块替换布', ['broom', 'teal'], 39.9, 160],
    ],
  },
  {
    id: 30,
    name: '桂姐月嫂',
    sketch: '带过 200 多个孩子',
    picture: ['baby-bottle', 'pink'],
    place: ['青禾县书院街 21 号', 29.5463, 106.5503],
    categoryIds: [112, 1122],
    label: '可以先见面',
    sold: 96,
    products: [['月嫂 26 天', '住家，含月子餐', ['baby-bottle', 'pink'], 6800, 96]],
  },
  {
    id: 31,
    name: '春生饲料店',
    sketch: '玉米、豆粕、精料，满一吨送到牛舍',
    picture: ['ear-of-corn', 'amber'],
    place: ['青禾县桑溪镇农资街 6 号', 29.5499, 106.5538],
    categoryIds: [4, 42],
    label: '送到牛舍/可以赊账',
    sold: 860,
    trade: 'yumi',
    products: [
      ['玉米粉 50 公斤', '水分 14% 以下', ['ear-of-corn', 'amber'], 132, 410, ['siliao', 100]],
      ['育肥精料 40 公斤', '按月龄配', ['package', 'sand'], 148, 305, ['siliao', 80]],
    ],
  },
  {
    id: 32,
    name: '南坡草料合作社',
    sketch: '苜蓿、稻草、青贮，自己种自己打捆',
    picture: ['sheaf-of-rice', 'green'],
    place: ['青禾县南坡村打谷场', 29.5671, 106.5385],
    categoryIds: [4, 42],
    label: '整车更省',
    sold: 412,
    trade: 'yumi',
    products: [
      ['青贮玉米 1 吨', '发酵 45 天', ['seedling', 'green'], 480, 180, ['qingzhu', 2000]],
      ['稻草 20 捆', '干，无霉，一捆 30 斤', ['sheaf-of-rice', 'amber'], 160, 232, ['gancao', 600]],
    ],
  },
  {
    id: 33,
    name: '县粮站饲料部',
    sketch: '陈化粮不卖，每批都有检验单',
    picture: ['package', 'sand'],
    place: ['青禾县工业园 3 号', 29.5271, 106.5649],
    categoryIds: [4, 42],
    label: '有检验单',
    sold: 1530,
    trade: 'yumi',
    products: [['豆粕 50 公斤', '粗蛋白 43%', ['beans', 'sand'], 205, 830, ['siliao', 100]]],
  },
  {
    id: 34,
    name: '青禾定点屠宰场',
    sketch: '驻场检疫，当天出证',
    picture: ['cut-of-meat', 'red'],
    place: ['青禾县工业园 11 号', 29.5259, 106.5661],
    categoryIds: [4, 43],
    label: '定点/驻场检疫',
    sold: 2210,
    trade: 'tuzai',
    products: [['代宰肥猪 1 头', '含检疫和分割', ['pig', 'pink'], 120, 1900]],
  },
  {
    id: slaughterhouseId,
    owner: 117,
    name: '桑溪牛羊屠宰点',
    sketch: '预约排队，不用久等',
    picture: ['meat-on-bone', 'sand'],
    place: ['青禾县桑溪镇西口', 29.5508, 106.5519],
    categoryIds: [4, 43],
    label: '可以预约',
    sold: 640,
    trade: 'tuzai',
    products: [['代宰黄牛 1 头', '含剔骨', ['ox', 'sand'], 380, 210]],
  },
  {
    id: 36,
    name: '老桥五金',
    sketch: '一颗螺丝也卖',
    picture: ['toolbox', 'red'],
    place: ['青禾县石桥镇桥头 9 号', 29.5334, 106.5681],
    categoryIds: [5, 52],
    label: '',
    sold: 1105,
    products: [
      ['活动扳手', '8 寸', ['wrench', 'blue'], 28, 160],
      ['羊角锤', '木柄', ['hammer', 'amber'], 22, 145],
    ],
  },
  {
    id: 37,
    name: '青苗照相馆',
    sketch: '全家福，当天拿照片',
    picture: ['camera', 'pink'],
    place: ['青禾县人民路 40 号', 29.5447, 106.5522],
    categoryIds: [3, 35],
    label: '老人免费上门',
    sold: 388,
    products: [['证件照 8 张', '立等可取', ['camera', 'pink'], 20, 310]],
  },
  {
    id: cuttingPlantId,
    owner: 118,
    name: '青禾鲜牛肉分割厂',
    sketch: '当天宰，当天分割，一盒一码',
    picture: ['cut-of-meat', 'pink'],
    place: ['青禾县工业园 15 号', 29.5262, 106.5659],
    categoryIds: [4, 43],
    label: '冷链/一盒一码',
    sold: 860,
    products: [['牛腱子 1 公斤', '冷鲜，带溯源码', ['cut-of-meat', 'red'], 96, 310]],
  },
  {
    id: 38,
    name: '老马修电器',
    sketch: '洗衣机、冰箱、电视，修不好不收钱',
    picture: ['hammer-and-wrench', 'blue'],
    place: ['青禾县槐树街 31 号', 29.5496, 106.5577],
    categoryIds: [3, 34],
    label: '上门/修不好不收钱',
    sold: 527,
    products: [['上门检查', '修好再收钱', ['hammer-and-wrench', 'blue'], 30, 520]],
  },
  {
    id: cardShopId,
    name: '臻享优选',
    sketch: '礼盒现装，刷臻享卡',
    picture: ['wrapped-gift', 'red'],
    place: ['青禾县人民路 5 号', 29.5425, 106.5518],
    categoryIds: [1, 11],
    label: '收臻享卡/可以送到家',
    sold: 940,
    takesCards: true,
    products: [
      ['年货礼盒', '米、油、干货一盒装好', ['wrapped-gift', 'red'], 168, 320],
      ['山货三样', '木耳、笋干、香菇', ['mushroom', 'sand'], 88, 214],
      ['新茶 100 克', '南坡头一道', ['teacup-without-handle', 'green'], 66, 131],
    ],
  },
  {
    id: porkShopId,
    owner: 111,
    name: '桑溪年猪社',
    sketch: '散养土猪，凭提货卡来拿',
    picture: ['pig', 'pink'],
    place: ['青禾县桑溪镇北口 1 号', 29.5524, 106.5549],
    categoryIds: [3035, 0],
    label: '收提货卡/当天分割',
    sold: 760,
    products: [
      ['五花肉 5 斤', '早上分割', ['bacon', 'red'], 130, 402],
      ['猪蹄 2 只', '烧好了毛', ['meat-on-bone', 'sand'], 58, 166],
      ['腊肉 3 斤', '柏枝熏的', ['cut-of-meat', 'red'], 118, 192],
    ],
  },
  {
    id: beefShopId,
    name: 'Tovaris放心牛肉',
    sketch: '一牛一码，扫码看检测报告',
    picture: ['cut-of-meat', 'red'],
    place: ['青禾县工业园 12 号', 29.5271, 106.5661],
    categoryIds: [1, 15],
    label: '冷链送到家/按订单分割',
    sold: 1280,
    products: [
      ['家庭装牛肉礼盒', '腩、腱、肉馅各一份', ['wrapped-gift', 'red'], 298, 512],
      ['牛腩 1 公斤', '炖着吃', ['cut-of-meat', 'red'], 108, 406],
      ['牛腱 1 公斤', '卤着吃', ['meat-on-bone', 'sand'], 118, 233],
      ['牛排 4 片', '家里也能煎', ['bacon', 'red'], 128, 129],
    ],
  },
]
