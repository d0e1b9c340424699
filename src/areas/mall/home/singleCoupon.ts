import { computed, reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api, toSuccessReply } from '@/api'
import { toast } from '@/common/feedback'
import { useAsyncData } from '@/components/show/useAsyncData'
import { loginFirst } from './loginFirst'

/** The coupon for just one goods: there to be claimed, then good for a while. None for who buys to resell. */
export function useSingleCoupon(goods: { third_id?: string; type?: string }, resale = false) {
  const loaded = useAsyncData(
    async () => (resale ? toSuccessReply(null) : api.third_goods.handleGetGoodsCoupon(goods)),
    // Whoever comes back may have signed in, or spent it on an order.
    { reloadOnShow: true, ignoreCode: true, errorMessage: '' },
  )
  const money = computed(() => loaded.data?.goods?.single_money ?? 0)
  const held = computed(() => Number(loaded.data?.coupon) === 1)
  const end = () => Number(loaded.data?.detail?.over_time) * 1000 || 0

  async function claim() {
    if (!(await loginFirst())) return
    if (await submit({ call: () => api.third_goods.handleReciveGoodsCoupon(goods), loading: true })) toast('领取成功')
    // Refused can mean that he holds it already.
    await loaded.reload()
  }

  return reactive({
    offered: computed(() => Number(money.value) > 0 && Number(loaded.data?.goods?.single_coupon) === 1),
    money,
    held,
    /** How long the user can still use it, in ms. */
    left: computed(() => Math.max(0, end() - Date.now())),
    /** What an order takes of it, as long as it holds. */
    forOrder() {
      const id = loaded.data?.detail?.id
      return held.value && id && end() > Date.now() ? { id, money: money.value } : undefined
    },
    claim,
  })
}
