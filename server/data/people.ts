import { toYuan } from '../../src/common/money.ts'
import type { UserRecord } from '../../src/records/user.ts'
import { nextId, table } from '../tables.ts'
import { getAvatarPath } from '../pictures/paths.ts'

/** An inhabitant with an account. What the app sees of him is `record`, through `userRecord`. */
export interface Person {
  id: number
  mobile: string
  password: string
  /** Empty when none is set. */
  payPassword: string
  cents: number
  record: UserRecord
}

const person = (
  id: number,
  user_nickname: string,
  mobile: string,
  picture: string,
  cents: number,
  record: UserRecord = {},
): Person => ({
  id,
  mobile,
  password: 'qinghe123',
  payPassword: '123456',
  cents,
  record: {
    user_nickname,
    image: picture,
    sex: 0,
    openid: '',
    wx_name: '',
    is_sj: 0,
    vip: 0,
    isWholesale: 0,
    ...record,
  },
})

export const people = table('people', () => [
  // Buys, chats, has a bit of everything.
  person(101, '林小满', '13800000001', getAvatarPath('woman-light', 'pink'), 128650, { sex: 2, vip: 1 }),
  // Owns the shop 老槐树粮油铺.
  person(102, '周德海', '13800000002', getAvatarPath('old-man-light', 'sand'), 962000, {
    sex: 1,
    openid: 'wx-laohuaishu',
    wx_name: '老周粮油',
  }),
  // Keeps cattle in 桑溪镇.
  person(103, '吴春生', '13800000003', getAvatarPath('man-farmer-light', 'green'), 356000, { sex: 1 }),
  // Drives freight.
  person(104, '赵大勇', '13800000004', getAvatarPath('man-light', 'blue'), 87520, { sex: 1, is_sj: 2 }),
  // Makes and sells doors.
  person(105, '许木匠', '13800000005', getAvatarPath('man-mechanic-light', 'amber'), 1520000, {
    sex: 1,
    isWholesale: 1,
    supervise_balance: '3200.00',
  }),
  // New here: no nickname and no payment password, but money to begin with.
  { ...person(106, '', '13800000006', '', 20000), payPassword: '' },
  // Still has a password of digits only, which the app asks to change.
  {
    ...person(107, '陈阿婆', '13800000007', getAvatarPath('old-woman-light', 'violet'), 5200, { sex: 2 }),
    password: '888888',
  },
  // Owns the shop 桑溪早点铺.
  person(109, '罗四妹', '13800000009', getAvatarPath('woman-cook-light', 'red'), 238000, { sex: 2 }),
  // Owns the supermarket 万家大超市, which pays the city's vouchers out.
  person(110, '万国兴', '13800000010', getAvatarPath('man-office-worker-light', 'teal'), 684000, { sex: 1 }),
  // Owns 桑溪年猪社, whose trade has a back office of its own.
  person(111, '郑年丰', '13800000011', getAvatarPath('man-farmer-light', 'pink'), 318000, { sex: 1 }),
  // Looks after the cattle of 吴春生.
  person(112, '苏半夏', '13800000012', getAvatarPath('woman-health-worker-light', 'teal'), 68000, { sex: 2 }),
  // Has a farm of his own, is its vet as well, and carries cattle.
  person(113, '孟远山', '13800000013', getAvatarPath('man-farmer-light', 'amber'), 415000, { sex: 1 }),
  // Feeds the cattle of 吴春生.
  person(114, '田有根', '13800000014', getAvatarPath('old-man-light', 'green'), 23000, { sex: 1 }),
  // Owns 放心家政.
  person(115, '秦巧云', '13800000015', getAvatarPath('woman-light', 'blue'), 186000, { sex: 2 }),
  // Runs 桑溪长者食堂.
  person(116, '向春兰', '13800000016', getAvatarPath('woman-cook-light', 'teal'), 74000, { sex: 2 }),
  // Slaughters cattle.
  person(117, '卢大海', '13800000017', getAvatarPath('man-light', 'red'), 264000, { sex: 1 }),
  // Cuts the beef.
  person(118, '韩玉琴', '13800000018', getAvatarPath('woman-light', 'sand'), 352000, { sex: 2 }),
  // Runs 桑溪木门厂.
  person(121, '沈国梁', '13800000021', getAvatarPath('old-man-light', 'blue'), 286000, { sex: 1 }),
  // Sells its doors to people who have no shop.
  person(122, '陆平', '13800000022', getAvatarPath('woman-office-worker-light', 'sand'), 46000, { sex: 2 }),
  // Buys from all suppliers at once, for dealers.
  person(123, '梁永和', '13800000023', getAvatarPath('man-office-worker-light', 'violet'), 4860000, { sex: 1 }),
  // Repairs doors and windows.
  person(124, '石磊', '13800000024', getAvatarPath('man-mechanic-light', 'teal'), 96000, { sex: 1 }),
  // Sees patients at 桑溪镇卫生院.
  person(125, '何青萍', '13800000025', getAvatarPath('woman-health-worker-light', 'green'), 82000, { sex: 2 }),
  // Look for a partner, and chat under the names they have there.
  ...(
    [
      [131, '程雨桐', 'woman-artist-light', 'violet', 2],
      [132, '杜若曦', 'woman-singer-light', 'pink', 2],
      [133, '唐知夏', 'woman-student-light', 'blue', 2],
      [134, '黎晓棠', 'woman-red-hair-light', 'amber', 2],
      [135, '方远', 'man-pilot-light', 'blue', 1],
      [136, '顾南风', 'man-technologist-light', 'teal', 1],
      [137, '江一帆', 'man-curly-hair-light', 'green', 1],
      [138, '秦朗', 'man-firefighter-light', 'red', 1],
    ] as const
  ).map(([id, name, drawing, tint, sex]) =>
    person(id, name, `138000000${id - 100}`, getAvatarPath(drawing, tint), 8600, { sex }),
  ),
  person(108, '何老师', '13800000008', getAvatarPath('woman-teacher-light', 'teal'), 45000, { sex: 2 }),
])

export const findPersonById = (id: unknown) => people.find((person) => person.id === Number(id))
/** Who has closed his account has no number any more, and isn't found by it. */
export const findPersonByMobile = (mobile: unknown) =>
  people.find((person) => person.mobile && person.mobile === String(mobile))

/** What a person sees of himself. */
export const toUserRecord = ({ id, mobile, cents, payPassword, record }: Person): UserRecord => ({
  ...record,
  id,
  mobile,
  balance: toYuan(cents),
  pay_password: payPassword ? 1 : 0,
})

/** What others see of him. */
export const toPublicRecord = ({ id, mobile, record }: Person): UserRecord => ({
  id,
  mobile,
  user_nickname: record.user_nickname,
  image: record.image,
  sex: record.sex,
})

/** Who takes part by his phone number gets an account with it; the app tells him its password. */
const firstPassword = process.env.VITE_FIRST_PASSWORD ?? 'qinghe123'
export function findOrCreatePerson(mobile: string): Person {
  const known = findPersonByMobile(mobile)
  if (known) return known
  const record = { user_nickname: '', image: '', sex: 0, is_sj: 0, vip: 0, isWholesale: 0 }
  const me = { id: nextId(people), mobile, password: firstPassword, payPassword: '', cents: 0, record }
  people.push(me)
  return me
}
