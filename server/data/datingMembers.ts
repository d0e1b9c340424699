import type { DatingMember } from '../../src/records/dating.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, nextId, table } from '../tables.ts'
import { findPersonById, type Person } from './people.ts'

export interface Member extends DatingMember {
  id: number
  user_id: number
  love_sex: number
  love_age: number
}

type Profile = [
  user_id: number,
  sex: 0 | 1,
  birthYear: number,
  district: string,
  occupation: string,
  study: string,
  height: number,
  constellation: string,
  sign: string,
  /** Names of the drawings that serve as the member's photos, separated by spaces. */
  photos: string,
  more?: Pick<DatingMember, 'status' | 'no_pass' | 'love_marry'>,
]

/** Returns the Chinese zodiac animal of a birth year. 1900 was a year of the rat, the first of the twelve animals. */
const getZodiacAnimal = (birthYear: number) => '鼠牛虎兔龙蛇马羊猴鸡狗猪'[(birthYear - 1900) % 12]!

/** The district where most of the sample members live. */
const homeDistrict = '重庆市 重庆市 青禾县'

/** Creates a complete member record from a short sample profile, and fills in typical values for the other fields. */
const createSampleMember = ([user_id, ...profile]: Profile, index: number): Member => {
  const [love_sex, birthYear, district, occupation, study, height, constellation, sign, photos, more] = profile
  const { user_nickname, image = '' } = findPersonById(user_id)!.record
  const idCardSides = [getPicturePath('identification-card', 'blue'), getPicturePath('identification-card', 'red')]
  return {
    id: 501 + index,
    user_id,
    status: 1,
    user_status: 0,
    no_pass: '',
    love_name: user_nickname,
    love_sex,
    love_age: birthYear,
    love_address: district,
    love_area: district.split(' ').at(-1),
    love_phone: findPersonById(user_id)!.mobile,
    love_occupation: occupation,
    love_zodiac: getZodiacAnimal(birthYear),
    love_constellation: constellation,
    love_height: height,
    love_weight: height - (love_sex ? 112 : 105),
    love_study: study,
    love_marry: 0,
    love_merit: '说话算话，家里的活都会做',
    love_defect: '有点慢热',
    love_standard: '善良，孝顺，聊得来',
    love_books: '《平凡的世界》',
    love_movie: '《山楂树之恋》',
    love_sport: love_sex ? '羽毛球' : '爬山',
    love_hobby: love_sex ? '烘焙,看书,养猫' : '钓鱼,做饭,骑车',
    love_numbers: '',
    love_ids: idCardSides.join('|'),
    love_topimg: image,
    love_img: [image, ...photos.split(' ').map((name) => getPicturePath(name, love_sex ? 'pink' : 'blue'))].join('|'),
    love_sign: sign,
    love_standard_age: love_sex ? '28~36' : '24~34',
    love_standard_height: love_sex ? '170cm~185cm' : '158cm~172cm',
    love_standard_weight: '50kg~75kg',
    love_standard_study: '大专',
    ...more,
  }
}

