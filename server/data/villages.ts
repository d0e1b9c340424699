/*
 * Expands short tuples into the records for villages and for the categories of their products.
 * Each list is written as a table and mapped once when the module loads, which derives the IDs,
 * picture paths and HTML. IDs come from the position in the table, so inserting or reordering rows
 * changes the IDs of the rows after them.
 */
import { getHomeBannerPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { toHtmlParagraphs } from './html.ts'

/** A sample village. `drawings` contains the names of its pictures, separated with ".". `videoPath` may be empty. */
type SampleVillage = [
  name: string,
  title: string,
  drawings: string,
  tint: Tint,
  videoPath: string,
  ...paragraphs: string[],
]

/**
 * The cast makes each row a tuple; otherwise `tint` would be a plain string and not fit
 * `getPicturePath`. The cover gets the undivided `drawings`, while `img` splits them:
 * "tangerine.mountain" becomes two picture paths joined by a comma. All strings after the video
 * path become paragraphs, so a row may have one or several.
 */
export const villages = (
  [
    [
      '南坡村',
      '山上全是橘子',
      'tangerine.mountain',
      'amber',
      '',
      '南坡村在青禾县城南边十二公里，三百多户，七成人家种橘子。',
      '十一月起可以进园自己摘，吃不要钱，带走按斤算。',
    ],
    [
      '桑溪村',
      '一碗面，三代人',
      'steaming-bowl.houses',
      'red',
      '/film/noodles.mp4',
      '桑溪从村中间过，老街上有面馆、豆腐坊和修了两回的戏台。',
      '逢五赶集，清早六点最热闹。',
    ],
    [
      '吴家坝',
      '牛比人多的村子',
      'cow.hut',
      'green',
      '/film/barn.mp4',
      '吴家坝有一千二百头牛，九百口人。',
      '牛场欢迎孩子来看小牛，提前一天打电话。',
    ],
    ['河湾村', '跟船去起网', 'fish.fishing-pole', 'blue', '', '村子三面是水。天不亮起网，七点河边就有鱼卖。'],
    [
      '石桥村',
      '桥有两百岁了',
      'evergreen-tree.houses',
      'teal',
      '',
      '石桥是清朝修的，如今还能过拖拉机。桥头的豆腐是老卤点的。',
    ],
    [
      '茶山村',
      '雾里的茶',
      'teacup-without-handle.mountain',
      'green',
      '',
      '海拔八百米，一年有一百多天有雾。清明前后来，可以学炒茶。',
    ],
  ] as SampleVillage[]
).map(([name, title, drawings, tint, video, ...paragraphs], index) => ({
  id: index + 1,
  name,
  title,
  video,
  cover_img: getHomeBannerPath(name, title, drawings, tint),
  img: drawings
    .split('.')
    .map((drawing) => getPicturePath(drawing, tint))
    .join(','),
  content: toHtmlParagraphs(...paragraphs),
}))

/** Categories of the products that the villages sell. */
export const villageProductCategories = (
  [
    ['水果', 'tangerine', 'amber', [2001, 2012, 2022]],
    ['粮油', 'sheaf-of-rice', 'sand', [2003, 2018, 2016, 2015]],
    ['山货', 'honey-pot', 'amber', [2002, 2009, 2019]],
    ['蔬菜', 'leafy-green', 'green', [2006, 2007, 2013, 2014, 2021]],
    ['肉和蛋', 'nest-with-eggs', 'red', [2004, 2010, 2020]],
    ['手工', 'basket', 'sand', [2017]],
  ] as [name: string, drawing: string, tint: Tint, productIds: number[]][]
).map(([name, drawing, tint, productIds], index) => ({
  id: index + 1,
  name,
  classify_img: getPicturePath(drawing, tint),
  url: '',
  productIds,
}))
