import { api } from '@/api'
import { listOf, textOf } from '@/common/given'
import { store } from '@/store'
import type { Choice } from './choices'

/**
 * What a merchant or a goods can belong to, in two levels, for a row of a form:
 *
 *     { name: ['classify_one', 'classify_two'], label: '选择行业', kind: 'choice', choices: businessClasses }
 *
 * `() => businessClasses({ ofEdition: false })` asks for those of every edition of the app.
 */
export async function businessClasses({ ofEdition = true } = {}): Promise<Choice[]> {
  const edition = ofEdition && { app_type: store.APPType === 'QT' ? 1 : '' }
  const ask = async (which: { type: 0 } | { classify_id: string | number }) => {
    // The server carries its lists in `msg`.
    const { code, msg } = await api.user.index_getClassify({
      ...which,
      ...edition,
    })
    return (code === 1 ? listOf(msg) : []).map(({ id = '', name = '' }) => ({ text: textOf(name), value: id }))
  }
  const first = await ask({ type: 0 })
  return Promise.all(
    first.map(async (one) => {
      const children = await ask({ classify_id: one.value })
      // A class without parts is chosen by a blank one, which the server expects.
      return { ...one, children: children.length ? children : [{ text: ' ', value: ' ' }] }
    }),
  )
}
