/*
 * Keeps the delivery addresses of all users in one table, and lets signed-in users list, add,
 * change and delete their own. Lookups also compare `user_id`, so someone else's address gets the
 * same refusal as an ID that doesn't exist. Adding and editing share one method, which adds if the
 * request has no `id`.
 */
import type { AddressRecord } from '../../src/records/place.ts'
import { ok, refuse, signedIn, type Area, type Fields } from '../area.ts'
import { nextId, table } from '../kept.ts'

interface Address extends AddressRecord {
  id: number
  user_id: number
}

export const addresses = table('addresses', (): Address[] => [
  {
    id: 1,
    user_id: 101,
    nickname: '林小满',
    phone: '13800000001',
    type: 1,
    address: '青禾县桑溪镇槐树街',
    detailed_address: '20 号二楼',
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
])

/**
 * Leaves out `id`, `user_id` and `type`, so a request can't give an address to another user, and
 * an edit keeps its type.
 */
const fieldNames = ['nickname', 'phone', 'address', 'detailed_address', 'lng', 'lat', 'area'] as const
/** What a request says of an address; what it leaves out stays as it was. */
const told = (fields: Fields) =>
  Object.fromEntries(fieldNames.filter((name) => fields[name] !== undefined).map((name) => [name, fields[name]]))

const communities = ['槐花巷小区', '书院里', '人民路社区', '南坡新村']

/** Delivery addresses, the default one first. */
export const addressArea: Area = {
  user: {
    getAddressList: signedIn(({ id, type }, { me }) => {
      const own = addresses.filter((one) => one.user_id === me.id && (!type || one.type === Number(type)))
      if (!id) return ok(own)
      const one = own.find((address) => address.id === Number(id))
      return one ? ok(one) : refuse('没有找到地址')
    }),
    edit_address: signedIn((fields, { me }) => {
      if (!fields.id) {
        // Both 1 and "1" give type 1. Anything else, even a missing type, becomes 2.
        const type = Number(fields.type) === 1 ? 1 : 2
        addresses.push({ ...told(fields), type, id: nextId(addresses), user_id: me.id })
        return ok(null, '添加成功')
      }
      const one = addresses.find(({ id, user_id }) => id === Number(fields.id) && user_id === me.id)
      if (!one) return refuse('没有找到地址')
      Object.assign(one, told(fields))
      return ok(null, '修改成功')
    }),
    del_address: signedIn(({ id }, { me }) => {
      const place = addresses.findIndex((one) => one.id === Number(id) && one.user_id === me.id)
      if (place < 0) return refuse('没有找到地址')
      addresses.splice(place, 1)
      return ok(null, '删除成功')
    }),
  },
  owner: {
    // IDs follow the position, so 书院里 has ID 2. A name inserted before it would change that.
    getList: () => ok(communities.map((name, index) => ({ id: index + 1, name }))),
  },
}
