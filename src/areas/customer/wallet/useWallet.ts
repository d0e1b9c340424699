import { reactive, ref, watch, type Ref } from 'vue'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { CardType } from './cardTypes'

/**
 * Keeps track of the selected card type and tab of a wallet, and loads the matching cards. Pass the result to
 * `WalletPage`.
 *
 *     const wallet = useWallet({ cardTypes: walletCardTypes, tabs: walletTabs, initialType: 'voucher' })
 */
export function useWallet<TypeName extends string>({
  cardTypes,
  tabs,
  initialType,
  reloadOnShow,
}: {
  cardTypes: Record<TypeName, CardType>
  tabs: readonly { text: string; stamp?: string }[]
  initialType: NoInfer<TypeName>
  /** Reload the cards whenever the user returns to the page. */
  reloadOnShow?: boolean
}) {
  const selectedType = ref<TypeName>(initialType) as Ref<TypeName>
  const selectedTab = ref(0)
  const counts = reactive<Record<string, Numeric | undefined>>({})
  const isRulesOpen = ref(false)
  /** Card type that the user has chosen, but whose cards haven't loaded yet. */
  let pendingType: TypeName | undefined

  async function loadCards() {
    const type = pendingType ?? selectedType.value
    const status = cardTypes[type].statusByTab[selectedTab.value]!
    const reply = await cardTypes[type].loadCards(status)
    return { ...reply, data: { type, replyData: reply.data, cards: arrayOrEmpty<object>(reply.data?.list) } }
  }
  const list = useAsyncData(loadCards, {
    reloadOnShow,
    // A new card costs the same, whatever cards the user already has.
    reloadBeforePayment: false,
  })
  watch(
    () => list.data,
    (loaded) => {
      if (!loaded) return
      const { type } = loaded
      const replyData = loaded.replyData as Record<string, Numeric> | null
      selectedType.value = type
      counts[type] = replyData?.count ?? 0
      // Some replies also contain the number of cards of other types.
      for (const [otherType, countField] of Object.entries(cardTypes[type].otherCountFields ?? {}))
        counts[otherType] = replyData?.[countField] ?? 0
    },
  )
  // Keep `pendingType` until loading ends, because `useAsyncData` may repeat the request. Also reset `pendingType` if
  // loading failed: the page still shows the previous type, and the next reload must load that type.
  watch(
    () => list.loading,
    (isLoading) => {
      if (!isLoading) pendingType = undefined
    },
  )

  requireLoginOnShow(() => {
    if (reloadOnShow || list.data) return undefined
    return list.reload()
  })

  function clearAndReload(type: TypeName, tabIndex: number) {
    isRulesOpen.value = false
    pendingType = undefined
    list.data = undefined
    selectedType.value = type
    selectedTab.value = tabIndex
    return list.reload()
  }

  return reactive({
    cardTypes,
    tabs,
    selectedType,
    selectedTab,
    /** Number of the user's cards, keyed by card type. */
    counts,
    list,
    isRulesOpen,
    openRules: () => void (isRulesOpen.value = true),
    closeRules: () => void (isRulesOpen.value = false),
    selectTab: (tabIndex: number) => clearAndReload(pendingType ?? selectedType.value, tabIndex),
    async selectType(type: TypeName) {
      if (!cardTypes[type].keepTabAndCards) return clearAndReload(type, 0)
      isRulesOpen.value = false
      pendingType = type
      return list.reload()
    },
  })
}

export type Wallet = ReturnType<typeof useWallet<string>>
