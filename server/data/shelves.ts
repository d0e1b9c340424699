/*
 * Holds the products of the sample shops as plain nested data, without any logic. Each entry is
 * one category of one shop, and its products are tuples, so the meaning of a value depends on its
 * position. Rarer properties go into an optional object at the end of the tuple, which keeps
 * ordinary products on one line. Products don't repeat their shop or category; code that needs
 * these has to take them from the surrounding entry. Product IDs are unique across all shops, and
 * the sample reviews refer to them.
 */
import type { Tint } from '../pictures/paths.ts'

/**
 * The compiler checks the tint against `Tint`, but the drawing is any string, so a misspelled
 * drawing name isn't noticed here. Both values are needed because samples share drawings in
 * different colors: 'cooked-rice' appears in red for 2101 and in green for 2120.
 */
type Picture = [drawing: string, tint: Tint]

/** Fields that only some products have. */
interface OptionalProductFields {
  /** Variants. `minQuantity` is the smallest quantity that customers can order. */
  norms?: [name: string, price: number, minQuantity?: number][]
  /** Price during a promotion. */
  activity_price?: number
  /**
   * What one unit of the price stands for, if the name doesn't say it. The wardrobe 2202 costs 460
   * for each 平方米, so 460 isn't the price of a whole wardrobe. Haircuts use 次 and doors use 份. Most
   * products leave it out, often because the name already contains the amount, as in 5 公斤.
   */
  good_price_unit?: string
  /** Set to 2 if this isn't a product but a person who offers a service, such as a hairdresser. */
  is_goods?: number
  /** Set to 1 if users who share the product earn a commission on sales. */
  is_share?: number
  /** ID of the product's category on the platform. By default, this is the category of the shop. */
  classify_one?: number
  /** Set to 2 if the merchant has stopped selling the product. */
  good_shelves_status?: number
  /** Status of the operator's review. 1: under review, 2: refused. Customers can't see the product in either case. */
  status?: number
  /** When the operator's simulated review ends, as a Unix time in seconds. */
  review_ends?: number
}

/** Platform category for essential supplies during an epidemic. */
const essentialGoodsCategoryId = 3065

/** One of a shop's own product categories. The shop's page lists the products in the order of `products`. */
interface Shelf {
  /**
   * Repeated in each category of the shop: shop 11 has seven entries, and shop 3006 has three. To
   * get all products of a shop, collect the matching entries instead of stopping at the first one.
   */
  shopId: number
  /**
   * Unique across all shops. In many entries it is the shop's ID plus one digit, such as 111 to
   * 117 for shop 11, but 3061 belongs to shop 3006 and 7281 to shop 7286, so never calculate the
   * shop from it. The numbers don't give the order either: shop 14 lists 141, 143 and then 142,
   * which puts noodles before drinks. Sorting by ID would change that.
   */
  id: number
  /**
   * Chosen by the shop, so it needn't describe a kind of product. Shop 3006 groups its products by
   * place (桑溪, 石桥 and 南坡), and shop 15 has a category for its hairdressers.
   */
  name: string
  /**
   * Picture of the category itself. It often equals the picture of the first product, as in
   * category 111, but it is a separate value: changing one doesn't update the other. Category 181
   * uses a shop front, which none of its products has.
   */
  picture: Picture
  /**
   * Prices are decimal amounts such as 32.8, not cents. Price and sales count are adjacent
   * numbers, so the compiler can't detect a swap. If a product has variants, its price repeats
   * that of the first variant (45 for 2101), so change both together. A minimum quantity raises
   * the smallest order: ten of the 24 variant of 2101 cost 240. A promotional price is lower than
   * the regular one in each sample. Product 2124 has a review end of 4e9, a time in 2096, so its
   * review stays open in practice.
   */
  products: [
    id: number,
    name: string,
    introduction: string,
    picture: Picture,
    price: number,
    salesCount: number,
    otherFields?: OptionalProductFields,
  ][]
}

