/*
 * Lets users list, add, edit and delete their delivery addresses. Lookups go through findAddress
 * with the user's own ID, so another user's address is reported as not found. The one exception is
 * reading: a merchant can also open the address of an order sold by their shop.
 */
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { addresses, findAddress } from '../../data/addresses.ts'
import { getOrdersSoldBy } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopByOwner } from '../../data/shops.ts'
import { nextId } from '../../tables.ts'

/**
 * The type, the ID and the owner are left out, so a request can't overwrite them through these
 * fields.
 */
const editableFields = ['nickname', 'phone', 'address', 'detailed_address', 'lng', 'lat', 'area'] as const
/** Returns the editable address fields of a request. Omits missing fields, so that an update leaves them unchanged. */
function pickEditableAddressFields(fields: Fields) {
  // Only undefined counts as missing, so an empty value still clears a field.
  const sentFields = editableFields.filter((name) => fields[name] !== undefined)
  return Object.fromEntries(sentFields.map((name) => [name, fields[name]]))
}

/** Finds the delivery address of an order that the merchant has received. Merchants can't see any other addresses. */
function findBuyerAddressForMerchant(merchant: Person, addressId: unknown) {
  const soldOrders = getOrdersSoldBy(findShopByOwner(merchant.id))
  const order = soldOrders.find(({ order_address }) => order_address === Number(addressId))
  // The address is looked up under the buyer's ID, since it belongs to them and not to the
  // merchant.
  return order && findAddress(order.user_id, addressId)
}

export const addressArea: Area = {
  user: {
    getAddressList: requireLogin(({ id, type }, { me }) => {
      if (!id) return ok(addresses.filter((row) => row.user_id === me.id && (!type || row.type === Number(type))))
      const address = findAddress(me.id, id) ?? findBuyerAddressForMerchant(me, id)
      return address ? ok(address) : refuse('没有找到地址')
    }),
    edit_address: requireLogin((fields, { me }) => {
      if (!fields.id) {
        // Type 1 is kept, and anything else, including a missing type, becomes 2. Editing never
        // changes the type.
        const type = Number(fields.type) === 1 ? 1 : 2
        addresses.push({ ...pickEditableAddressFields(fields), type, id: nextId(), user_id: me.id })
        return ok(null, '添加成功')
      }
      const address = findAddress(me.id, fields.id)
      if (!address) return refuse('没有找到地址')
      Object.assign(address, pickEditableAddressFields(fields))
      return ok(null, '修改成功')
    }),
    del_address: requireLogin(({ id }, { me }) => {
      const address = findAddress(me.id, id)
      if (!address) return refuse('没有找到地址')
      // This relies on findAddress returning the stored object itself. For a copy, indexOf would
      // give -1 and splice would remove the last address.
      addresses.splice(addresses.indexOf(address), 1)
      return ok(null, '删除成功')
    }),
  },
}
