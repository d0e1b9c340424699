/*
 * Turns the two category ids in `store.merchantInfo` into one label, requesting a list of
 * categories for each and comparing ids as strings. The text stays empty until `load` runs.
 */
import { ref } from 'vue'
import { api } from '@/api'
import { listOf } from '@/common/given'
import type { Numeric } from '@/common/same'
import { store } from '@/store'

async function nameOf(id: Numeric | undefined, among: { type: 0 } | { classify_id?: Numeric }) {
  const { code, msg } = await api.user.index_getClassify(among)
  return code === 1 ? listOf(msg).find((one) => String(one.id) === String(id))?.name : undefined
}

/** The shop's class and the one below it, as words: "粮油-大米". */
export function useIndustry() {
  const text = ref('')
  async function load() {
    const { classify_one, classify_two } = store.merchantInfo
    text.value = (await nameOf(classify_one, { type: 0 })) ?? ''
    // Without a name for the upper class this is skipped, so the text never starts with a dash.
    const below = text.value && (await nameOf(classify_two, { classify_id: classify_one }))
    if (below) text.value += `-${below}`
  }
  return { text, load }
}
