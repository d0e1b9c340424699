import type { DriverOrder } from '../../../src/areas/doors/waybills/driverOrder.ts'
import { DoorState } from '../../../src/records/doorState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { doorOrders, type StoredDoorOrder } from '../../data/doorOrders.ts'
import type { Person } from '../../data/people.ts'
import { getOrderLines, toOrderListRecord, simulateOrderProgress } from './orders.ts'
import { isStaffOfSupplier } from './people.ts'

/** Whether the buyer has received an order. Reserved doors have a separate status while they are on their way. */
const isOrderDelivered = ({ status, order_type }: StoredDoorOrder) => {
  const statusDuringDelivery = order_type === OrderKind.doorsReserved ? DoorState.reservedSent : DoorState.sent
  return status > statusDuringDelivery
}

/** Returns the shipped orders of the suppliers that a driver works for. */
const getDriverOrders = (driver: Person) =>
  doorOrders
    .map(simulateOrderProgress)
    .filter((order) => isStaffOfSupplier(driver.id, 'drivers', order.shop))
    .filter(({ status }) => status >= DoorState.sent && status <= DoorState.finished)

const pickupPoints = [
  {
    id: 1,
    name: '秦师傅',
    mobile: '13900000051',
    address: '青禾县石桥镇物流园 6 号库',
    longitude: 106.561,
    latitude: 29.571,
  },
  {
    id: 2,
    name: '罗大姐',
    mobile: '13900000052',
    address: '青禾县桑溪镇粮站门口',
    longitude: 106.538,
    latitude: 29.552,
  },
  { id: 3, name: '门卫室', mobile: '', address: '青禾县南坡村村委会', longitude: 106.529, latitude: 29.578 },
]

/** API methods for the door suppliers' drivers, and for the pickup points where dealers can collect their doors. */
export const doorWaybillArea: Area = {
  door: {
    chOrderList: requireLogin(({ order_number, type, pageNum }, { me }) => {
      const [allTab, deliveredTab] = [0, 2]
      const tab = Number(type) || allTab
      const isInTab = (order: StoredDoorOrder) => {
        if (tab === allTab) return true
        return tab === deliveredTab ? isOrderDelivered(order) : !isOrderDelivered(order)
      }
      const searchText = String(order_number ?? '').trim()
      const matchesSearch = (order: StoredDoorOrder) =>
        [order.order_number, order.address_data.phone].some((text) => String(text).includes(searchText))

      const orders = getDriverOrders(me)
        .filter((order) => isInTab(order) && matchesSearch(order))
        .toSorted((first, second) => Number(second.create_time) - Number(first.create_time))
      return ok({
        // The app expects the same field names as for requests here, but the order's own id and status.
        list: paginate(orders, pageNum).map((order) => ({
          ...toOrderListRecord(order, 'request'),
          id: order.id,
          status: order.status,
        })),
      })
    }),
    chOrderDetail: requireLogin(({ id }, { me }) => {
      const storedOrder = getDriverOrders(me).find((order) => order.id === Number(id))
      if (!storedOrder) return refuse('没有找到这个订单')
      const { merchant_name, googInfo, address_data, order_message_img, ...order } = toOrderListRecord(
        storedOrder,
        'order',
      )
      const driverOrder: DriverOrder = {
        ...order,
        merchantInfo: { merchant_name },
        userAddress: storedOrder.address_data,
        order_message_img: (order_message_img ?? []).join('|'),
        normList: getOrderLines(storedOrder).map(({ picture, ...line }) => ({ ...line, good_img_thumbnail: picture })),
      }
      return ok(driverOrder)
    }),
  },
  cattel: { niuAddressList: () => ok(pickupPoints) },
}
