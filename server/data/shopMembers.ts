import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, table } from '../tables.ts'
import { getAvatarPath, type Tint } from '../pictures/paths.ts'
import { findPersonById } from './people.ts'

/** What a shop offers its members. */
interface Scheme {
  merchant_id: number
  card_color: string
  lottery?: {
    open: boolean
    /** Points for a draw, and how many draws a day. */
    integral: number
    number: number
    prizes: { ids: number; prize: string }[]
  }
}

const schemes = table('shopSchemes', (): Scheme[] => [
  {
    merchant_id: 11,
    card_color: '1',
    lottery: {
      open: true,
      integral: 10,
      number: 5,
      prizes: ['谢谢参与', '鸡蛋 5 枚', '米糕 1 份', '5 元券', '挂面 1 把', '新米 1 公斤'].map((prize, index) => ({
        ids: index + 1,
        prize,
      })),
    },
  },
  { merchant_id: 14, card_color: '2' },
  { merchant_id: 15, card_color: '7' },
  { merchant_id: 17, card_color: '6' },
  { merchant_id: 12, card_color: '4' },
  { merchant_id: 16, card_color: '3' },
])

export const findMembershipScheme = (merchantId: unknown): Scheme =>
  schemes.find(({ merchant_id }) => merchant_id === Number(merchantId)) ?? {
    merchant_id: Number(merchantId),

    card_color: '5',
  }

interface ShopMember {
  id: number
  merchant_id: number
  /** 0: has no account any more. */
  user_id: number
  member_name: string
  member_remarks: string
  image: string
  /** 1990-05-07 */
  birthday: string
  points: number
  /** Spent at the shop, in cents. */
  monthCents: number
  cents: number
  form: string
}

const inDays = (days: number) => `1988-${formatTime(hoursAgo(-24 * days), 'MM-DD')}`

const others: [name: string, drawing: string, tint: Tint, birthday: string][] = [
  ['孙桂兰', 'old-woman-light', 'amber', inDays(5)],
  ['钱小军', 'man-student-light', 'blue', '2001-06-12'],
  ['秦素芬', 'woman-cook-light', 'amber', '1979-03-08'],
  ['李国栋', 'man-mechanic-light', 'teal', '1983-09-30'],
  ['谢冬梅', 'woman-farmer-light', 'green', '1975-02-17'],
  ['宋阿公', 'old-man-light', 'violet', '1949-08-01'],
  ['方晓晓', 'woman-artist-light', 'red', '1996-04-22'],
]

export const shopMembers = table('shopMembers', (): ShopMember[] => {
  const member = (id: number, merchant_id: number, user_id: number, more: Partial<ShopMember> = {}): ShopMember => {
    const { user_nickname = '', image = '' } = findPersonById(user_id)?.record ?? {}
    const birthday = '1985-07-16'
    const spent = { monthCents: 3150 * (id % 5), cents: 48600 + 7350 * (id % 9) }
    const facts = { member_name: user_nickname, image, birthday, form: '扫码付款时加入', member_remarks: '' }
    return { id, merchant_id, user_id, points: 60, ...facts, ...spent, ...more }
  }
  return [
    member(1, 11, 101, { points: 130, birthday: inDays(2), member_remarks: '小满，爱吃新米' }),
    ...[12, 14, 15, 16, 17].map((shop, index) => member(2 + index, shop, 101)),
    member(11, 11, 107, { member_remarks: '三楼阿婆', form: '店员推荐加入' }),
    ...[103, 105, 108, 109].map((user, index) => member(12 + index, 11, user)),
    ...others.map(([member_name, drawing, tint, birthday], index) =>
      member(16 + index, 11, 0, { member_name, image: getAvatarPath(drawing, tint), birthday }),
    ),
  ]
})

export const findShopMembership = (userId: number, merchantId: unknown) =>
  shopMembers.find((one) => one.user_id === userId && one.merchant_id === Number(merchantId))

/** What somebody pays a shop, or gets back from it, counts where he is its member: a point for each yuan. */
export function addSpending(userId: number, merchantId: number, cents: number) {
  // Some members have no account; whoever pays without one isn't one of them.
  const member = userId ? findShopMembership(userId, merchantId) : undefined
  if (!member) return
  member.cents = Math.max(0, member.cents + cents)
  member.monthCents = Math.max(0, member.monthCents + cents)
  member.points = Math.max(0, member.points + Math.trunc(cents / 100))
}

interface Draw {
  id: number
  merchant_id: number
  member_id: number
  /** Unix seconds. */
  time: number
  /** The cell of the wheel; 1 wins nothing. */
  ids: number
  prize: string
  /** 1 collected, 2 not yet, 3 too late. */
  status: number
}

export const draws = table('shopDraws', (): Draw[] => {
  const { prizes } = findMembershipScheme(11).lottery!
  return Array.from({ length: 32 }, (_, index) => {
    const hours = 26 + 9 * index
    const member_id = index % 2 ? 1 : 11 + (index % 11)
    const status = hours < 48 ? 2 : index % 7 === 3 ? 3 : 1
    return { id: 32 - index, merchant_id: 11, member_id, time: hoursAgo(hours), ...prizes[1 + (index % 5)]!, status }
  })
})
