import { onScopeDispose } from 'vue'
import type { Numeric } from '@/common/numeric'

/*
 * Large servers answer from copies of their database. For a second or two after a change, such a copy may still contain
 * the old data, so the app loads data from this time once more.
 */

/** How long the server may return stale data after a change, in ms. */
const stalePeriod = 3000

let runningChanges = 0
let lastChangeTime = -Infinity

/**
 * Marks the start of a request that may change data on the server. Returns a function to call when the request has
 * ended, with or without a response.
 */
export function startChange() {
  runningChanges++
  return function endChange() {
    runningChanges--
    lastChangeTime = performance.now()
  }
}

/** Marks a change that has ended outside the app, such as a payment in WeChat. */
export const markExternalChange = () => startChange()()

/**
 * Whether the reply to a request may not contain the latest change yet. Call this when the reply arrives, and pass the
 * time at which the request was sent, as returned by `performance.now()`.
 */
export const mayBeStale = (requestTime: number) => runningChanges > 0 || requestTime < lastChangeTime + stalePeriod

/** Waits until the server's replies contain all changes. */
export async function waitForCurrentData() {
  while (mayBeStale(performance.now())) {
    const remainingTime = lastChangeTime + stalePeriod - performance.now()
    // If a change is still running, its end isn't known yet, so check again soon.
    await new Promise((resolve) => setTimeout(resolve, Math.max(remainingTime, 100)))
  }
}

/**
 * Returns a function to call after each load. If the loaded data may be stale, this function calls `refresh` as soon as
 * the server's replies contain all changes.
 */
export function createStaleDataRefresh(refresh: () => unknown) {
  let isWaiting = false
  let isDisposed = false
  onScopeDispose(() => (isDisposed = true), true)

  return async function refreshIfStale(requestTime: number) {
    if (isWaiting || !mayBeStale(requestTime)) return
    isWaiting = true
    await waitForCurrentData()
    isWaiting = false
    if (!isDisposed) await refresh()
  }
}

/** How long to remember the user's own changes, in ms. Some copies of the server's database lag behind for longer. */
const ownChangePeriod = 10_000

interface OwnChange<Item> {
  oldItem: Item
  changes: Partial<Item>
  savedAt: number
}

/**
 * Whether an item from the server doesn't contain a change yet. If any changed field has a new value, the item contains
 * this change or a later one.
 */
function isChangeMissing<Item extends { id?: Numeric }>(item: Item, { oldItem, changes }: OwnChange<Item>) {
  const changedFields = Object.keys(changes) as (keyof Item)[]
  const hasOldValue = (field: keyof Item) => JSON.stringify(item[field]) === JSON.stringify(oldItem[field])
  return String(item.id) === String(oldItem.id) && changedFields.every(hasOldValue)
}

/**
 * Remembers the changes that the user has just made to records, and adds them to stale data. Use this if the page would
 * otherwise offer an action again that must not happen twice, or if another form would send the old values:
 *
 *     const orderChanges = createRecentChanges<Order>()
 *     orderChanges.add(order, { status: OrderState.sent }) // once the server has saved the change
 *     const currentOrder = orderChanges.applyTo(loadedOrder) // each time the order loads
 */
export function createRecentChanges<Item extends { id?: Numeric }>() {
  let recentChanges: OwnChange<Item>[] = []
  const getRecentChanges = () => recentChanges.filter(({ savedAt }) => performance.now() < savedAt + ownChangePeriod)
  return {
    add(oldItem: Item, changes: Partial<Item>) {
      // Copy the item, because the caller may change it afterwards.
      const change = { oldItem: { ...oldItem }, changes, savedAt: performance.now() }
      recentChanges = [...getRecentChanges(), change]
    },
    applyTo(item: Item): Item {
      let currentItem = item
      for (const change of getRecentChanges()) {
        if (isChangeMissing(currentItem, change)) currentItem = { ...currentItem, ...change.changes }
      }
      return currentItem
    },
  }
}
