import { shallowRef, watchEffect } from 'vue'
import { AbortedError, toastNoResponse } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { reportCodeLoadError } from '@/runtime/stack'

export interface Choice {
  text: string
  value: string | number
  /** The next level. */
  children?: Choice[]
}

type Offered = readonly (string | Choice)[]

/**
 * What can be chosen: a list, or a function that gives or loads it and runs again when something that it reads
 * changes. A text stands for itself. Where loading gives `false`, as `ask` does, it has failed, and can be tried again.
 *
 *     choices: ['公牛', '母牛']
 *     choices: () => ask(api.cattel.niuPinzhong({})).then((reply) => reply && reply.data)
 */
export type Choices = Offered | (() => Offered | undefined | Promise<Offered | null | undefined | false>)

export function normalizeChoices(offered?: Offered | null): Choice[] {
  const list = arrayOrEmpty(offered).map((one): Choice =>
    typeof one === 'object'
      ? { ...one, text: toText(one.text), children: one.children && normalizeChoices(one.children) }
      : { text: toText(one), value: one },
  )
  // The picker looks at the first one to learn whether there are more levels.
  return list.some(({ children }) => children) ? list.map((one) => ({ ...one, children: one.children ?? [] })) : list
}

/** The list as it stands now, and `load` to try again when it has `failed` to come. */
export function useChoices(choices: Choices) {
  const list = shallowRef<Choice[]>([])
  const loading = shallowRef(false)
  const failed = shallowRef(false)
  let latest: unknown

  async function load() {
    failed.value = false
    if (typeof choices !== 'function') return void (list.value = normalizeChoices(choices))
    const answer = choices()
    latest = answer
    loading.value = answer instanceof Promise
    if (!(answer instanceof Promise)) return void (list.value = normalizeChoices(answer))
    try {
      const offered = await answer
      if (latest !== answer) return
      list.value = normalizeChoices(offered || [])
      failed.value = offered === undefined || offered === false
    } catch (error) {
      if (latest === answer) failed.value = true
      if (!(error instanceof AbortedError)) throw error
      toastNoResponse(error)
    } finally {
      if (latest === answer) loading.value = false
    }
  }
  watchEffect(load)
  return { list, loading, failed, load }
}

/** The choices that lead to what is kept, where each level is kept by itself. */
export function findChosenLevels(list: Choice[], kept: string[]): Choice[] {
  const found = list.find(({ value }) => String(value) === kept[0])
  return found ? [found, ...findChosenLevels(found.children ?? [], kept.slice(1))] : []
}

/** The same where only the last level is kept. The levels above may use the same values again. */
export function findPathToChoice(list: Choice[], kept: string): Choice[] {
  for (const one of list) {
    if (!one.children?.length && String(one.value) === kept) return [one]
    const below = findPathToChoice(one.children ?? [], kept)
    if (below.length) return [one, ...below]
  }
  return []
}

let regions: Promise<Choice[]> | undefined

const named = (list: readonly Choice[], levels: number): Choice[] =>
  list.map(({ text, children }) => ({
    text,
    value: text,
    children: levels > 1 && children?.length ? named(children, levels - 1) : undefined,
  }))

/** Provinces, cities and districts by name. They are many, so they are loaded when first needed. */
export async function loadRegions(levels: number) {
  regions ??= import('@vant/area-data').then(
    ({ useCascaderAreaData }) => useCascaderAreaData(),
    (cause) => {
      regions = undefined
      void reportCodeLoadError()
      throw new AbortedError('regions', { cause })
    },
  )
  return named(await regions, levels)
}
