/*
 * Turns the two category IDs of the shop in the store into one text. It looks up both names at the
 * same time and does so again whenever `classify_one` changes.
 */
import { ref, watch } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { store } from '@/store'

async function nameOf(id: Numeric | undefined, among: { type: 0 } | { classify_id?: Numeric }) {
  const { code, msg } = await api.user.index_getClassify(among)
  // Comparing as strings lets the ID 5 match "5".
  return code === 1 ? arrayOrEmpty(msg).find((one) => String(one.id) === String(id))?.name : undefined
}

/** The shop's class and the one below it, as words: "粮油-大米". */
export function useIndustry() {
  const text = ref('')
  async function load(classify_id?: Numeric) {
    const names = await Promise.all([
      nameOf(classify_id, { type: 0 }),
      classify_id ? nameOf(store.merchantInfo.classify_two, { classify_id }) : undefined,
    ])
    // A missing second name also drops the "-".
    text.value = names[0] ? names.filter(Boolean).join('-') : ''
  }
  watch(() => store.merchantInfo.classify_one, load, { immediate: true })
  return text
}
