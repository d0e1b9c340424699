import type { BeefTrace } from '../../../src/areas/farm/reports/report.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { findAnimalByChip, animals } from '../../data/farm.ts'
import {
  cuttingPlant,
  farmOfChip,
  labels,
  lineOf,
  orders,
  slaughtered,
  slaughterhouse,
  type Line,
  type Order,
} from '../../data/meatWorks.ts'
import type { Person } from '../../data/people.ts'
import { completenessOf } from './archives.ts'

const time = (seconds: unknown) => formatTime(Number(seconds) || 0)
const carrier = {
  merchant_name: '石桥牲畜运输队',
  merchant_phone: '13900000051',
  merchant_address: '青禾县石桥镇物流园 5 号',
}

/** Forms name a good result before there is a certificate; the label doesn't. */
function certified(order: Order): Order {
  const missing = (['img', 'img_a', 'img_b', 'img_c'] as const).filter((paper) => !order[paper]?.replaceAll('|', ''))
  return { ...order, ...Object.fromEntries(missing.map((paper) => [`${paper}_result`, ''])) }
}

/** The lorry came after the animal was sold, and just before it was slaughtered. */
function arrival(chip: string, slaughter: Order | undefined) {
  const begun = slaughter?.create_at ?? ''
  const before = formatTime(new Date(begun || 0).getTime() / 1000 - 2 * 3600)
  const sold = animals.filter((one) => one.xinpian_num === chip).map(({ toInfo }) => toInfo?.create_at ?? '')
  // Being slaughtered has taken it from its last farm, too.
  return [before, ...sold.filter((time) => time <= begun)].toSorted().at(-1)!
}

/** All that is the same for packs and patties; several animals have come in one lorry. */
function traceOf(me: Person, label: (typeof labels)[number], line: Line): BeefTrace {
  const slaughter = orders.find(
    (one) => one.type === slaughtered && one.detail.some(({ niu_xinpian }) => niu_xinpian === line.niu_xinpian),
  )
  const [from, to] = [farmOfChip(line.niu_xinpian), slaughterhouse()]
  const cutting = orders.find(({ id }) => id === label.order)
  const papers = slaughter && certified(slaughter)
  const arrived = arrival(line.niu_xinpian, slaughter)
  return {
    order_id: label.order,
    code_num: String(label.id),
    user: { user_nickname: me.record.user_nickname, mobile: me.mobile },
    fenge_order: cutting && certified(cutting),
    fenge_merinfo: cuttingPlant(),
    tuzai_order: papers && { ...papers, detail: lineOf(line.niu_xinpian, slaughtered) },
    tuzai_merinfo: to,
    wuliu_order: {
      order_number: `WL${arrived.slice(0, 10).replaceAll('-', '')}0031`,
      merchant_name: from.merchant_name,
      merchant_user_phone: from.merchant_phone,
      send_address: from.merchant_address,
      get_user_name: to.merchant_name,
      get_user_phone: to.merchant_phone,
      get_user_address: to.merchant_address,
      wuliu_mer_name: carrier.merchant_name,
      sj_info: { phone: '13800000004', car_num: '渝A·6Q218' },
      get_time: arrived,
      // It travels with the animals, and stays with who slaughters them.
      jyhgz_jigou: papers?.img_jigou_name,
      jyhgz_num: papers?.img_num,
      jyhgz_result: papers?.img_result,
      jyhgz_time: papers?.img_time,
    },
    wuliu_merinfo: carrier,
  }
}

const labelOf = (id: unknown, patty: boolean) =>
  labels.find((label) => label.id === Number(id) && label.patty === patty)

/** Where beef comes from, for whoever scans the label on it. */
export const beefReportArea: Area = {
  door: {
    niuCodeInfo: requireLogin(({ id }, { me }) => {
      const label = labelOf(id, false)
      if (!label) return refuse('没有找到这个牛肉码')
      const line = orders.find((one) => one.id === label.order)?.detail.find((one) => one.id === label.line)
      if (!line) return ok({ order_id: 0 })
      const { toInfo, fromInfo, from_merchant, unit_price, ...animal } = findAnimalByChip(line.niu_xinpian)!
      return ok({
        ...traceOf(me, label, line),
        niu_xinpian: line.niu_xinpian,
        goodInfo: {
          ...animal,
          create_time: time(animal.create_time),
          this_jyjc_result: lineOf(line.niu_xinpian, slaughtered)?.this_jyjc_result ?? '',
          chulan: toInfo && { create_at: toInfo.create_at, weight: toInfo.weight },
          ...completenessOf(animal),
        },
        goodMerinfo: farmOfChip(line.niu_xinpian),
      })
    }),
    niuCodeInfobing: requireLogin(({ id }, { me }) => {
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
