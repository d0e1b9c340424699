import { toYuan } from '../../src/common/money.ts'
import type { UserRecord } from '../../src/records/user.ts'
import { getAvatarPath } from '../pictures/paths.ts'
import { nextId, table } from '../tables.ts'

/** A user account as the server stores it. Contains passwords, so never send it to the app without converting it. */
export interface Person {
  id: number
  mobile: string
  password: string
  /** Payment password, or an empty string if the user hasn't set one. */
  payPassword: string
  /** The user's balance, in cents. */
  cents: number
  /** The user's profile and settings, as the API returns them. */
  record: UserRecord
}

const createSamplePerson = (
  id: number,
  nickname: string,
  mobile: string,
  avatarPath: string,
  balanceInCents: number,
  otherFields: UserRecord = {},
): Person => ({
  id,
  mobile,
  password: 'qinghe123',
  payPassword: '123456',
  cents: balanceInCents,
  record: {
    user_nickname: nickname,
    image: avatarPath,
    sex: 0,
    openid: '',
    wx_name: '',
    is_sj: 0,
    vip: 0,
    isWholesale: 0,
    ...otherFields,
  },
})

export const people = table('people', () => [
  // A member with orders, coupons and chats.
  createSamplePerson(101, '林小满', '13800000001', getAvatarPath('woman-light', 'pink'), 128650, { sex: 2, vip: 1 }),
  // Owner of the shop 老槐树粮油铺.
  createSamplePerson(102, '周德海', '13800000002', getAvatarPath('old-man-light', 'sand'), 962000, {
    sex: 1,
    openid: 'wx-laohuaishu',
    wx_name: '老周粮油',
  }),
  // Cattle farmer in 桑溪镇.
  createSamplePerson(103, '吴春生', '13800000003', getAvatarPath('man-farmer-light', 'green'), 356000, { sex: 1 }),
  // Freight driver.
  createSamplePerson(104, '赵大勇', '13800000004', getAvatarPath('man-light', 'blue'), 87520, { sex: 1, is_sj: 2 }),
  // Joiner who makes and sells doors.
  createSamplePerson(105, '许木匠', '13800000005', getAvatarPath('man-mechanic-light', 'amber'), 1520000, {
    sex: 1,
    isWholesale: 1,
    supervise_balance: '3200.00',
  }),
  // New user without a nickname or a payment password, but with some money.
  { ...createSamplePerson(106, '', '13800000006', '', 20000), payPassword: '' },
  // User with a weak password, which consists only of digits. The app asks her to change it.
  {
    ...createSamplePerson(107, '陈阿婆', '13800000007', getAvatarPath('old-woman-light', 'violet'), 5200, { sex: 2 }),
    password: '888888',
  },
  // Owner of the breakfast shop 桑溪早点铺.
  createSamplePerson(109, '罗四妹', '13800000009', getAvatarPath('woman-cook-light', 'red'), 238000, { sex: 2 }),
  // Owner of the supermarket 万家大超市, which accepts city vouchers.
  createSamplePerson(110, '万国兴', '13800000010', getAvatarPath('man-office-worker-light', 'teal'), 684000, {
    sex: 1,
  }),
  // Owner of the pork shop 桑溪年猪社. Owners of pork shops get a different home page.
  createSamplePerson(111, '郑年丰', '13800000011', getAvatarPath('man-farmer-light', 'pink'), 318000, { sex: 1 }),
  // Vet who looks after 吴春生's cattle.
  createSamplePerson(112, '苏半夏', '13800000012', getAvatarPath('woman-health-worker-light', 'teal'), 68000, {
    sex: 2,
  }),
  // Cattle farmer who is also a vet and transports cattle.
  createSamplePerson(113, '孟远山', '13800000013', getAvatarPath('man-farmer-light', 'amber'), 415000, { sex: 1 }),
  // Feeds the cattle on 吴春生's farm.
  createSamplePerson(114, '田有根', '13800000014', getAvatarPath('old-man-light', 'green'), 23000, { sex: 1 }),
  // Owner of the housekeeping company 放心家政.
  createSamplePerson(115, '秦巧云', '13800000015', getAvatarPath('woman-light', 'blue'), 186000, { sex: 2 }),
  // Manager of the senior citizens' canteen 桑溪长者食堂.
  createSamplePerson(116, '向春兰', '13800000016', getAvatarPath('woman-cook-light', 'teal'), 74000, { sex: 2 }),
  // Runs the slaughterhouse.
  createSamplePerson(117, '卢大海', '13800000017', getAvatarPath('man-light', 'red'), 264000, { sex: 1 }),
  // Runs the cutting plant, which processes the slaughterhouse's beef.
  createSamplePerson(118, '韩玉琴', '13800000018', getAvatarPath('woman-light', 'sand'), 352000, { sex: 2 }),
  // Bakes naan bread from the flour of the shop 老槐树粮油铺, and is looking for a job.
  createSamplePerson(119, '阿卜杜拉·买买提', '13800000019', getAvatarPath('man-cook-light', 'amber'), 15800, {
    sex: 1,
  }),
  // Manager of the door factory 桑溪木门厂.
  createSamplePerson(121, '沈国梁', '13800000021', getAvatarPath('old-man-light', 'blue'), 286000, { sex: 1 }),
  // Salesperson of the door factory 桑溪木门厂 who serves private customers.
  createSamplePerson(122, '陆平', '13800000022', getAvatarPath('woman-office-worker-light', 'sand'), 46000, { sex: 2 }),
  // Owner of a trading company that buys doors from all suppliers on behalf of dealers.
  createSamplePerson(123, '梁永和', '13800000023', getAvatarPath('man-office-worker-light', 'violet'), 4860000, {
    sex: 1,
  }),
  // Owner of a company that repairs doors and windows.
  createSamplePerson(124, '石磊', '13800000024', getAvatarPath('man-mechanic-light', 'teal'), 96000, { sex: 1 }),
  // Doctor at the hospital 桑溪镇卫生院.
  createSamplePerson(125, '何青萍', '13800000025', getAvatarPath('woman-health-worker-light', 'green'), 82000, {
    sex: 2,
  }),
  // Dating members. In chats, other members see the name from the dating profile instead of this one.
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
    createSamplePerson(id, name, `138000000${id - 100}`, getAvatarPath(drawing, tint), 8600, { sex }),
  ),
  createSamplePerson(108, '何老师', '13800000008', getAvatarPath('woman-teacher-light', 'teal'), 45000, { sex: 2 }),
])

