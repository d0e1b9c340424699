import { shallowRef, watchEffect } from 'vue'
import { AbortedError, toastIfNoResponse } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { reportCodeLoadErrorOrRestart } from '@/runtime/loadPageComponent'

export interface Choice {
  text: string
  value: string | number
  /** The choices of the next level, for example the cities of a province. */
  children?: Choice[]
}

/** A string stands for a choice whose text and value are the same. */
type ChoiceList = readonly (string | Choice)[]

/**
 * The choices of a form field: a list, or a function that returns or loads a list. The function runs again whenever its
 * reactive data changes. If its promise resolves to `false` or `undefined`, loading has failed and the user can retry.
 *
 *     choices: ['公牛', '母牛']
 *     choices: () => withErrorToast(api.cattel.niuPinzhong({})).then((reply) => reply && reply.data)
 */
export type Choices = ChoiceList | (() => ChoiceList | undefined | Promise<ChoiceList | null | undefined | false>)

/** Converts a string to a choice, and makes sure that the texts of all levels are strings. */
function normalizeChoice(choice: string | Choice): Choice {
  if (typeof choice !== 'object') return { text: toText(choice), value: choice }
  return { ...choice, text: toText(choice.text), children: choice.children && normalizeChoices(choice.children) }
}

/** Converts strings to choices. If any choice has children, adds a `children` array to all choices. */
export function normalizeChoices(list?: ChoiceList | null): Choice[] {
  const choices = arrayOrEmpty(list).map(normalizeChoice)
  const hasLevels = choices.some(({ children }) => children)
  // Vant's picker shows several levels only if the first choice has a `children` array.
  return hasLevels ? choices.map((choice) => ({ ...choice, children: choice.children ?? [] })) : choices
}

/** Provides the current choices of a field. If loading has `failed`, call `load` to retry. */
export function useChoices(choices: Choices) {
  const list = shallowRef<Choice[]>([])
  const loading = shallowRef(false)
  const failed = shallowRef(false)
  /** Result of the latest `load` call. Ignore the results of earlier calls, which may arrive later. */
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
 * Finds the chosen entry of each level, for example a province and its city. Expects one value per level, and stops at
 * the first value that isn't among the choices.
 */
export function findChosenLevels(choices: Choice[], values: string[]): Choice[] {
  const [value, ...lowerLevelValues] = values
  const chosen = choices.find((choice) => String(choice.value) === value)
  if (!chosen) return []
  return [chosen, ...findChosenLevels(chosen.children ?? [], lowerLevelValues)]
}

/**
 * Finds a choice by its value and returns the path to it, for example a category and its subcategory. Searches only the
 * last level, because a category and a subcategory can have the same value.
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
 * Uses the name of each region as its value instead of the region code, because the server stores names. Pass 1 for
 * `levels` to keep only the provinces, 2 to keep the cities as well, and 3 to keep the districts, too.
 */
function replaceRegionCodesWithNames(regions: readonly Choice[], levels: number): Choice[] {
  return regions.map(({ text: name, children }) => {
    const hasLowerLevel = levels > 1 && children?.length
    return {
      text: name,
      value: name,
      children: hasLowerLevel ? replaceRegionCodesWithNames(children, levels - 1) : undefined,
    }
  })
}

async function importRegionList(): Promise<Choice[]> {
  try {
    const { useCascaderAreaData } = await import('@vant/area-data')
    return useCascaderAreaData()
  } catch (cause) {
    // Discard the failed promise, so that the next call of `loadRegions` retries.
    regionsPromise = undefined
    void reportCodeLoadErrorOrRestart()
    throw new AbortedError('regions', { cause })
  }
}

/** Loads all provinces with their cities and, if `levels` is 3, their districts. Downloads the large list only once. */
export async function loadRegions(levels: number) {
  regionsPromise ??= importRegionList()
  return replaceRegionCodesWithNames(await regionsPromise, levels)
}
