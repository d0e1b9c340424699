import type { DriverOrder } from '../../../src/areas/doors/waybills/driverOrder.ts'
import { DoorState } from '../../../src/records/doorState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import type { Person } from '../../data/people.ts'
import { deals, getOrderLines, toListRecord, simulateOrderProgress, type StoredDoorOrder } from './orders.ts'
import { isStaff } from './people.ts'

const isReceived = ({ status, order_type }: StoredDoorOrder) =>
  status > (order_type === OrderKind.doorsReserved ? DoorState.reservedSent : DoorState.sent)

/** What is on its way with this driver, or was. */
const carriedBy = (me: Person) =>
  deals
    .map(simulateOrderProgress)
    .filter((one) => isStaff(me.id, 'drivers', one.shop))
    .filter(({ status }) => status >= DoorState.sent && status <= DoorState.finished)

const points = [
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

/** What drivers of the door suppliers carry, and where goods can be fetched. */
export const doorWaybillArea: Area = {
  door: {
    chOrderList: requireLogin(({ order_number, type, pageNum }, { me }) => {
      const word = String(order_number ?? '').trim()
      const found = carriedBy(me)
        .filter((one) => !Number(type) || isReceived(one) === (Number(type) === 2))
        .filter((one) => [one.order_number, one.address_data.phone].some((text) => String(text).includes(word)))
        .toSorted((one, other) => Number(other.create_time) - Number(one.create_time))
      return ok({
        list: paginate(found, pageNum).map((one) => ({
          ...toListRecord(one, 'request'),
          id: one.id,
          status: one.status,
        })),
      })
    }),
    chOrderDetail: requireLogin(({ id }, { me }) => {
      const one = carriedBy(me).find((one) => one.id === Number(id))
      if (!one) return refuse('没有找到这个订单')
      const { merchant_name, googInfo, address_data, order_message_img, ...order } = toListRecord(one, 'order')
      const found: DriverOrder = {
        ...order,
        merchantInfo: { merchant_name },
        userAddress: one.address_data,
        order_message_img: (order_message_img ?? []).join('|'),
        normList: getOrderLines(one).map(({ picture, ...line }) => ({ ...line, good_img_thumbnail: picture })),
      }
      return ok(found)
    }),
  },
  cattel: { niuAddressList: () => ok(points) },
}
