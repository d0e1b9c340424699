import type { BeefTrace } from '../../../src/areas/farm/reports/beefReport.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { findAnimalByChip, animals } from '../../data/farm.ts'
import {
  findBeefLabel,
  findAnimalInOrders,
  getCuttingPlantContact,
  getFarmContactByChip,
  getSlaughterhouseContact,
  MeatOrderType,
  meatOrders,
  type BeefLabel,
  type StoredOrderAnimal,
  type StoredMeatOrder,
} from '../../data/meatPlants.ts'
import type { Person } from '../../data/people.ts'
import { getSampleFeedingCompleteness } from './archives.ts'

const carrier = {
  merchant_name: '石桥牲畜运输队',
  merchant_phone: '13900000051',
  merchant_address: '青禾县石桥镇物流园 5 号',
}

/**
 * Clears the results of certificates that haven't been uploaded yet. The form for new orders prefills every result with
 * "合格" (passed), so a report would otherwise show tests that never took place.
 */
function clearResultsWithoutCertificate(order: StoredMeatOrder): StoredMeatOrder {
  const certificates = ['img', 'img_a', 'img_b', 'img_c'] as const
  // Without pictures, a certificate's field is empty or only contains separators.
  const missingCertificates = certificates.filter((name) => !order[name]?.replaceAll('|', ''))
  const emptyResults = Object.fromEntries(missingCertificates.map((name) => [`${name}_result`, '']))
  return { ...order, ...emptyResults }
}

/**
 * Returns when an animal arrived at the slaughterhouse. The sample data doesn't contain this time, so assume two hours
 * before the slaughter order was created, but not before the animal was sold.
 */
function getArrivalTime(chip: string, slaughterOrder: StoredMeatOrder | undefined) {
  const slaughterTime = slaughterOrder?.create_at ?? ''
  const slaughterTimeInSeconds = new Date(slaughterTime || 0).getTime() / 1000
  const twoHoursEarlier = formatTime(slaughterTimeInSeconds - 2 * 3600)
  const farmRecords = animals.filter(({ xinpian_num }) => xinpian_num === chip)
  const saleTimes = farmRecords.map(({ toInfo }) => toInfo?.create_at ?? '')
  // Ignore the sale to the slaughterhouse, which is only recorded after the slaughter.
  const earlierSaleTimes = saleTimes.filter((saleTime) => saleTime <= slaughterTime)
  // The formatted times start with the year, so sorting them as text puts the latest one last.
  const sortedTimes = [twoHoursEarlier, ...earlierSaleTimes].toSorted()
  return sortedTimes.at(-1)!
}

/**
 * Returns the data that all beef reports contain. For a patty with beef from several animals, pass any of the animals,
 * because they were all transported together.
 */
function getBeefTrace(me: Person, label: BeefLabel, { niu_xinpian: chip }: StoredOrderAnimal): BeefTrace {
  const slaughterOrder = meatOrders.find(
    ({ type, detail }) => type === MeatOrderType.slaughter && detail.some(({ niu_xinpian }) => niu_xinpian === chip),
  )
  const slaughterOrderInReport = slaughterOrder && clearResultsWithoutCertificate(slaughterOrder)
  const cuttingOrder = meatOrders.find(({ id }) => id === label.orderId)
  const farm = getFarmContactByChip(chip)
  const slaughterhouse = getSlaughterhouseContact()
  const arrivalTime = getArrivalTime(chip, slaughterOrder)
  return {
    order_id: label.orderId,
    code_num: String(label.id),
    user: { user_nickname: me.record.user_nickname, mobile: me.mobile },
    fenge_order: cuttingOrder && clearResultsWithoutCertificate(cuttingOrder),
    fenge_merinfo: getCuttingPlantContact(),
    tuzai_order: slaughterOrderInReport && {
      ...slaughterOrderInReport,
      detail: findAnimalInOrders(chip, MeatOrderType.slaughter),
    },
    tuzai_merinfo: slaughterhouse,
    wuliu_order: {
      order_number: `WL${arrivalTime.slice(0, 10).replaceAll('-', '')}0031`,
      merchant_name: farm.merchant_name,
      merchant_user_phone: farm.merchant_phone,
      send_address: farm.merchant_address,
      get_user_name: slaughterhouse.merchant_name,
      get_user_phone: slaughterhouse.merchant_phone,
      get_user_address: slaughterhouse.merchant_address,
      wuliu_mer_name: carrier.merchant_name,
      sj_info: { phone: '13800000004', car_num: '渝A·6Q218' },
      get_time: arrivalTime,
      // The animals travel with their quarantine certificate, which the slaughterhouse then adds to its order as `img`.
      jyhgz_jigou: slaughterOrderInReport?.img_jigou_name,
      jyhgz_num: slaughterOrderInReport?.img_num,
      jyhgz_result: slaughterOrderInReport?.img_result,
      jyhgz_time: slaughterOrderInReport?.img_time,
    },
    wuliu_merinfo: carrier,
  }
}

/** API methods for reports about the origin of beef. Consumers open a report by scanning the beef's label. */
export const beefReportArea: Area = {
  door: {
    niuCodeInfo: requireLogin(({ id }, { me }) => {
      const label = findBeefLabel(id, 'pack')
      if (!label) return refuse('没有找到这个牛肉码')
      const cuttingOrder = meatOrders.find((order) => order.id === label.orderId)
      const orderAnimal = cuttingOrder?.detail.find((animal) => animal.id === label.orderAnimalId)
      if (!orderAnimal) return ok({ order_id: 0 })
      const chip = orderAnimal.niu_xinpian
      const { toInfo, fromInfo, from_merchant, unit_price, ...animal } = findAnimalByChip(chip)!
      return ok({
        ...getBeefTrace(me, label, orderAnimal),
        niu_xinpian: chip,
        goodInfo: {
          ...animal,
          create_time: formatTime(Number(animal.create_time) || 0),
          this_jyjc_result: findAnimalInOrders(chip, MeatOrderType.slaughter)?.this_jyjc_result ?? '',
          chulan: toInfo && { create_at: toInfo.create_at, weight: toInfo.weight },
          ...getSampleFeedingCompleteness(animal),
        },
        goodMerinfo: getFarmContactByChip(chip),
      })
    }),
    niuCodeInfobing: requireLogin(({ id }, { me }) => {
      const label = findBeefLabel(id, 'patty')
      if (!label) return refuse('没有找到这个牛肉饼码')
      const cuttingOrder = meatOrders.find((order) => order.id === label.orderId)
      if (!cuttingOrder) return ok({ order_id: 0 })
      return ok({
        ...getBeefTrace(me, label, cuttingOrder.detail[0]!),
        niu_info: cuttingOrder.detail.map(({ niu_xinpian }) => ({ niu_xinpian })),
      })
    }),
  },
}
