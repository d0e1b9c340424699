/*
 * Builds the sample posts of the city forum and the village forum, together with the city forum's
 * category list. Both tables start as compact `SamplePost` tuples that `createForumPosts` expands
 * into full `Post` records, so ages become timestamps and drawing names become picture paths.
 * Category IDs, post IDs, tints and counters all come from positions in the arrays, so reordering
 * entries changes them.
 */
import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'
import { toHtmlParagraphs } from './html.ts'

/**
 * IDs are unique only within one forum, because both tables number their posts from 1.
 */
export interface Post {
  id: number
  /** A `CityPostType` or `VillagePostType`: 1 is a user's post in the city forum, but news in the village forum. */
  kind: number
  /** Category ID, or 0 if the post has no category. */
  class_id: number
  /** User ID of the author, or 0 for the operator's news. */
  uid: number
  title: string
  /**
   * HTML paragraphs for the operator's news, but plain text with `\n` line breaks for users'
   * posts.
   */
  content: string
  /**
   * Paths of the pictures, in the order in which the sample names the drawings. Empty if the post
   * has none.
   */
  img: string[]
  views: number
  /** Number of likes. */
  dz_num: number
  /**
   * Unix time in seconds.
   */
  add_time: number
}

/**
 * Posts refer to these IDs in `class_id`: the post about found keys has 3, the third entry here.
 * Append new categories at the end, or existing posts move to another category. IDs start at 1,
 * which keeps 0 free for posts without a category.
 */
export const forumCategories = (
  [
    ['邻里互助', 'handshake', 'teal'],
    ['二手转让', 'package', 'amber'],
    ['失物招领', 'key', 'blue'],
    ['拼车出行', 'bus', 'green'],
    ['房屋租售', 'house-with-garden', 'sand'],
    ['宠物', 'dog', 'pink'],
    ['本地美食', 'steaming-bowl', 'red'],
    ['随手拍', 'camera', 'violet'],
  ] as [name: string, drawing: string, tint: Tint][]
).map(([name, drawing, tint], index) => ({ id: index + 1, name, img: getPicturePath(drawing, tint) }))

/** A sample post. `drawings` contains the names of the pictures, separated with spaces. */
type SamplePost = [
  kind: number,
  class_id: number,
  uid: number,
  ageInHours: number,
  title: string,
  content: string,
  drawings?: string,
]
const createForumPosts = (samplePosts: SamplePost[]) =>
  samplePosts.map(([kind, class_id, uid, ageInHours, title, content, drawings], index): Post => {
    const tint: Tint = index % 2 ? 'green' : 'amber'
    // The check is needed because splitting an empty string returns one empty name, which would
    // add a picture without a drawing.
    const drawingNames = drawings ? drawings.split(' ') : []
    // Views stay between 40 and 499 and likes between 0 and 22. The sixth post (index 5) gets 40 +
    // 485 % 460 = 65 views and 35 % 23 = 12 likes.
    return {
      id: index + 1,
      kind,
      class_id,
      uid,
      title,
      content,
      add_time: hoursAgo(ageInHours),
      img: drawingNames.map((name) => getPicturePath(name, tint)),
      // Give each post a different number of views and likes.
      views: 40 + ((index * 97) % 460),
      dz_num: (index * 7) % 23,
    }
  })

/**
 * Here, kind 2 is news and kind 1 is a user's post. Each of these two groups runs from newest to
 * oldest, but the table as a whole doesn't, so a combined list by date has to be sorted by
 * `add_time`.
 */
export const cityPosts = table('cityPosts', () =>
  createForumPosts([
    [
      2,
      0,
      0,
      0.75,
      '河边集市改到每月逢五',
      toHtmlParagraphs(
        '从明年正月起，河边集市改在每月逢五开。摊位不变，清早六点可以进场。',
        '停车走老粮站那边，桥头不让停。',
      ),
      'convenience-store basket red-paper-lantern',
    ],
    [
      2,
      0,
      0,
      9,
      '今晚有小雪，桥面会结冰',
      toHtmlParagraphs('气象站说，今晚八点以后有小雪。石桥和南坡的弯道已经撒了盐，骑车请慢一点。'),
      'cloud-with-snow',
    ],
    [2, 0, 0, 30, '县医院周末也能打疫苗', toHtmlParagraphs('周六周日上午八点到十一点半，带上身份证。')],
    [
      2,
      0,
      0,
      300,
      '公交三路延到南坡',
      toHtmlParagraphs('三路车多了四站，末班车晚上七点二十从县城发。'),
      'bus mountain houses sunrise',
    ],
    [
      1,
      3,
      104,
      1,
      '捡到一串钥匙',
      '在汽车站门口捡到的，上面有个木头小鱼。\n放在站务室了，说得出有几把就能拿走。',
      'key',
    ],
    [
      1,
      2,
      101,
      5,
      '九成新的儿童自行车',
      '孩子长高了，骑不下了。\n16寸，带辅助轮，80块，槐花巷自己来拿。',
      'bicycle ribbon',
    ],
    [1, 7, 109, 8, '早点铺正月初六开门', '初一到初五歇五天。\n想吃油条的，年三十上午还有。', 'croissant glass-of-milk'],
    [1, 4, 105, 26, '腊月廿八回石桥，还有两个座', '早上八点从县城走，不收钱，帮忙看着后面的门就行。'],
    [
      1,
      8,
      108,
      50,
      '学校后面的日出',
      '七点二十，正好上早自习之前。',
      'sunrise sunrise-over-mountains mountain evergreen-tree houses',
    ],
    [1, 6, 106, 73, '谁家的花猫', '在桥头蹲了两天了，脖子上有红绳。', 'cat'],
    [1, 1, 101, 400, '谢谢帮我妈提米的小伙子', '她说你穿蓝衣服，没留名字。'],
  ]),
)

/**
 * The kinds are the reverse of those in `cityPosts`: 1 is news and 2 is a user's post. No post
 * here has a category.
 */
export const villagePosts = table('villagePosts', () =>
  createForumPosts([
    [
      1,
      0,
      0,
      3,
      '南坡村的橘子进了市里的超市',
      toHtmlParagraphs('头一车三千斤，昨天夜里到的。', '合作社说，收购价比去年高了两毛。'),
      'tangerine',
    ],
    [1, 0, 0, 27, '桑溪村的老戏台修好了', toHtmlParagraphs('许木匠带着四个徒弟修了两个月。正月初三唱第一场。'), 'drum'],
    [1, 0, 0, 52, '河湾村通了路灯', toHtmlParagraphs('一共六十盏，太阳能的，亮到夜里十一点。'), 'light-bulb'],
    [
      1,
      0,
      0,
      75,
      '石桥村教大家剪枝',
      toHtmlParagraphs('腊月二十上午，在村口果园，县农技站的老师来。'),
      'evergreen-tree scarf',
    ],
    [
      1,
      0,
      0,
      120,
      '茶山村的春茶可以认养了',
      toHtmlParagraphs('一垄一百二十元，采茶那天可以自己来。'),
      'teacup-without-handle',
    ],
    [2, 0, 103, 6, '牛场有干净的稻草', '自家田里的，没打过药。\n要的自己开车来拉，先打电话。', 'cow sheaf-of-rice'],
    [2, 0, 107, 31, '谁会编大号的竹筐', '我只会编小的。有人要十个装红薯的。', 'basket'],
    [2, 0, 105, 98, '戏台缺两面鼓', '谁家有旧的，借三天，给换新鼓皮。'],
  ]),
)
