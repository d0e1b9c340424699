import type { BeefTrace } from '../../../src/areas/farm/reports/report.ts'
import { timeP } from '../../../src/common/time.ts'
import { ok, refuse, signedIn, type Area } from '../../area.ts'
import { hoursAgo } from '../../kept.ts'
import { animalByChip } from '../../town/farm.ts'
import {
  cuttingPlant,
  farmOfChip,
  labels,
  lineOf,
  orders,
  slaughtered,
  slaughterhouse,
  type Line,
} from '../../town/meatWorks.ts'
import type { Person } from '../../town/people.ts'

const time = (seconds: unknown) => timeP(Number(seconds) || 0)
const carrier = {
  merchant_name: '石桥牲畜运输队',
  merchant_phone: '13900000051',
  merchant_address: '青禾县石桥镇物流园 5 号',
}

/** All that is the same for packs and patties; several animals have come in one lorry. */
function traceOf(me: Person, label: (typeof labels)[number], line: Line): BeefTrace {
  const slaughter = orders.find(
    (one) => one.type === slaughtered && one.detail.some(({ niu_xinpian }) => niu_xinpian === line.niu_xinpian),
  )
  const [from, to] = [farmOfChip(line.niu_xinpian), slaughterhouse()]
  return {
    order_id: label.order,
    code_num: String(label.id),
    user: { user_nickname: me.record.user_nickname, mobile: me.mobile },
    fenge_order: orders.find(({ id }) => id === label.order),
    fenge_merinfo: cuttingPlant(),
    tuzai_order: slaughter && { ...slaughter, detail: lineOf(line.niu_xinpian, slaughtered) },
    tuzai_merinfo: to,
    wuliu_order: {
      order_number: 'WL202612150031',
      merchant_name: from.merchant_name,
      merchant_user_phone: from.merchant_phone,
      send_address: from.merchant_address,
      get_user_name: to.merchant_name,
      get_user_phone: to.merchant_phone,
      get_user_address: to.merchant_address,
      wuliu_mer_name: carrier.merchant_name,
      sj_info: { phone: '13800000004', car_num: '渝A·6Q218' },
      get_time: time(hoursAgo(192)),
      jyhgz_jigou: '桑溪镇畜牧兽医站',
      jyhgz_num: 'DJ51026098',
      jyhgz_result: '合格',
      jyhgz_time: time(hoursAgo(200)).slice(0, 10),
    },
    wuliu_merinfo: carrier,
  }
}

const labelOf = (id: unknown, patty: boolean) =>
  labels.find((label) => label.id === Number(id) && label.patty === patty)

/** Where beef comes from, for whoever scans the label on it. */
export const beefReportArea: Area = {
  door: {
    niuCodeInfo: signedIn(({ id }, { me }) => {
      const label = labelOf(id, false)
      if (!label) return refuse('没有找到这个牛肉码')
      const line = orders.find((one) => one.id === label.order)?.detail.find((one) => one.id === label.line)
      if (!line) return ok({ order_id: 0 })
      const { toInfo, fromInfo, from_merchant, unit_price, ...animal } = animalByChip(line.niu_xinpian)!
      return ok({
        ...traceOf(me, label, line),
        niu_xinpian: line.niu_xinpian,
        goodInfo: {
          ...animal,
          create_time: time(animal.create_time),
          this_jyjc_result: lineOf(line.niu_xinpian, slaughtered)?.this_jyjc_result ?? '',
          niu_jyjc_jigou: '国内权威基因检测中心（QH-JY-2026-017）',
          niu_jyjc_num: `QHJY25${animal.id}`,
          niu_jyjc_result: '已存入基因库',
          niu_jyjc_time: time(animal.up_time).slice(0, 10),
          chulan: toInfo && { create_at: toInfo.create_at, weight: toInfo.weight },
          scalea: '97',
          scaleb: '92',
          scalec: '64',
          scaled: 0,
        },
        goodMerinfo: farmOfChip(line.niu_xinpian),
      })
    }),
    niuCodeInfobing: signedIn(({ id }, { me }) => {
      const label = labelOf(id, true)
      if (!label) return refuse('没有找到这个牛肉饼码')
      const order = orders.find((one) => one.id === label.order)
      if (!order) return ok({ order_id: 0 })
      return ok({
        ...traceOf(me, label, order.detail[0]!),
        niu_info: order.detail.map(({ niu_xinpian }) => ({ niu_xinpian })),
      })
    }),
  },
}
