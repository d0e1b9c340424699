import { computed, reactive, ref, watch } from 'vue'
import { api, ask } from '@/api'
import { listOf } from '@/common/given'
import { toCents } from '@/common/money'
import { useLoaded } from '@/components/show/loaded'
import { onShow } from '@/runtime'
import { store } from '@/store'
import { cartGoods, type CartGoods } from './cart'

/** What lies in the mall's cart, read at each show, and what of it is to be ordered. */
export function useMallCart(resale: boolean) {
  /** Goods that were paid meanwhile still stand there until the server has sent the cart as it is now. */
  const current = ref(false)
  const loaded = useLoaded(
    async () => {
      current.value = false
      // Nobody is told to sign in before he wants something.
      if (!store.login) return { code: 1, msg: '', data: [] }
      const reply = await api.user.getShopCartList({ merchant_message_id: 0 })
      current.value = reply.code === 1
      return reply
    },
    { show: true },
  )

  const goods = ref<CartGoods[]>([])
  watch(
    () => loaded.data,
    (rows) => {
      const ticked = chosen.value.flatMap(({ ids }) => ids)
      goods.value = cartGoods(listOf(rows), resale)
      for (const one of goods.value) one.ticked = one.ids.some((id) => ticked.includes(id))
    },
  )
  // What was ticked may have been paid meanwhile, and the answer that says so may be late.
  onShow((from) => from !== 'app' && goods.value.forEach((one) => (one.ticked = false)))
  const chosen = computed(() => goods.value.filter(({ ticked }) => ticked))

  async function remove(one: CartGoods) {
    for (const [at, id] of one.ids.entries()) {
      const gone = await ask(api.user.DelShopCar({ id, del: 1 }), { loading: true })
      // Some of its rows may be gone already.
      if (!gone) return at ? loaded.reload() : undefined
    }
    goods.value = goods.value.filter((other) => other !== one)
  }

  return reactive({
    loaded,
    current,
    goods,
    chosen,
    cents: computed(() => chosen.value.reduce((sum, { line }) => sum + toCents(line.price) * line.num, 0)),
    all: computed({
      get: () => chosen.value.length > 0 && chosen.value.length === goods.value.length,
      set: (ticked) => goods.value.forEach((one) => (one.ticked = ticked)),
    }),
    /** Takes it out, with all its rows at the server. */
    remove,
  })
}
