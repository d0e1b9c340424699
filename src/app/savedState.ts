import { storage } from '@/common/storage'
import { hasQuit, isNative, onAppHide, onAppShow } from '@/platform/app'
import { restoreTimeout } from '@/runtime/repeatedLaunch'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { getHistoryEntries, restoreHistory, stack } from '@/runtime/stack'
import { store } from '@/store'

declare global {
  interface Window {
    /** Is being read since before the app itself was there. */
    savedState?: Promise<string | undefined>
  }
}

/**
 * Unsent input is saved under the names of components and fields. Raise this number whenever one of these names changes.
 * Otherwise input saved before an update could reappear in the wrong field.
 */
const inputFormat = 1

/** What the app leaves when it goes to the back, should the phone close it there. */
interface Left {
  at: number
  /** The `inputFormat` of the version that saved `changes`. Versions before the first number saved none. */
  format?: number
  user?: number
  pages: ReturnType<typeof getHistoryEntries>
  changes?: Record<string, unknown>
  /** What `storage` holds reaches the disk up to a minute late, the login too, and is lost with the app. */
  storage: Record<string, string>
}

const open = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('lumaro')
    request.onupgradeneeded = () => request.result.createObjectStore('left')
    request.onsuccess = () => resolve(request.result)
    request.onerror = reject
  })

async function onDisk(job: (place: IDBObjectStore) => IDBRequest) {
  // Anew each time: iPhones cut the connection while the app is in the back.
  const database = await open()
  const transaction = database.transaction('left', 'readwrite')
  job(transaction.objectStore('left'))
  // In the back the app may be stopped at any moment.
  transaction.commit?.()
  database.close()
}

/** A browser's window has a place of its own, which takes things even while the page is closing, and goes with the window. */
const put = (text: string) => (isNative ? onDisk((place) => place.put(text, 0)) : sessionStorage.setItem('left', text))
const clear = () => (isNative ? onDisk((place) => place.clear()) : sessionStorage.removeItem('left'))

/** Where nothing can be kept, the app starts anew each time and has no other trouble. */
async function quietly(deed: () => unknown) {
  try {
    await deed()
  } catch (error) {
    console.info(error)
  }
}

/** Puts back what the app has left, if anything, and watches over it from then on. Tells whether its user goes on where he was. */
export function restoreSavedState(text?: string) {
  try {
    return text !== undefined && putBack(text)
  } finally {
    startSavingState()
  }
}

function putBack(text: string) {
  const open = getHistoryEntries()
  // First, since a page that crashes the app must not come back for ever.
  void quietly(clear)
  const left = JSON.parse(text) as Left
  if (isNative) {
    const hidden = storage.get('hidden') ?? 0
    // The disk has taken nothing since, and somebody else may hold the phone now.
    if (hidden > left.at) return false
    if (hidden < left.at) {
      storage.restoreSnapshot(left.storage)
      store.findLogin()
    }
  }
  // In a browser each window has pages of its own. An iPhone still has the one on top that isn't written down.
  const below = open.slice(0, left.pages.length)
  const isMine = open.length ? JSON.stringify(below) === JSON.stringify(left.pages) : isNative
  if (left.format !== inputFormat) return false
  if (!left.changes || !isMine || Date.now() - left.at > restoreTimeout || left.user !== storage.get('user_id'))
    return false
  if (!open.length && left.pages.length) restoreHistory(left.pages)
  restorePersistedState(left.changes)
  return true
}

/** From now on all is written down whenever the app goes to the back. */
export function startSavingState() {
  let at: number
  let last: string
  let timer: ReturnType<typeof setInterval>
  function write() {
    const left: Left = {
      at,
      format: inputFormat,
      // In a browser somebody else may have signed in in another window.
      user: store.userInfo.id ?? storage.get('user_id'),
      pages:
        isNative && (hasQuit || stack.top?.settings.skipOnRestore)
          ? getHistoryEntries().slice(0, -1)
          : getHistoryEntries(),
      changes: getPersistedState(),
      storage: isNative ? storage.takeSnapshot() : {},
    }
    const text = JSON.stringify(left)
    if (text !== last) void quietly(() => put((last = text)))
  }
  function leave() {
    storage.set('hidden', (at = Date.now()))
    write()
    // An answer may still come, or an upload end.
    timer = setInterval(write, 3000)
  }
  onAppHide(leave)
  // The app may have been left before its own code ran.
  if (document.visibilityState === 'hidden') leave()
  onAppShow(() => {
    clearInterval(timer)
    void quietly(clear)
  })
}