/** Sample products of the larger shops, grouped by the shops' own categories. */
export const shelves: Shelf[] = [
  {
    shopId: 11,
    id: 111,
    name: '米和杂粮',
    picture: ['cooked-rice', 'red'],
    products: [
      [
        2101,
        '桑溪镇一季稻',
        '今年新米，现碾现装',
        ['cooked-rice', 'red'],
        45,
        320,
        {
          is_share: 1,
          norms: [
            ['5 公斤', 45],
            ['10 公斤', 86],
            ['喜宴装 2.5 公斤', 24, 10],
          ],
        },
      ],
      [2102, '胚芽米 2.5 公斤', '当天碾，留着胚芽', ['sheaf-of-rice', 'amber'], 32.8, 86, { activity_price: 28.8 }],
      [2103, '红芸豆 1 公斤', '今年的新豆，颗粒饱满，熬粥、做豆沙都好，泡一夜再下锅', ['beans', 'red'], 12.5, 54],
      [2104, '带壳花生 1 公斤', '沙地种的', ['peanuts', 'sand'], 9.9, 54],
      [2105, '南坡板栗 1 公斤', '个大，好剥', ['chestnut', 'green'], 18, 41],
      [
        2120,
        '保供大米 10 公斤',
        '平价，一户一袋',
        ['cooked-rice', 'green'],
        52,
        640,
        { classify_one: essentialGoodsCategoryId },
      ],
      [2109, '甜玉米粒 500 克', '剥好的，炒菜省事', ['ear-of-corn', 'amber'], 7.8, 133],
    ],
  },
  {
    shopId: 11,
    id: 112,
    name: '面粉',
    picture: ['bagel', 'sand'],
    products: [
      [2106, '石磨面粉 5 公斤', '不加增白剂', ['bagel', 'sand'], 29, 112, { activity_price: 25 }],
      [2110, '饺子粉 2.5 公斤', '筋道，不破皮', ['dumpling', 'sand'], 17.5, 208],
      [
        2111,
        '桑溪镇老手艺手工空心挂面 头道麦芯粉 井盐和面 晒足两天 久煮不烂不断条',
        '晒足两天',
        ['steaming-bowl', 'amber'],
        13,
        476,
        {
          norms: [
            ['1 公斤', 13],
            ['1 公斤真空装 6 袋（整箱，送长辈的礼盒另附提手）', 88],
          ],
        },
      ],
    ],
  },
  {
    shopId: 11,
    id: 113,
    name: '食用油',
    picture: ['jar', 'amber'],
    products: [
      [
        2107,
        '菜籽油',
        '头道压榨',
        ['jar', 'amber'],
        78,
        205,
        {
          norms: [
            ['5 升', 78],
            ['1.8 升', 31.5],
          ],
        },
      ],
      [2112, '花生油 5 升', '炒花生的香', ['peanuts', 'amber'], 98, 64],
      [2113, '小磨香油 250 毫升', '拌凉菜滴两滴', ['bottle-with-popping-cork', 'sand'], 19.9, 301],
    ],
  },
  {
    shopId: 11,
    id: 114,
    name: '干货',
    picture: ['brown-mushroom', 'sand'],
    products: [
      [2108, '干香菇 250 克', '冬菇，肉厚', ['brown-mushroom', 'sand'], 28, 67],
      [2114, '干辣椒 200 克', '香而不燥', ['hot-pepper', 'red'], 11, 92],
      [
        2115,
        '笋干',
        '清明前的笋',
        ['seedling', 'green'],
        26,
        38,
        {
          norms: [
            ['250g/袋', 26],
            ['500g/袋', 49],
          ],
        },
      ],
      [2122, '去年的板栗 1 公斤', '新的还没下来', ['chestnut', 'sand'], 12, 12, { good_shelves_status: 2 }],
      [2123, '山上采的菌子', '叫不出名字，闻着香', ['mushroom', 'red'], 35, 0, { status: 2 }],
      [2124, '红薯干 500 克', '晒了九天', ['roasted-sweet-potato', 'amber'], 16, 0, { status: 1, review_ends: 4e9 }],
    ],
  },
  {
    shopId: 11,
    id: 115,
    name: '调味',
    picture: ['salt', 'blue'],
    products: [
      [2116, '井盐 400 克', '不加碘的也有', ['salt', 'blue'], 2.5, 820],
      [2117, '紫皮大蒜 1 公斤', '一瓣顶两瓣', ['garlic', 'violet'], 9.8, 217],
      [2118, '老姜 500 克', '炖肉去腥', ['ginger-root', 'sand'], 6.5, 143],
    ],
  },
  {
    shopId: 11,
    id: 116,
    name: '酒水',
    picture: ['sake', 'blue'],
    products: [
      [2119, '桑溪米酒 1 升', '自家曲子，微甜', ['sake', 'blue'], 22, 158, { activity_price: 18.8 }],
      [2125, '糯米甜酒酿 500 克', '煮蛋、煮汤圆', ['bowl-with-spoon', 'pink'], 12, 96],
    ],
  },
  {
    shopId: 11,
    id: 117,
    name: '礼盒',
    picture: ['wrapped-gift', 'red'],
    products: [
      [
        2121,
        '五谷礼盒',
        '看长辈正合适',
        ['wrapped-gift', 'red'],
        128,
        45,
        {
          norms: [
            ['六样装', 128],
            ['单位团购', 108, 5],
          ],
        },
      ],
    ],
  },
  {
    shopId: 12,
    id: 121,
    name: '卧室门',
    picture: ['door', 'sand'],
    products: [
      [2201, '橡木卧室门', '量尺定做，含门套', ['door', 'sand'], 1680, 36, { good_price_unit: '份' }],
      [2203, '松木卧室门', '结疤好看，价钱轻', ['door', 'amber'], 980, 52, { good_price_unit: '份' }],
    ],
  },
  {
    shopId: 12,
    id: 122,
    name: '窗和柜',
    picture: ['window', 'blue'],
    products: [
      [2202, '松木衣柜', '按平方米算', ['window', 'blue'], 460, 12, { good_price_unit: '平方米' }],
      [2204, '小板凳', '边角料做的，坐不坏', ['chair', 'amber'], 45, 88],
    ],
  },
  {
    shopId: 13,
    id: 131,
    name: '鲜牛肉',
    picture: ['cut-of-meat', 'red'],
    products: [
      [2301, '黄牛肉 1 公斤', '当天分割', ['cut-of-meat', 'red'], 98, 42],
      [2302, '牛棒骨 1 公斤', '熬汤发白', ['meat-on-bone', 'sand'], 36, 57],
    ],
  },
  {
    shopId: 14,
    id: 141,
    name: '早点',
    picture: ['croissant', 'amber'],
    products: [
      [2401, '豆浆油条', '一碗两根', ['croissant', 'amber'], 6, 3120],
      [2402, '鲜肉包 5 个', '皮薄馅大，每天早上五点现包现蒸，凉了回锅也好吃', ['dumpling', 'red'], 10, 1820],
      [2404, '茶叶蛋 2 个', '泡了一夜', ['egg', 'sand'], 3, 2260],
      [2405, '葱油饼', '现烙，外酥里软', ['flatbread', 'green'], 5, 940],
    ],
  },
  {
    shopId: 14,
    id: 143,
    name: '粉面',
    picture: ['steaming-bowl', 'red'],
    products: [
      [
        2406,
        '豌杂面',
        '豌豆煮到起沙',
        ['steaming-bowl', 'red'],
        9,
        1530,
        {
          norms: [
            ['二两', 9],
            ['三两', 11],
          ],
        },
      ],
      [2407, '牛肉粉', '牛肉来自吴家牛场', ['pot-of-food', 'amber'], 14, 870, { activity_price: 12, is_share: 1 }],
    ],
  },
  {
    shopId: 14,
    id: 142,
    name: '喝的',
    picture: ['glass-of-milk', 'blue'],
    products: [
      [2403, '热牛奶', '250 毫升', ['glass-of-milk', 'blue'], 4, 290],
      [2408, '红枣小米粥', '熬出米油', ['bowl-with-spoon', 'red'], 4.5, 655],
    ],
  },
  {
    shopId: 15,
    id: 151,
    name: '剪和烫',
    picture: ['scissors', 'violet'],
    products: [
      [2501, '剪发', '洗剪吹', ['scissors', 'violet'], 25, 318, { good_price_unit: '次' }],
      [2502, '烫发', '先看发质再定药水', ['barber-pole', 'red'], 168, 42, { good_price_unit: '次' }],
    ],
  },
  {
    shopId: 15,
    id: 152,
    name: '师傅',
    picture: ['person-getting-haircut-light', 'pink'],
    products: [
      [2503, '小满', '剪了十一年，老人上门不加钱', ['woman-getting-haircut-light', 'pink'], 0, 0, { is_goods: 2 }],
    ],
  },
  {
    shopId: 16,
    id: 161,
    name: '蜂蜜',
    picture: ['honey-pot', 'amber'],
    products: [
      [2601, '百花蜜 500 克', '今年第二茬', ['honey-pot', 'amber'], 38, 260, { activity_price: 33 }],
      [2602, '蜂巢蜜 200 克', '连巢一起嚼', ['honeybee', 'amber'], 45, 73],
    ],
  },
  {
    shopId: 17,
    id: 171,
    name: '水果',
    picture: ['red-apple', 'red'],
    products: [
      [2701, '苹果 5 斤', '脆', ['red-apple', 'red'], 25, 940],
      [2702, '香蕉 3 斤', '熟得刚好', ['banana', 'amber'], 12, 720],
      [2703, '西瓜 1 个', '不甜不要钱', ['watermelon', 'green'], 18, 480],
      [2704, '青皮梨 3 斤', '一口水', ['pear', 'green'], 15, 366],
    ],
  },
  {
    shopId: 17,
    id: 172,
    name: '果篮',
    picture: ['basket', 'green'],
    products: [[2705, '探亲果篮', '六样当季的，包好带走', ['basket', 'green'], 88, 51]],
  },
  {
    shopId: 18,
    id: 181,
    name: '米面油肉',
    picture: ['convenience-store', 'blue'],
    products: [
      [2711, '长粒香米 5 公斤', '一户人吃半个月', ['cooked-rice', 'green'], 39.9, 870],
      [2712, '高筋面粉 2.5 公斤', '擀面、蒸馒头都行', ['sheaf-of-rice', 'amber'], 16.8, 420],
      [2713, '压榨花生油 5 升', '小榨的，香', ['peanuts', 'amber'], 95, 310],
      [2714, '冷鲜五花肉 500 克', '当天到店', ['bacon', 'red'], 16.5, 1240],
    ],
  },
  {
    shopId: 3006,
    id: 3061,
    name: '桑溪',
    picture: ['sheaf-of-rice', 'amber'],
    products: [
      [2801, '合作社大米 25 公斤', '整袋更省', ['package', 'sand'], 168, 90, { activity_price: 149 }],
      [2802, '桑溪蜜橘 5 斤', '南坡向阳，皮薄汁多', ['tangerine', 'amber'], 26.8, 1260, { activity_price: 22.8 }],
      [2803, '竹筒米糕 6 个', '早上蒸的', ['rice-ball', 'green'], 15, 240],
      [2804, '散养土鸡蛋 30 枚', '吃虫子长大的鸡', ['nest-with-eggs', 'amber'], 36, 780],
    ],
  },
  {
    shopId: 3006,
    id: 3062,
    name: '石桥',
    picture: ['jar', 'red'],
    products: [
      [
        2805,
        '豆腐乳',
        '封坛两个月',
        ['jar', 'red'],
        15,
        204,
        {
          norms: [
            ['原味', 15],
            ['麻辣', 16.5],
          ],
        },
      ],
      [2806, '土猪腊肉 500 克', '柏枝慢熏', ['bacon', 'red'], 46, 187, { activity_price: 39.9 }],
      [2807, '红薯粉条 1 公斤', '久煮不断', ['roasted-sweet-potato', 'violet'], 18, 96],
    ],
  },
  {
    shopId: 3006,
    id: 3063,
    name: '南坡',
    picture: ['leafy-green', 'green'],
    products: [
      [2808, '土蜂蜜 500 克', '百花蜜，结晶是好蜜', ['honey-pot', 'sand'], 39.9, 640, { activity_price: 35 }],
      [2809, '高山白菜 3 棵', '霜打过，甜', ['leafy-green', 'green'], 9.9, 77],
      [2810, '山核桃 500 克', '手剥纸皮', ['chestnut', 'green'], 32, 88],
    ],
  },
  {
    shopId: 2251,
    id: 2252,
    name: '安全',
    picture: ['light-bulb', 'teal'],
    products: [
      [2911, '空气开关', '手机上也能拉闸', ['electric-plug', 'blue'], 168, 64],
      [2912, '烟雾报警器', '电池用三年', ['fire', 'red'], 89, 132],
      [2913, '燃气报警器', '插电就用', ['bell', 'amber'], 118, 97],
    ],
  },
  {
    shopId: 7286,
    id: 7281,
    name: '耳标',
    picture: ['label', 'teal'],
    products: [[2901, '牛耳标 100 枚', '带芯片，可扫码', ['label', 'teal'], 260, 18]],
  },
]
