import { computed, reactive, shallowRef } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import type { GoodsCoupon } from '@/records/mall'
import { loginFirst } from './loginFirst'

/** The coupon for just one goods: there to be claimed, then good for a while. */
export function useSingleCoupon(goods: { third_id?: string; type?: string }) {
  const reply = shallowRef<GoodsCoupon>()
  const end = () => Number(reply.value?.detail?.over_time) * 1000 || 0
  const money = computed(() => reply.value?.goods?.single_money ?? 0)
  const held = computed(() => Number(reply.value?.coupon) === 1)

  async function load() {
    const { data } = await api.third_goods.handleGetGoodsCoupon(goods)
    if (Number(data?.goods?.single_money)) reply.value = data!
  }

  async function claim() {
    if (!loginFirst()) return
    if (await submit({ call: () => api.third_goods.handleReciveGoodsCoupon(goods), loading: true })) toast('领取成功')
    // Refused can mean that he holds it already.
    await load()
  }

  return reactive({
    offered: computed(() => Number(reply.value?.goods?.single_coupon) === 1),
    money,
    held,
    /** How long the user can still use it, in ms. */
    left: computed(() => Math.max(0, end() - Date.now())),
    /** What an order takes of it, as long as it holds. */
    forOrder() {
      const id = reply.value?.detail?.id
      return held.value && id && end() > Date.now() ? { id, money: money.value } : undefined
    },
    load,
    claim,
  })
}
