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

/**
 * Remembers the changes that the user has just made to records, and adds them to stale data. Use this if the page would
 * otherwise offer an action again that must not happen twice:
 *
 *     const orderChanges = createRecentChanges<Order>()
 *     orderChanges.add(order, { status: OrderState.sent }) // once the server has saved the change
 *     const currentOrder = orderChanges.applyTo(loadedOrder) // each time the order loads
 */
export function createRecentChanges<Item extends { id?: Numeric }>() {
  const recentChanges = new Map<Numeric | undefined, { oldItem: Item; changes: Partial<Item>; savedAt: number }>()
  return {
    add(oldItem: Item, changes: Partial<Item>) {
      recentChanges.set(oldItem.id, { oldItem, changes, savedAt: performance.now() })
    },
    applyTo(item: Item): Item {
      const change = recentChanges.get(item.id)
      if (!change || performance.now() > change.savedAt + ownChangePeriod) return item
      const { oldItem, changes } = change
      const hasOldValue = (name: string) =>
        JSON.stringify(item[name as keyof Item]) === JSON.stringify(oldItem[name as keyof Item])
      // If any value differs from the old one, the item already contains this change or a later one.
      const isStale = Object.keys(changes).every(hasOldValue)
      return isStale ? { ...item, ...changes } : item
    },
  }
}
