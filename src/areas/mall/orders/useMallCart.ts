import { computed, reactive, ref, watch } from 'vue'
import { api, withErrorToast, toSuccessReply, hasReplyData } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { useAsyncData } from '@/components/show/useAsyncData'
import { onShow } from '@/runtime'
import { store } from '@/store'
import { cartGoods, type CartGoods } from './cart'

/** What lies in the mall's cart, read at each show, and what of it is to be ordered. */
export function useMallCart(resale: boolean) {
  /** Goods that were paid meanwhile still stand there until the server has sent the cart as it is now. */
  const current = ref(false)
  const loaded = useAsyncData(
    async () => {
      current.value = false
      // Nobody is told to sign in before he wants something.
      if (!store.login) return toSuccessReply([])
      const reply = await api.user.getShopCartList({ merchant_message_id: 0 })
      current.value = hasReplyData(reply)
      return reply
    },
    { reloadOnShow: true, ignoreCode: true },
  )

  const goods = ref<CartGoods[]>([])
  /** All were ticked, maybe before they were there. */
  const whole = ref(false)
  watch(
    () => loaded.data,
    (rows) => {
      const before = goods.value
      goods.value = cartGoods(arrayOrEmpty(rows), resale)
      // The answer may be late: what was ticked and counted meanwhile stays.
      for (const one of goods.value) {
        const same = before.find(({ ids }) => ids.some((id) => one.ids.includes(id)))
        one.ticked = before.length ? Boolean(same?.ticked) : whole.value
        if (same && same.line.num !== same.held) one.line.num = same.line.num
      }
    },
  )
  // What was ticked before may have been paid since, and the answer that says so may be late.
  onShow((from) => {
    if (from === 'app') return
    whole.value = false
    for (const one of goods.value) Object.assign(one, { ticked: false, line: { ...one.line, num: one.held } })
  })
  const chosen = computed(() => goods.value.filter(({ ticked }) => ticked))

  async function remove(one: CartGoods) {
    for (const [at, id] of one.ids.entries()) {
      const gone = await withErrorToast(api.user.DelShopCar({ id, del: 1 }), { loading: true })
      // Some of its rows may be gone already.
      if (!gone) return at ? loaded.reload() : undefined
    }
    // From what the server sent, so that an answer which is on its way doesn't bring it back.
    loaded.data = arrayOrEmpty(loaded.data).filter(({ id }) => !one.ids.includes(id))
  }

  return reactive({
    loaded,
    current,
    goods,
    chosen,
    cents: computed(() => chosen.value.reduce((sum, { line }) => sum + toCents(line.price) * line.num, 0)),
    all: computed({
      get: () => (goods.value.length ? chosen.value.length === goods.value.length : whole.value && loaded.loading),
      set(ticked) {
        whole.value = ticked
        for (const one of goods.value) one.ticked = ticked
      },
    }),
    /** Takes it out, with all its rows at the server. */
    remove,
  })
}
