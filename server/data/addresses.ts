/*
 * Supplies the sample users' saved addresses and the lookup by owner. The rows live in one shared
 * table, each tied to a user through `user_id`, and a user can have several. `findAddress` reads
 * that same table, so it also sees rows added later.
 */
import type { AddressRecord } from '../../src/records/place.ts'
import { table } from '../tables.ts'

interface Address extends AddressRecord {
  id: number
  user_id: number
}

/**
 * Rows of type 1 carry `lng` and `lat`, while rows of type 2 leave them out. The compact rows at
 * the end get their IDs from their position: index 0 becomes 41 and index 2 becomes 43, so append
 * new ones last to keep existing IDs stable.
 */
export const addresses = table('addresses', (): Address[] => [
  {
    id: 1,
    user_id: 101,
    nickname: '林小满',
    phone: '13800000001',
    type: 1,
    address: '青禾县桑溪镇槐花巷12/3号',
    detailed_address: '1号楼301',
    lng: 106.5571,
    lat: 29.5492,
    area: '槐花巷小区',
  },
  {
    id: 2,
    user_id: 101,
    nickname: '林小满',
    phone: '13800000001',
    type: 2,
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '镇中学传达室',
  },
  {
    id: 3,
    user_id: 108,
    nickname: '何老师',
    phone: '13800000008',
    type: 1,
    address: '青禾县桑溪镇',
    detailed_address: '书院街 8 号教师楼',
    lng: 106.5533,
    lat: 29.5461,
    area: '书院里',
  },
  {
    id: 4,
    user_id: 106,
    nickname: '小田',
    phone: '13800000006',
    type: 2,
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '槐树街 31 号',
  },
  {
    id: 5,
    user_id: 107,
    nickname: '陈阿婆',
    phone: '13800000007',
    type: 1,
    address: '青禾县桑溪镇',
    detailed_address: '槐树街 7 号一楼',
    lng: 106.5564,
    lat: 29.5486,
  },
  {
    id: 6,
    user_id: 108,
    nickname: '何老师',
    phone: '13800000008',
    type: 1,
    address: '青禾县石桥镇',
    detailed_address: '桥头小学传达室',
    lng: 106.5682,
    lat: 29.5335,
  },
  {
    id: 7,
    user_id: 119,
    nickname: '阿卜杜拉·买买提',
    phone: '13800000019',
    type: 2,
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '槐树街 9 号馕坊',
  },
  {
    id: 21,
    user_id: 103,
    nickname: '吴春生',
    phone: '13800000003',
    type: 2,
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '南坡 6 组牛场大门',
  },
  {
    id: 22,
    user_id: 103,
    nickname: '田有根',
    phone: '13800000014',
    type: 2,
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '农资街 6 号后院仓库',
  },
  ...[
    [105, '许木匠', '13800000005', '木器巷 3 号'],
    [122, '林小满', '13800000001', '槐树街 12 号'],
    [123, '梁永和', '13800000023', '物流园 2 号楼'],
  ].map(([userId, nickname, phone, detailed_address], index) => ({
    id: 41 + index,
    user_id: Number(userId),
    type: 2,
    address: '重庆市/重庆市/青禾县/石桥镇',
    nickname: String(nickname),
    phone: String(phone),
    detailed_address: String(detailed_address),
  })),
])

/**
 * Matches on the owner as well as the ID, so a user can't reach someone else's address: user 101
 * asking for '3' gets undefined, because that row belongs to 108. `Number` accepts IDs sent as
 * text, and a missing ID becomes NaN, which equals nothing.
 */
export const findAddress = (userId: number, addressId: unknown) =>
  addresses.find((address) => address.id === Number(addressId) && address.user_id === userId)
