import { reactive, watch } from 'vue'
import { api, getErrorMessage } from '@/api'
import { toast } from '@/common/feedback'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { withLoading } from '@/common/withLoading'
import type { MallGoodsLine } from '@/records/mall'
import type { AddressRecord } from '@/records/place'
import { onBeforeSubmit } from '@/runtime'

export const isSupplied = ({ type }: MallGoodsLine) => Number(type) === 1

/** What suppliers are to send: which of their goods, and how many. */
export const wantedOf = (lines: MallGoodsLine[]) =>
  lines.filter(isSupplied).map(({ sku, num }) => ({ sku, number: num }))

/** The suppliers can't send these goods there. */
export const notSent = 10002

/**
 * Asks the suppliers whether they send their goods to an address, and for what freight: some amounts in cents. What they
 * say is the `data` of the answer, a reply of its own; without it the server hasn't asked them.
 */
export function askSuppliers(lines: MallGoodsLine[], to: AddressRecord) {
  const [province, city, area, street] = toText(to.address).split('/')
  return api.third_goods.doGetOrderDetail({
    sku: wantedOf(lines),
    consignee: to.nickname,
    phone: to.phone,
    province,
    city,
    area,
    street,
    description: to.detailed_address,
  })
}

/**
 * The suppliers' freight for an order, asked anew with every address and number. Whatever pays the order waits for it.
 *
 *     const freight = useFreight(lines, () => address.chosen)
 */
export function useFreight(lines: MallGoodsLine[], to: () => AddressRecord | undefined) {
  const supplied = lines.some(isSupplied)
  const freight = reactive({
    cents: 0,
    /** They have answered. */
    known: !supplied,
    /** A supplier doesn't send his goods there, or not so many. */
    refused: false,
    settle,
  })
  /** Only the latest answer counts. */
  let query = 0
  let latest: Promise<void> = Promise.resolve()

  async function ask(): Promise<void> {
    const address = to()
    if (!supplied || !address) return undefined
    const current = ++query
    Object.assign(freight, { known: false, refused: false })
    const reply = await withLoading(askSuppliers(lines, address))
    if (current !== query) return latest
    const answer = reply.data
    freight.known = Boolean(answer)
    freight.refused = Boolean(answer) && Number(answer!.code) !== 1
    // What stood there stays while nobody knows better: a card that pays for it would be taken off.
    if (answer) freight.cents = arrayOrEmpty(answer.data).reduce((sum, one) => sum + (Number(one.freight) || 0), 0)
    if (!answer || freight.refused) toast(getErrorMessage(answer ?? reply))
    return undefined
  }
  const askAnew = () => (latest = ask())

  /** Waits for what is under way, and asks again for what got lost. */
  async function settle() {
    await latest.catch(() => {})
    if (!freight.known) await askAnew()
  }
  watch(() => [to(), ...lines.map(({ num }) => num)], askAnew)
  onBeforeSubmit(settle)
  return freight
}
