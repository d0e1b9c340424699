import { shallowRef, watchEffect } from 'vue'
import { AbortedError, toastIfNoResponse } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { reportCodeLoadError } from '@/runtime/stack'

export interface Choice {
  text: string
  value: string | number
  /** The choices of the next level, for example the cities of a province. */
  children?: Choice[]
}

/** A string is used as both the text and the value of a choice. */
type ChoiceList = readonly (string | Choice)[]

/**
 * The choices of a form field: a list, or a function that returns or loads one. The function runs again when reactive
 * data that it reads changes. If it returns a promise of `false` or `undefined`, loading has failed and the user can
 * retry.
 *
 *     choices: ['公牛', '母牛']
 *     choices: () => withErrorToast(api.cattel.niuPinzhong({})).then((reply) => reply && reply.data)
 */
export type Choices = ChoiceList | (() => ChoiceList | undefined | Promise<ChoiceList | null | undefined | false>)

function normalizeChoice(choice: string | Choice): Choice {
  if (typeof choice !== 'object') return { text: toText(choice), value: choice }
  return { ...choice, text: toText(choice.text), children: choice.children && normalizeChoices(choice.children) }
}

/** Converts strings to choices. If any choice has children, all of them get a `children` array. */
export function normalizeChoices(list?: ChoiceList | null): Choice[] {
  const choices = arrayOrEmpty(list).map(normalizeChoice)
  const hasLevels = choices.some(({ children }) => children)
  // Vant's picker checks only the first choice to find out whether there are more levels.
  return hasLevels ? choices.map((choice) => ({ ...choice, children: choice.children ?? [] })) : choices
}

/** Provides the current choices of a field. If loading has `failed`, call `load` to retry. */
export function useChoices(choices: Choices) {
  const list = shallowRef<Choice[]>([])
  const loading = shallowRef(false)
  const failed = shallowRef(false)
  /** Identifies the latest call, because the response to an earlier one may arrive later. */
  let latestResult: unknown

  async function load() {
    failed.value = false
    const result = typeof choices === 'function' ? choices() : choices
    latestResult = result
    loading.value = result instanceof Promise
    if (!(result instanceof Promise)) {
      list.value = normalizeChoices(result)
      return
    }
    try {
      const loadedList = await result
      if (latestResult !== result) return
      list.value = normalizeChoices(loadedList || [])
      failed.value = loadedList === undefined || loadedList === false
    } catch (error) {
      if (latestResult === result) failed.value = true
      if (!(error instanceof AbortedError)) throw error
      toastIfNoResponse(error)
    } finally {
      if (latestResult === result) loading.value = false
    }
  }
  watchEffect(load)
  return { list, loading, failed, load }
}

/**
 * Finds the chosen entry of each level, for example a province and its city, given one value per level. Stops at the
 * first value that isn't among the choices.
 */
export function findChosenLevels(choices: Choice[], values: string[]): Choice[] {
  const [value, ...valuesBelow] = values
  const chosen = choices.find((choice) => String(choice.value) === value)
  if (!chosen) return []
  return [chosen, ...findChosenLevels(chosen.children ?? [], valuesBelow)]
}

/**
 * Finds a choice of the last level by its value, and returns it together with the choices above it. Values of upper
 * levels are ignored, because different levels may use the same values.
 */
export function findPathToChoice(choices: Choice[], value: string): Choice[] {
  for (const choice of choices) {
    const isLastLevel = !choice.children?.length
    if (isLastLevel && String(choice.value) === value) return [choice]
    const pathBelow = findPathToChoice(choice.children ?? [], value)
    if (pathBelow.length) return [choice, ...pathBelow]
  }
  return []
}

let regionsPromise: Promise<Choice[]> | undefined

/**
 * Replaces the codes of regions with their names, because the server stores names. With two `levels`, the districts are
 * left out.
 */
function replaceCodesWithNames(regions: readonly Choice[], levels: number): Choice[] {
  return regions.map(({ text, children }) => ({
    text,
    value: text,
    children: levels > 1 && children?.length ? replaceCodesWithNames(children, levels - 1) : undefined,
  }))
}

async function importRegions(): Promise<Choice[]> {
  try {
    const { useCascaderAreaData } = await import('@vant/area-data')
    return useCascaderAreaData()
  } catch (cause) {
    // Forget the failed attempt, so that the next call retries.
    regionsPromise = undefined
    void reportCodeLoadError()
    throw new AbortedError('regions', { cause })
  }
}

/** Loads all provinces with their cities and, if `levels` is 3, their districts. The large list is loaded only once. */
export async function loadRegions(levels: number) {
  regionsPromise ??= importRegions()
  return replaceCodesWithNames(await regionsPromise, levels)
}
