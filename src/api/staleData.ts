import { onScopeDispose } from 'vue'
import type { Numeric } from '@/common/numeric'

/*
 * Large servers read from copies of their database, which may lag a second or two behind. If the app loads data right
 * after a change, it therefore loads the data again a little later.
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

/** Records that data may have just changed outside the app, for example through a payment in WeChat. */
export function recordExternalChange() {
  const endChange = startChange()
  endChange()
}

/**
 * Whether the reply to a request might still lack the latest change. Call this when the reply arrives, and pass the
 * time at which the request was sent, as returned by `performance.now()`.
 */
export const mayReplyBeStale = (requestTime: number) => runningChanges > 0 || requestTime < lastChangeTime + stalePeriod

/** Waits until the server's replies contain all changes. */
export async function waitUntilServerIsUpToDate() {
  while (mayReplyBeStale(performance.now())) {
    const remainingTime = lastChangeTime + stalePeriod - performance.now()
    // The app can't know when a request that is still running will end, so check again soon.
    await new Promise((resolve) => setTimeout(resolve, Math.max(remainingTime, 100)))
  }
}

const maxRefreshAttempts = 3

/**
 * Returns a function to call after each load. If the loaded data may be stale, the returned function calls `refresh` as
 * soon as the server's replies contain all changes. If `refresh` returns false, for example because the server is busy,
 * the function calls `refresh` again a little later.
 */
export function createStaleDataRefresher(refresh: () => unknown) {
  let isWaiting = false
  let isDisposed = false
  const failSilently = true
  onScopeDispose(() => (isDisposed = true), failSilently)

  return async function refreshIfStale(requestTime: number) {
    if (isWaiting || !mayReplyBeStale(requestTime)) return
    isWaiting = true
    await waitUntilServerIsUpToDate()
    isWaiting = false
    for (let attempt = 1; attempt <= maxRefreshAttempts && !isDisposed; attempt++) {
      const hasFailed = (await refresh()) === false
      if (!hasFailed) return
      await new Promise((resolve) => setTimeout(resolve, stalePeriod))
    }
  }
}

/**
 * How long to remember the user's own changes, in ms. This is longer than `stalePeriod`, because a busy server may
 * return stale data for longer.
 */
const ownChangePeriod = 10_000

interface OwnChange<Item> {
  oldItem: Item
  changes: Partial<Item>
  savedAt: number
}

/**
 * Whether an item from the server still lacks a change. If any changed field has a new value, the item contains
 * this change or a later one.
 */
function isChangeMissing<Item extends { id?: Numeric }>(item: Item, { oldItem, changes }: OwnChange<Item>) {
  const changedFields = Object.keys(changes) as (keyof Item)[]
  const hasOldValue = (field: keyof Item) => JSON.stringify(item[field]) === JSON.stringify(oldItem[field])
  return String(item.id) === String(oldItem.id) && changedFields.every(hasOldValue)
}

/**
 * Remembers the changes that the user has just made to records, and applies them to stale data. Use this if stale data
 * would let the user repeat an action that must happen only once, or if another form would send the old values:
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
