/*
 * Holds the open kind and tab, the counts and the loaded rows of a wallet. `load` notes the wanted
 * kind in `asked` and reloads the list; when the answer arrives, the watcher opens its kind and
 * updates the counts. Until then `asked` can be ahead of `kind`.
 */
import { reactive, ref, watch, type Ref } from 'vue'
import { listOf } from '@/common/given'
import type { Numeric } from '@/common/same'
import { useLoaded } from '@/components/show/loaded'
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
}) {
  const { kinds, tabs } = plan
  const kind = ref<Key>(plan.kind) as Ref<Key>
  const tab = ref(0)
  const counts = reactive<Record<string, Numeric | undefined>>({})
  const rules = ref(false)
  let asked = kind.value

  const list = useLoaded(async () => {
    // Read before the await, so the answer keeps the kind it belongs to, even if `asked` changes
    // meanwhile.
    const [key, status] = [asked, kinds[asked].status[tab.value]!]
    const reply = await kinds[key].ask(status)
    return { ...reply, data: { key, answer: reply.data, rows: listOf<object>(reply.data?.list) } }
  })
  watch(
    () => list.data,
    (found) => {
      // `choose` clears the data, which triggers this watcher too.
      if (!found) return
      const answer = found.answer as Record<string, Numeric> | null
      kind.value = found.key
      counts[found.key] = answer?.count ?? 0
      // `others` maps further kinds to the fields of this answer that hold their counts.
      for (const [key, field] of Object.entries(kinds[found.key].others ?? {})) counts[key] = answer?.[field] ?? 0
    },
  )

  function load(key: Key) {
    asked = key
    return list.reload()
  }
  function choose(next: Key, at: number) {
    rules.value = false
    list.data = undefined
    kind.value = next
    tab.value = at
    return load(next)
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
    reload: () => load(kind.value),
    chooseTab: (at: number) => choose(kind.value, at),
    async chooseKind(next: Key) {
      // A kind that `follows` keeps the current tab, and `kind` changes only when its answer is
      // there.
      if (!kinds[next].follows) return choose(next, 0)
      rules.value = false
      return load(next)
    },
  })
}

export type Wallet = ReturnType<typeof useWallet<string>>
