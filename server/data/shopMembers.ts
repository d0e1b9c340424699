import { formatTime } from '../../src/common/time.ts'
import { getAvatarPath, type Tint } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'
import { findPersonById } from './people.ts'

/** A shop's membership programme: the design of its cards, and an optional lottery for members. */
interface MembershipScheme {
  merchant_id: number
  /** Colour style of the membership card, "1" to "7". */
  card_color: string
  lottery?: {
    open: boolean
    /** Points that a draw costs. */
    integral: number
    /** Maximum number of draws per day. */
    number: number
    /** Cells of the lottery wheel. `ids` is the cell's id. The cell with the id 1 wins nothing. */
    prizes: { ids: number; prize: string }[]
  }
}

const membershipSchemes = table('shopSchemes', (): MembershipScheme[] => [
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

/** Returns a shop's membership scheme. Shops without their own scheme have a default card design and no lottery. */
export const getMembershipScheme = (merchantId: unknown): MembershipScheme =>
  membershipSchemes.find(({ merchant_id }) => merchant_id === Number(merchantId)) ?? {
    merchant_id: Number(merchantId),
    card_color: '5',
  }

interface ShopMember {
  id: number
  merchant_id: number
  /** 0 if the member no longer has an account. */
  user_id: number
  member_name: string
  /** Private note of the merchant, such as a nickname. */
  member_remarks: string
  image: string
  /** Format: 1990-05-07. */
  birthday: string
  points: number
  /** Amount spent at the shop this month, in cents. */
  monthCents: number
  /** Total amount spent at the shop, in cents. */
  cents: number
  /** How the customer became a member, as display text. */
  form: string
}

/** Returns the birthday of a sample member who was born in 1988 and turns a year older in `daysFromNow` days. */
function createSampleUpcomingBirthday(daysFromNow: number) {
  const nextBirthday = hoursAgo(-24 * daysFromNow)
  return `1988-${formatTime(nextBirthday, 'MM-DD')}`
}

const membersWithoutAccount: [name: string, drawing: string, tint: Tint, birthday: string][] = [
  ['孙桂兰', 'old-woman-light', 'amber', createSampleUpcomingBirthday(5)],
  ['钱小军', 'man-student-light', 'blue', '2001-06-12'],
  ['秦素芬', 'woman-cook-light', 'amber', '1979-03-08'],
  ['李国栋', 'man-mechanic-light', 'teal', '1983-09-30'],
  ['谢冬梅', 'woman-farmer-light', 'green', '1975-02-17'],
  ['宋阿公', 'old-man-light', 'violet', '1949-08-01'],
  ['方晓晓', 'woman-artist-light', 'red', '1996-04-22'],
]

function createSampleShopMember(
  id: number,
  merchant_id: number,
  user_id: number,
  otherFields: Partial<ShopMember> = {},
): ShopMember {
  const { user_nickname = '', image = '' } = findPersonById(user_id)?.record ?? {}
  return {
    id,
    merchant_id,
    user_id,
    member_name: user_nickname,
    member_remarks: '',
    image,
    birthday: '1985-07-16',
    points: 60,
    // Derive the amounts from the id, so that they differ between members but stay the same after a restart.
    monthCents: 3150 * (id % 5),
    cents: 48600 + 7350 * (id % 9),
    form: '扫码付款时加入',
    ...otherFields,
  }
}

export const shopMembers = table('shopMembers', (): ShopMember[] => [
  createSampleShopMember(1, 11, 101, {
    points: 130,
    birthday: createSampleUpcomingBirthday(2),
    member_remarks: '小满，爱吃新米',
  }),
  ...[12, 14, 15, 16, 17].map((shopId, index) => createSampleShopMember(2 + index, shopId, 101)),
  createSampleShopMember(11, 11, 107, { member_remarks: '三楼阿婆', form: '店员推荐加入' }),
  ...[103, 105, 108, 109].map((userId, index) => createSampleShopMember(12 + index, 11, userId)),
  ...membersWithoutAccount.map(([member_name, drawing, tint, birthday], index) =>
    createSampleShopMember(16 + index, 11, 0, { member_name, image: getAvatarPath(drawing, tint), birthday }),
  ),
])

export const findShopMembership = (userId: number, merchantId: unknown) =>
  shopMembers.find((member) => member.user_id === userId && member.merchant_id === Number(merchantId))

/**
 * Adds a payment to the total that a member has spent at a shop, and gives the member one point for each yuan. For a
 * refund, pass negative `cents`. Does nothing if the user isn't a member of the shop.
 */
export function recordMemberSpending(userId: number, merchantId: number, cents: number) {
  // Ignore buyers without an account. Their user id 0 would match members who no longer have an account.
  if (!userId) return
  const member = findShopMembership(userId, merchantId)
  if (!member) return
  member.cents = Math.max(0, member.cents + cents)
  member.monthCents = Math.max(0, member.monthCents + cents)
  member.points = Math.max(0, member.points + Math.trunc(cents / 100))
}

export const PrizeStatus = { collected: 1, notCollected: 2, expired: 3 } as const

/** A member's draw in a shop's lottery. */
interface LotteryDraw {
  id: number
  merchant_id: number
  member_id: number
  /** Time of the draw in Unix seconds. */
  time: number
  /** Id of the wheel's cell that was drawn. The cell with the id 1 wins nothing. */
  ids: number
  prize: string
  /** One of `PrizeStatus`. */
  status: number
}

export const lotteryDraws = table('shopDraws', (): LotteryDraw[] => {
  const { prizes } = getMembershipScheme(11).lottery!
  // The first cell wins nothing.
  const winningCells = prizes.slice(1)
  return Array.from({ length: 32 }, (_, index) => {
    const ageInHours = 26 + 9 * index
    // Member 1 made every second draw. Members 11 to 21 made the others.
    const memberId = index % 2 === 1 ? 1 : 11 + (index % 11)
    return {
      id: 32 - index,
      merchant_id: 11,
      member_id: memberId,
      time: hoursAgo(ageInHours),
      ...winningCells[index % winningCells.length]!,
      status: getSamplePrizeStatus(index, ageInHours),
    }
  })
})

/**
 * Returns the status of a prize in the sample data. Members have 48 hours to collect a prize. One in seven older prizes
 * has expired.
 */
function getSamplePrizeStatus(index: number, ageInHours: number) {
  if (ageInHours < 48) return PrizeStatus.notCollected
  const hasExpired = index % 7 === 3
  return hasExpired ? PrizeStatus.expired : PrizeStatus.collected
}
