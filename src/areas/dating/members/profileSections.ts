import { splitImagePaths } from '@/actions/images'
import { toText } from '@/common/coerce'
import type { DatingMember } from '@/records/dating'

export interface ProfileSection {
  name: string
  /** The section's fields, grouped into cards. `flag` is a field's index in `profileFields`. */
  cards: readonly (readonly (readonly [label: string, flag: number])[])[]
  /** Returns an error message if the section is incomplete, otherwise undefined. */
  findError?: (profile: DatingMember) => string | undefined
}

/** Required fields of the basic information section. If a field is empty, the user sees its `missingMessage`. */
const requiredBasicInfo: { name: keyof DatingMember; missingMessage: string }[] = [
  { name: 'love_age', missingMessage: '请填写正确的年龄' },
  { name: 'love_address', missingMessage: '请填写地区' },
  { name: 'love_phone', missingMessage: '请填写联系方式' },
  { name: 'love_occupation', missingMessage: '请填写职业' },
  { name: 'love_height', missingMessage: '请填写身高' },
  { name: 'love_study', missingMessage: '请填写学历' },
]

function findBasicInfoError(profile: DatingMember) {
  const missingField = requiredBasicInfo.find(({ name }) => !profile[name])
  return missingField?.missingMessage
}

function findIdentityError({ love_name, love_ids }: DatingMember) {
  if (!love_name) return '请填写姓名'
  // `love_ids` contains the photos of both sides of the ID card, separated by "|".
  const cardSides = toText(love_ids).split('|')
  const hasBothSides = cardSides.length === 2 && cardSides.every(Boolean)
  return hasBothSides ? undefined : '请确认身份证照片'
}

function findMissingPhotosError({ love_img }: DatingMember) {
  const photoCount = splitImagePaths(love_img).length
  const requiredPhotoCount = 3
  return photoCount < requiredPhotoCount ? '最少3张照片' : undefined
}

/** Sections of the dating profile, in the order in which a new member fills them in. */
export const profileSections: readonly ProfileSection[] = [
  {
    name: '基础信息',
    cards: [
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
    findError: findBasicInfoError,
  },
  {
    name: '兴趣爱好',
    cards: [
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
    cards: [
      [
        ['姓名', 17],
        ['身份证号码', 18],
        ['身份证人面像', 19],
        ['身份证国徽面', 20],
      ],
    ],
    findError: findIdentityError,
  },
  {
    name: '生活照',
    cards: [[['上传照片', 21]]],
    findError: findMissingPhotosError,
  },
]
