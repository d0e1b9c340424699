import { storage } from '@/common/storage'
import { hasQuit, isNative, onAppHide, onAppShow } from '@/platform/app'
import { restoreTimeout } from '@/runtime/repeatedLaunch'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { getPageStack, restoreHistory, stack } from '@/runtime/stack'
import { store } from '@/store'

declare global {
  interface Window {
    /** JSON text of the saved state. A script in the page's head starts to load it before the app's own code runs. */
    savedState?: Promise<string | undefined>
  }
}

/**
 * Unsent input is saved under the names of components and fields. Raise this number whenever one of these names
 * changes. Otherwise input saved before an update could reappear in the wrong field.
 */
const inputFormat = 1

/** The state that the app saves in the background, in case the phone closes the app. */
interface SavedState {
  /** Time at which the app was moved to the background, in milliseconds. */
  at: number
  /** The `inputFormat` of the app version that saved `changes`. Old versions didn't save this number. */
  format?: number
  /** Id of the signed-in user. */
  user?: number
  /** The open pages. */
  pages: ReturnType<typeof getPageStack>
  /** Unsent input. */
  changes?: Record<string, unknown>
  /**
   * Phone app only: a copy of the local storage. The phone can take up to a minute to write local storage to the disk.
   * If it closes the app earlier, the latest values are lost, including the login.
   */
  storage: Record<string, string>
}

const openDatabase = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('lumaro')
    request.onupgradeneeded = () => request.result.createObjectStore('left')
    request.onsuccess = () => resolve(request.result)
    request.onerror = reject
  })

async function updateSavedStateStore(change: (objectStore: IDBObjectStore) => IDBRequest) {
  // Open a new connection each time, because iPhones close the connection while the app is in the background.
  const database = await openDatabase()
  const transaction = database.transaction('left', 'readwrite')
  change(transaction.objectStore('left'))
  // Commit at once, because the phone can stop the app at any moment.
  transaction.commit?.()
  database.close()
}

/**
 * Browsers use the session storage, because each window has its own and can still write to it while the page closes.
 */
const writeSavedState = (text: string) =>
  isNative ? updateSavedStateStore((objectStore) => objectStore.put(text, 0)) : sessionStorage.setItem('left', text)

const deleteSavedState = () =>
  isNative ? updateSavedStateStore((objectStore) => objectStore.clear()) : sessionStorage.removeItem('left')

/** Runs a task and logs its errors. The app also works if the phone can't save any state. */
async function runAndLogErrors(task: () => unknown) {
  try {
    await task()
  } catch (error) {
    console.info(error)
  }
}

/**
 * Restores the pages and unsent input from the saved state, and starts saving the state from now on. Returns true if
 * the user can continue where they left off.
 */
export function restoreSavedState(text?: string) {
  try {
    return text !== undefined && restorePagesAndInput(text)
  } finally {
    startSavingState()
  }
}

function restorePagesAndInput(text: string) {
  const openPages = getPageStack()
  // Delete the saved state first. If a restored page crashes the app, the next start must not restore the page again.
  void runAndLogErrors(deleteSavedState)
  const saved = JSON.parse(text) as SavedState

  if (isNative) {
    const lastHidden = storage.get('hidden') ?? 0
    // The app couldn't save its state the last time, so this state is outdated. It could even belong to another user.
    if (lastHidden > saved.at) return false
    const hasLostStorage = lastHidden < saved.at
    if (hasLostStorage) {
      storage.restoreSnapshot(saved.storage)
      store.findLogin()
    }
  }

  // In a browser, the saved pages have to match the history of this window. iPhones also have a history after a
  // restart. It can contain one more page at the top, which was skipped when the state was saved.
  const matchingPages = openPages.slice(0, saved.pages.length)
  const isSameWindow = openPages.length ? JSON.stringify(matchingPages) === JSON.stringify(saved.pages) : isNative
  const isExpired = Date.now() - saved.at > restoreTimeout
  const isSameUser = saved.user === storage.get('user_id')
  if (saved.format !== inputFormat || !saved.changes || !isSameWindow || isExpired || !isSameUser) return false

  if (!openPages.length && saved.pages.length) restoreHistory(saved.pages)
  restorePersistedState(saved.changes)
  return true
}

/** Saves the state whenever the app is moved to the background. Deletes it again when the app returns. */
export function startSavingState() {
  let hiddenAt: number
  let latestText: string
  let timer: ReturnType<typeof setInterval>

  function getPagesToSave() {
    const pages = getPageStack()
    // Don't restore the top page if the user has closed the app there on purpose, or if the page is only temporary.
    const skipTopPage = isNative && (hasQuit || stack.top?.settings.skipOnRestore)
    return skipTopPage ? pages.slice(0, -1) : pages
  }

  function saveState() {
    const state: SavedState = {
      at: hiddenAt,
      format: inputFormat,
      // Prefer the id in the store. Another user may have signed in from another browser window, which changes the
      // storage.
      user: store.userInfo.id ?? storage.get('user_id'),
      pages: getPagesToSave(),
      changes: getPersistedState(),
      storage: isNative ? storage.takeSnapshot() : {},
    }
    const text = JSON.stringify(state)
    if (text === latestText) return
    latestText = text
    void runAndLogErrors(() => writeSavedState(text))
  }

  function handleAppHide() {
    hiddenAt = Date.now()
    storage.set('hidden', hiddenAt)
    saveState()
    // Keep saving, because a request or an upload can still finish in the background.
    timer = setInterval(saveState, 3000)
  }

  onAppHide(handleAppHide)
  // The user may have left the app before this code was loaded.
  if (document.visibilityState === 'hidden') handleAppHide()
  onAppShow(() => {
    clearInterval(timer)
    void runAndLogErrors(deleteSavedState)
  })
}
