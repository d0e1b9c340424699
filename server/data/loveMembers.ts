/*
 * Builds the sample dating members and the ties between them, and looks both up. Compact tuples
 * are expanded into full member records, which take name, picture and phone from the matching
 * person in people.ts. Ties refer to members by the member id, which comes from a tuple's position
 * in the list, so the order of the profiles and the ids in the tie seeds must stay in step.
 * Members created later join the same table as the sample ones.
 */
import type { DatingMember } from '../../src/records/dating.ts'
import { hoursAgo, nextId, table } from '../tables.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { findPersonById, type Person } from './people.ts'

export interface Member extends DatingMember {
  id: number
  user_id: number
  love_sex: number
  /**
   * For the sample members this holds the year of birth, such as 1998, not a number of years.
   */
  love_age: number
}

/**
 * Values are read by position. Neighbouring strings such as district and occupation can be swapped
 * without a type error, so keep the order in line with the destructuring in member.
 */
type Profile = [
  user_id: number,
  sex: 0 | 1,
  born: number,
  district: string,
  occupation: string,
  study: string,
  height: number,
  constellation: string,
  sign: string,
  /** What his life photos show. */
  photos: string,
  more?: Pick<DatingMember, 'status' | 'no_pass' | 'love_marry'>,
]

/**
 * Counts from 1900, a year of the rat: 1998 gives 98 % 12 = 2, the tiger. A year before 1900 can
 * give a negative index and so undefined.
 */
const zodiac = (born: number) => '鼠牛虎兔龙蛇马羊猴鸡狗猪'[(born - 1900) % 12]!
/**
 * The parts are separated by spaces because member takes the last one, here 青禾县, as love_area.
 */
const near = '重庆市 重庆市 青禾县'

/**
 * The entries of more are spread last, so they replace defaults such as status 1. Weight is
 * derived from height: 165 cm with love_sex 1 gives 53, 178 cm with 0 gives 73.
 */
const member = ([user_id, ...profile]: Profile, at: number): Member => {
  const [love_sex, born, district, occupation, study, height, constellation, sign, photos, more] = profile
  // Each user_id in the profiles must belong to an existing person, otherwise this throws while
  // the table is being filled.
  const { user_nickname, image = '' } = findPersonById(user_id)!.record
  const card = [getPicturePath('identification-card', 'blue'), getPicturePath('identification-card', 'red')].join('|')
  return {
    id: 501 + at,
    user_id,
    status: 1,
    user_status: 0,
    no_pass: '',
    love_name: user_nickname,
    love_sex,
    love_age: born,
    love_address: district,
    love_area: district.split(' ').at(-1),
    love_phone: findPersonById(user_id)!.mobile,
    love_occupation: occupation,
    love_zodiac: zodiac(born),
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
    love_ids: card,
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

/**
 * Append new profiles at the end. Inserting one earlier shifts the ids of all that follow, and the
 * tie seeds would then point to other members.
 */
const profiles: Profile[] = [
  [101, 1, 1998, near, '幼儿园老师', '本科', 165, '双鱼座', '想找个一起赶集的人', 'bicycle cat-face potted-plant'],
  [
    104,
    0,
    1994,
    near,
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
    near,
    '中学老师',
    '硕士',
    162,
    '天枰座',
    '周末在老槐树下看书',
    'books violin sunrise',
    { love_marry: 1 },
  ],
  [112, 1, 1995, near, '兽医', '本科', 168, '射手座', '牛都听我的，你呢？', 'cow dog-face hiking-boot'],
  [
    105,
    0,
    1990,
    near,
    '木匠',
    '高中及以下',
    174,
    '摩羯座',
    '给你打一张书桌',
    'hammer door fishing-pole',
    { love_marry: 2 },
  ],
  [113, 0, 1989, near, '养牛', '大专', 176, '狮子座', '牛场的日出最好看', 'cow sunrise-over-mountains tent'],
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
  [134, 1, 1993, near, '花店老板', '大专', 158, '处女座', '每天第一束花留给自己', 'bouquet potted-plant birthday-cake'],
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
  [137, 0, 1995, near, '果农', '高中以下', 172, '巨蟹座', '自家的橘子最甜', 'tangerine tractor basketball'],
  [138, 0, 1992, near, '消防员', '大专', 180, '狮子座', '跑得快，也等得起', 'fire-engine running-shoe soccer-ball'],
  // His card can't be read.
  [
    124,
    0,
    1988,
    near,
    '门窗维修',
    '大专',
    173,
    '双鱼座',
    '修门修窗修桌子',
    'toolbox fishing-pole tent',
    { status: 2, no_pass: '身份证照片看不清' },
  ],
  // The operator has shut him out.
  [117, 0, 1980, near, '屠宰场场长', '高中以下', 170, '射手座', '', 'cut-of-meat chess-pawn motor-boat', { status: 9 }],
]

/**
 * The array index from map becomes the parameter at, so the first profile gets id 501 and the
 * sixteenth 516.
 */
export const members = table('loveMembers', () => profiles.map(member))

/**
 * Number lets an id sent as text match, so "501" finds 501. Text that isn't a number becomes NaN
 * and finds nothing.
 */
export const findDatingMemberById = (id: unknown) => members.find((one) => one.id === Number(id))
export const findDatingMember = (person: Pick<Person, 'id'>) => members.find(({ user_id }) => user_id === person.id)
/** Whoever comes for the first time has a profile without anything. */
export function findOrCreateDatingMember(person: Person) {
  const known = findDatingMember(person)
  if (known) return known
  // The cast hides that all love_ fields are still undefined, even those typed as required, so
  // readers must cope with their absence.
  const fresh = { id: nextId(members), user_id: person.id, status: 0, user_status: 0 } as Member
  members.push(fresh)
  return fresh
}

interface Tie {
  id: number
  /** Members. */
  from: number
  /**
   * Both ends are member ids such as 501, not user ids such as 101.
   */
  to: number
  kind: 'follows' | 'dark' | 'seen'
  at: number
}
/**
 * Each row expands to one tie per target, so the first row yields three. Ties are dated 7 hours
 * apart, from 90 hours ago for the first to 27 for the tenth; from the fourteenth on, the offset
 * would be negative.
 */
const seeds: [from: number, kind: Tie['kind'], ...to: number[]][] = [
  [501, 'follows', 502, 511, 514],
  [502, 'follows', 504],
  [513, 'follows', 501],
  [514, 'follows', 501],
  [501, 'dark', 512],
  [502, 'seen', 501],
  [506, 'seen', 501],
  [511, 'seen', 501],
]
/** Who follows whom, keeps out whom, and has looked at whose page. */
export const ties = table('loveTies', (): Tie[] =>
  seeds
    .flatMap(([from, kind, ...to]) => to.map((one) => ({ from, to: one, kind })))
    .map((tie, at) => ({ id: at + 1, ...tie, at: hoursAgo(90 - at * 7) })),
)
/**
 * Direction matters: 501 follows 502, but asking for 502 to 501 with 'follows' gives undefined.
 * The result is the stored tie itself, not a boolean.
 */
export const tied = (from: number, to: number, kind: Tie['kind']) =>
  ties.find((tie) => tie.from === from && tie.to === to && tie.kind === kind)
