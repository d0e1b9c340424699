import { api, type Reply } from '@/api'
import { textOf } from '@/common/given'
import type { Freights, MallGoodsLine } from '@/records/mall'
import type { AddressRecord } from '@/records/place'

export const isSupplied = ({ type }: MallGoodsLine) => Number(type) === 1

/** What suppliers are to send: which of their goods, and how many. */
export const wantedOf = (lines: MallGoodsLine[]) =>
  lines.filter(isSupplied).map(({ sku, num }) => ({ sku, number: num }))

/** The suppliers can't send these goods there. */
export const notSent = 10002

/** Asks the suppliers whether they send their goods to an address, and for what freight: some amounts in cents. */
export async function askSuppliers(lines: MallGoodsLine[], to: AddressRecord): Promise<Reply<Freights | null>> {
  const [province, city, area, street] = textOf(to.address).split('/')
  const { data, msg } = await api.third_goods.doGetOrderDetail({
    sku: wantedOf(lines),
    consignee: to.nickname,
    phone: to.phone,
    province,
    city,
    area,
    street,
    description: to.detailed_address,
  })
  return data ?? { code: 0, msg, data }
}
