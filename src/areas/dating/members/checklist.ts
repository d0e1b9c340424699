/*
 * Divides a dating profile into the groups a member fills in, and says what is still missing in a
 * group. Each row carries a number that matches a position in `editors`, so the two lists are tied
 * by order alone. A group without `faultOf` has nothing required.
 */
import { splitImages } from '@/actions/images'
import { toText } from '@/common/coerce'
import type { DatingMember } from '@/records/dating'

export interface Group {
  name: string
  /** Its rows in one or two cards, each with the number of its editor. */
  rows: readonly (readonly (readonly [label: string, flag: number])[])[]
  /** What is still missing in it, in the order of the rows. */
  faultOf?: (me: DatingMember) => string | undefined
}

/**
 * The order decides which message comes first: with both age and height empty, only the one for
 * age is returned.
 */
const asked: [keyof DatingMember, string][] = [
  ['love_age', '请填写正确的年龄'],
  ['love_address', '请填写地区'],
  ['love_phone', '请填写联系方式'],
  ['love_occupation', '请填写职业'],
  ['love_height', '请填写身高'],
  ['love_study', '请填写学历'],
]

export const groups: readonly Group[] = [
  {
    name: '基础信息',
    rows: [
      [
        ['年龄', 0],
        ['地区', 1],
        ['性别', 2],
        ['联系方式', 3],
        ['职业', 4],
        ['生肖', 5],
        ['星座', 6],
        ['身高', 7],
        ['学历', 8],
      ],
      [
        ['我的优点', 9],
        ['我的缺点', 10],
        ['婚姻状况', 11],
        ['择偶标准', 12],
      ],
    ],
    // `!` counts 0 as missing as well as an empty text, so a height of 0 gives '请填写身高'.
    faultOf: (me) => asked.find(([name]) => !me[name])?.[1],
  },
  {
    name: '兴趣爱好',
    rows: [
      [
        ['最喜欢的书', 13],
        ['最喜欢的电影', 14],
        ['最喜欢的运动', 15],
      ],
      [['业余爱好', 16]],
    ],
  },
  {
    name: '实名认证',
    rows: [
      [
        ['姓名', 17],
        ['身份证号码', 18],
        ['身份证人面像', 19],
        ['身份证国徽面', 20],
      ],
    ],
    faultOf({ love_name, love_ids }) {
      if (!love_name) return '请填写姓名'
      const sides = toText(love_ids).split('|')
      // Counting the parts isn't enough: with only the back stored, "|/back" splits into two
      // parts, the first of them empty.
      return sides.length === 2 && sides.every(Boolean) ? undefined : '请确认身份证照片'
    },
  },
  {
    name: '生活照',
    rows: [[['上传照片', 21]]],
    faultOf: ({ love_img }) => (splitImages(love_img).length < 3 ? '最少3张照片' : undefined),
  },
]
