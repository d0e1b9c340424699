/*
 * Links names of shop figures to merchant API requests and collects the replies in a reactive
 * object. Nothing is requested until `load` runs; calling it again refreshes the same object. The
 * shop ID has to arrive first, because each request carries it.
 */
import { reactive } from 'vue'
import { api } from '@/api'
import { getOwnShopParams } from '@/actions/user'
import type { Numeric } from '@/common/numeric'

const [today, total] = [1, 2]
const { MerMoneyNum, MerAccessNum, MerOrderNum } = api.merchant
const calls = {
  moneyToday: (merchant_message_id?: number) => MerMoneyNum({ merchant_message_id, type: today }),
  money: (merchant_message_id?: number) => MerMoneyNum({ merchant_message_id, type: total }),
  visitsToday: (merchant_message_id?: number) => MerAccessNum({ merchant_message_id, type: today }),
  visits: (merchant_message_id?: number) => MerAccessNum({ merchant_message_id, type: total }),
  orders: (merchant_message_id?: number) => MerOrderNum({ merchant_message_id }),
}
type Name = keyof typeof calls

/** What the signed-in merchant's shop has done so far. A figure that doesn't come stays as it was. */
export function useFigures(...names: Name[]) {
  const figures = reactive<Partial<Record<Name, Numeric>>>({})
  async function load() {
    const { merchant_message_id } = await getOwnShopParams()
    for (const name of names) {
      // The requests run side by side and aren't awaited, so `load` resolves before the figures
      // are there.
      void calls[name](merchant_message_id).then(({ code, data }) => {
        if (code === 1) figures[name] = data
      })
    }
  }
  return { figures, load }
}
