import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId } from '../../tables.ts'
import { addresses, findAddress } from '../../data/addresses.ts'
import { getOrdersSoldBy } from '../../data/orders.ts'
import { findShopByOwner } from '../../data/shops.ts'

const fieldNames = ['nickname', 'phone', 'address', 'detailed_address', 'lng', 'lat', 'area'] as const
/** What a request says of an address; what it leaves out stays as it was. */
const told = (fields: Fields) =>
  Object.fromEntries(fieldNames.filter((name) => fields[name] !== undefined).map((name) => [name, fields[name]]))

/** Delivery addresses, the default one first. */
export const addressArea: Area = {
  user: {
    getAddressList: requireLogin(({ id, type }, { me }) => {
      const own = addresses.filter((one) => one.user_id === me.id && (!type || one.type === Number(type)))
      if (!id) return ok(own)
      // A shop may see where it sends what it has sold.
      const sale = getOrdersSoldBy(findShopByOwner(me.id)).find(({ order_address }) => order_address === Number(id))
      const one = findAddress(me.id, id) ?? (sale && findAddress(sale.user_id, id))
      return one ? ok(one) : refuse('没有找到地址')
    }),
    edit_address: requireLogin((fields, { me }) => {
      if (!fields.id) {
        const type = Number(fields.type) === 1 ? 1 : 2
        addresses.push({ ...told(fields), type, id: nextId(addresses), user_id: me.id })
        return ok(null, '添加成功')
      }
      const one = findAddress(me.id, fields.id)
      if (!one) return refuse('没有找到地址')
      Object.assign(one, told(fields))
      return ok(null, '修改成功')
    }),
    del_address: requireLogin(({ id }, { me }) => {
      const one = findAddress(me.id, id)
      if (!one) return refuse('没有找到地址')
      addresses.splice(addresses.indexOf(one), 1)
      return ok(null, '删除成功')
    }),
  },
}