const profiles: Profile[] = [
  [
    101,
    1,
    1998,
    homeDistrict,
    '幼儿园老师',
    '本科',
    165,
    '双鱼座',
    '想找个一起赶集的人',
    'bicycle cat-face potted-plant',
  ],
  [
    104,
    0,
    1994,
    homeDistrict,
    '货车司机',
    '大专',
    178,
    '金牛座',
    '路上的风景，想有人一起看',
    'articulated-lorry camping guitar',
  ],
  [
    108,
    1,
    1992,
    homeDistrict,
    '中学老师',
    '硕士',
    162,
    '天枰座',
    '周末在老槐树下看书',
    'books violin sunrise',
    { love_marry: 1 },
  ],
  [112, 1, 1995, homeDistrict, '兽医', '本科', 168, '射手座', '牛都听我的，你呢？', 'cow dog-face hiking-boot'],
  [
    105,
    0,
    1990,
    homeDistrict,
    '木匠',
    '高中及以下',
    174,
    '摩羯座',
    '给你打一张书桌',
    'hammer door fishing-pole',
    { love_marry: 2 },
  ],
  [113, 0, 1989, homeDistrict, '养牛', '大专', 176, '狮子座', '牛场的日出最好看', 'cow sunrise-over-mountains tent'],
  [
    131,
    1,
    1997,
    '重庆市 重庆市 渝中区',
    '插画师',
    '本科',
    160,
    '水瓶座',
    '画山，画水，画你',
    'artist-palette teapot cityscape',
  ],
  [132, 1, 1999, '重庆市 重庆市 江北区', '音乐老师', '本科', 166, '双子座', '唱歌给山听', 'microphone guitar bouquet'],
  [
    133,
    1,
    2001,
    '四川省 成都市 锦江区',
    '护士',
    '大专',
    163,
    '巨蟹座',
    '夜班下了，去吃碗面',
    'steaming-bowl camera kite',
  ],
  [
    134,
    1,
    1993,
    homeDistrict,
    '花店老板',
    '大专',
    158,
    '处女座',
    '每天第一束花留给自己',
    'bouquet potted-plant birthday-cake',
  ],
  [
    135,
    0,
    1991,
    '重庆市 重庆市 渝北区',
    '飞行教员',
    '本科',
    182,
    '白羊座',
    '落地就报平安',
    'small-airplane snow-capped-mountain camera',
  ],
  [
    136,
    0,
    1996,
    '四川省 成都市 武侯区',
    '程序员',
    '硕士',
    175,
    '天蝎座',
    '会修电脑，也会炒菜',
    'laptop shallow-pan-of-food badminton',
  ],
  [137, 0, 1995, homeDistrict, '果农', '高中以下', 172, '巨蟹座', '自家的橘子最甜', 'tangerine tractor basketball'],
  [
    138,
    0,
    1992,
    homeDistrict,
    '消防员',
    '大专',
    180,
    '狮子座',
    '跑得快，也等得起',
    'fire-engine running-shoe soccer-ball',
  ],
  // The operator has rejected this member, because the ID card photo is unreadable.
  [
    124,
    0,
    1988,
    homeDistrict,
    '门窗维修',
    '大专',
    173,
    '双鱼座',
    '修门修窗修桌子',
    'toolbox fishing-pole tent',
    { status: 2, no_pass: '身份证照片看不清' },
  ],
  // The operator has disabled this member.
  [
    117,
    0,
    1980,
    homeDistrict,
    '屠宰场场长',
    '高中以下',
    170,
    '射手座',
    '',
    'cut-of-meat chess-pawn motor-boat',
    { status: 9 },
  ],
]

export const datingMembers = table('loveMembers', () => profiles.map(createSampleMember))

export const findDatingMemberById = (id: unknown) => datingMembers.find((member) => member.id === Number(id))

/** Returns a person's dating profile, or undefined if the person doesn't have one. */
export const findDatingMember = (person: Pick<Person, 'id'>) =>
  datingMembers.find(({ user_id }) => user_id === person.id)

/** Returns a person's dating profile. Creates an empty profile if the person doesn't have one. */
export function findOrCreateDatingMember(person: Person) {
  const existingMember = findDatingMember(person)
  if (existingMember) return existingMember
  // `status` 0: the profile hasn't been submitted for review. `user_status` 0: the member isn't suspended.
  const newMember = { id: nextId(), user_id: person.id, status: 0, user_status: 0 } as Member
  datingMembers.push(newMember)
  return newMember
}

export type RelationKind = 'follows' | 'blocks' | 'viewed'

/** Records that one member follows, has blocked or has viewed another member. */
export interface Relation {
  id: number
  /** ID of the member who follows, has blocked or has viewed the other member. */
  from: number
  /** ID of the other member. */
  to: number
  kind: RelationKind
  /** Time of the follow, the block or the latest view, in Unix seconds. */
  at: number
}

const sampleRelations: [from: number, kind: RelationKind, ...to: number[]][] = [
  [501, 'follows', 502, 511, 514],
  [502, 'follows', 504],
  [513, 'follows', 501],
  [514, 'follows', 501],
  [501, 'blocks', 512],
  [502, 'viewed', 501],
  [506, 'viewed', 501],
  [511, 'viewed', 501],
]

export const relations = table('loveTies', (): Relation[] => {
  const pairs = sampleRelations.flatMap(([from, kind, ...targets]) => targets.map((to) => ({ from, to, kind })))
  return pairs.map((pair, index) => ({ id: index + 1, ...pair, at: hoursAgo(90 - index * 7) }))
})

/** Returns one member's relation to another, or undefined if there is no relation of this kind. */
export const findRelation = (from: number, to: number, kind: RelationKind) =>
  relations.find((relation) => relation.from === from && relation.to === to && relation.kind === kind)
