import { reactive } from 'vue'
import { getOwnShopParams } from '@/actions/user'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'

/** Values of the request parameter `type`: today's number, or the total of all time. */
const [today, total] = [1, 2]
const { MerMoneyNum, MerAccessNum, MerOrderNum } = api.merchant
const requests = {
  incomeToday: (merchant_message_id?: number) => MerMoneyNum({ merchant_message_id, type: today }),
  income: (merchant_message_id?: number) => MerMoneyNum({ merchant_message_id, type: total }),
  visitsToday: (merchant_message_id?: number) => MerAccessNum({ merchant_message_id, type: today }),
  visits: (merchant_message_id?: number) => MerAccessNum({ merchant_message_id, type: total }),
  orders: (merchant_message_id?: number) => MerOrderNum({ merchant_message_id }),
}
type StatisticName = keyof typeof requests

/**
 * Provides statistics about the merchant's shop. Call `loadStatistics` to load or update them:
 *
 *     const { statistics, loadStatistics } = useShopStatistics('income', 'orders')
 *     onShow(loadStatistics)
 */
export function useShopStatistics(...names: StatisticName[]) {
  const statistics = reactive<Partial<Record<StatisticName, Numeric>>>({})
  async function loadStatistic(name: StatisticName, shopId?: number) {
    const { code, data } = await requests[name](shopId)
    // If the request fails, keep showing the previous value.
    if (code === 1) statistics[name] = data
  }
  async function loadStatistics() {
    const { merchant_message_id } = await getOwnShopParams()
    for (const name of names) void loadStatistic(name, merchant_message_id)
  }
  return { statistics, loadStatistics }
}
