import { api, withErrorToast, retryOnce } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { store } from '@/store'
import type { Choice } from './choices'

/**
 * What a merchant or a goods can belong to, in two levels, for a row of a form:
 *
 *     { name: ['classify_one', 'classify_two'], label: '选择行业', kind: 'choice', choices: loadBusinessCategories }
 *
 * `() => loadBusinessCategories({ ofEdition: false })` asks for those of every edition of the app.
 */
export async function loadBusinessCategories({ ofEdition = true } = {}): Promise<Choice[] | false> {
  const edition = ofEdition && { app_type: store.APPType === 'QT' ? 1 : '' }
  // The server carries its lists in `msg`.
  const load = (which: { type: 0 } | { classify_id: string | number }) => () =>
    api.user.index_getClassify({ ...which, ...edition })
  type Answer = Awaited<ReturnType<ReturnType<typeof load>>>
  const choices = ({ msg }: Answer) =>
    arrayOrEmpty(msg).map(({ id = '', name = '' }) => ({ text: toText(name), value: id }))

  const first = await withErrorToast(retryOnce(load({ type: 0 })))
  if (!first) return false
  return Promise.all(
    choices(first).map(async (one) => {
      // Rows count whatever their `code`; a text in their place may only say that the server is busy.
      const children = choices(await retryOnce(load({ classify_id: one.value }), ({ msg }) => typeof msg !== 'string'))
      // A class without parts is chosen by a blank one, which the server expects.
      return { ...one, children: children.length ? children : [{ text: ' ', value: ' ' }] }
    }),
  )
}
