import { reactive, ref, watch, type Ref } from 'vue'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { WalletKind } from './kinds'

/**
 * What somebody holds, one kind and one tab at a time. `WalletPage` draws it:
 *
 *     const wallet = useWallet({ kinds: walletKinds, tabs: threeTabs, kind: 'voucher' })
 */
export function useWallet<Key extends string>(plan: {
  kinds: Record<Key, WalletKind>
  tabs: readonly { text: string; stamp?: string }[]
  /** The one that is open first. */
  kind: NoInfer<Key>
  /** Whoever comes back to the page finds it as it is now. */
  show?: boolean
}) {
  const { kinds, tabs } = plan
  const kind = ref<Key>(plan.kind) as Ref<Key>
  const tab = ref(0)
  const counts = reactive<Record<string, Numeric | undefined>>({})
  const rules = ref(false)
  /** The kind that is to follow once its answer is there. */
  let next: Key | undefined

  const load = async () => {
    const key = next ?? kind.value
    next = undefined
    const status = kinds[key].status[tab.value]!
    const reply = await kinds[key].ask(status)
    return { ...reply, data: { key, answer: reply.data, rows: arrayOrEmpty<object>(reply.data?.list) } }
  }
  const list = useAsyncData(load, { reloadOnShow: plan.show })
  watch(
    () => list.data,
    (found) => {
      if (!found) return
      const answer = found.answer as Record<string, Numeric> | null
      kind.value = found.key
      counts[found.key] = answer?.count ?? 0
      for (const [key, field] of Object.entries(kinds[found.key].others ?? {})) counts[key] = answer?.[field] ?? 0
    },
  )

  requireLoginOnShow(() => (plan.show || list.data ? undefined : list.reload()))

  function choose(key: Key, at: number) {
    rules.value = false
    list.data = undefined
    kind.value = key
    tab.value = at
    return list.reload()
  }

  return reactive({
    kinds,
    tabs,
    kind,
    tab,
    counts,
    list,
    /** The rules lie over the page. */
    rules,
    showRules: (open: boolean) => void (rules.value = open),
    chooseTab: (at: number) => choose(kind.value, at),
    async chooseKind(key: Key) {
      if (!kinds[key].follows) return choose(key, 0)
      rules.value = false
      next = key
      return list.reload()
    },
  })
}

export type Wallet = ReturnType<typeof useWallet<string>>