export const findPersonById = (id: unknown) => people.find((person) => person.id === Number(id))

/** Finds a user by phone number. Never finds closed accounts, whose phone number is empty. */
export function findPersonByMobile(mobile: unknown) {
  return people.find((person) => person.mobile && person.mobile === String(mobile))
}

/** Converts a stored account to the record that the API returns to its owner, including the balance. */
export const toUserRecord = ({ id, mobile, cents, payPassword, record }: Person): UserRecord => ({
  ...record,
  id,
  mobile,
  balance: toYuan(cents),
  // The app only learns whether the user has set a payment password.
  pay_password: payPassword ? 1 : 0,
})

/** Converts a stored account to the record that the API returns to other users, without private data. */
export const toPublicUserRecord = ({ id, mobile, record }: Person): UserRecord => ({
  id,
  mobile,
  user_nickname: record.user_nickname,
  image: record.image,
  sex: record.sex,
})

/** Initial password of accounts that are created from just a phone number. The app shows it to the user. */
const initialPassword = process.env.VITE_FIRST_PASSWORD ?? 'qinghe123'

/** Returns the account with this phone number. If there is none, creates an account without a nickname or avatar. */
export function findOrCreatePerson(mobile: string): Person {
  const existingPerson = findPersonByMobile(mobile)
  if (existingPerson) return existingPerson
  // The user isn't a driver (`is_sj`), a member (`vip`) or a wholesaler.
  const record = { user_nickname: '', image: '', sex: 0, is_sj: 0, vip: 0, isWholesale: 0 }
  const newPerson = { id: nextId(), mobile, password: initialPassword, payPassword: '', cents: 0, record }
  people.push(newPerson)
  return newPerson
}
