import { storage } from '@/common/storage'
import { hasQuit, isNative, onAppHide, onAppShow } from '@/platform/app'
import { getPageStack, restorePageStack } from '@/runtime/browserHistory'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { restoreTimeout } from '@/runtime/repeatedLaunch'
import { stack } from '@/runtime/stack'
import { store } from '@/store'

declare global {
  interface Window {
    /** JSON text of the saved state. An inline script starts loading the text before the app's own code runs. */
    savedState?: Promise<string | undefined>
  }
}

/**
 * Format version of the saved user input, which is keyed by component and field names. Increase this number whenever
 * one of these names changes. Otherwise, input from before an app update could reappear in the wrong field.
 */
const inputFormat = 2

/**
 * Name of the object store and of the session storage entry that contain the saved state. The inline script that loads
 * the state uses the same name.
 */
const savedStateName = 'left'

/** The state that the app saves whenever the user leaves the app, in case the phone closes it in the background. */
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
   * Phone app only: a copy of the local storage. Phones can take up to a minute to write the local storage to the disk.
   * If a phone closes the app before that, the latest values are lost, including the login.
   */
  storage: Record<string, string>
}

const openDatabase = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('lumaro')
    request.onupgradeneeded = () => request.result.createObjectStore(savedStateName)
    request.onsuccess = () => resolve(request.result)
    request.onerror = reject
  })

async function updateSavedStateInDatabase(update: (objectStore: IDBObjectStore) => IDBRequest) {
  // Open a new connection each time, because iPhones close the connection while the app is in the background.
  const database = await openDatabase()
  const transaction = database.transaction(savedStateName, 'readwrite')
  update(transaction.objectStore(savedStateName))
  // Commit immediately, because the phone can stop the app at any moment.
  transaction.commit?.()
  database.close()
}

/**
 * Saves the state in a database on phones, and in the session storage in browsers. Each browser window has its own
 * session storage, and can still write to it while the page closes.
 */
function writeSavedState(text: string) {
  if (!isNative) return sessionStorage.setItem(savedStateName, text)
  // The object store only ever contains one entry. Its key is 0.
  return updateSavedStateInDatabase((objectStore) => objectStore.put(text, 0))
}

function deleteSavedState() {
  if (!isNative) return sessionStorage.removeItem(savedStateName)
  return updateSavedStateInDatabase((objectStore) => objectStore.clear())
}

/** Runs a task, and logs its errors instead of throwing them. The app also works if it can't save its state. */
async function runAndLogErrors(task: () => unknown) {
  try {
    await task()
  } catch (error) {
    console.info(error)
  }
}

/**
 * Restores the open pages and unsent input from the saved state, if there is one. Then starts saving the state again
 * whenever the user leaves the app. Returns true if the pages and the input have been restored.
 */
export function restoreStateAndStartSaving(savedStateText?: string) {
  try {
    if (savedStateText === undefined) return false
    return restorePagesAndInput(savedStateText)
  } finally {
    startSavingState()
  }
}

/**
 * Restores the open pages and unsent input. Returns false if the saved state is too old, or belongs to another user or
 * browser window.
 */
function restorePagesAndInput(savedStateText: string) {
  const openPages = getPageStack()
  // Delete the saved state first. If a restored page crashes the app, the next start must not restore the page again.
  void runAndLogErrors(deleteSavedState)
  const saved = JSON.parse(savedStateText) as SavedState

  if (isNative) {
    const lastHidden = storage.get('hidden') ?? 0
    // If the user has left the app again after this state was saved, the app couldn't save a newer state. The outdated
    // state could even belong to another user.
    if (lastHidden > saved.at) return false
    // If the local storage is older than the saved state, the phone hasn't written the latest stored values to the
    // disk.
    const hasLostStorage = lastHidden < saved.at
    if (hasLostStorage) {
      storage.restoreSnapshot(saved.storage)
      store.findLogin()
    }
  }

  // The saved pages have to match the history of this window. The history can contain one more page at the top, which
  // the app skipped when it saved the state. After a restart, the phone app has no history to compare.
  const pagesToCompare = openPages.slice(0, saved.pages.length)
  const isSameWindow = openPages.length ? JSON.stringify(pagesToCompare) === JSON.stringify(saved.pages) : isNative
  const isExpired = Date.now() - saved.at > restoreTimeout
  const isSameUser = saved.user === storage.get('user_id')
  const isSameFormat = saved.format === inputFormat
  if (!isSameWindow || isExpired || !isSameUser || !isSameFormat || !saved.changes) return false

  const hasNoHistory = openPages.length === 0
  if (hasNoHistory && saved.pages.length) restorePageStack(saved.pages)
  restorePersistedState(saved.changes)
  return true
}

/** Starts saving the state whenever the user leaves the app, and deleting the saved state when the user returns. */
export function startSavingState() {
  let hiddenAt: number
  let latestText: string
  let timer: ReturnType<typeof setInterval>

  function getPagesToSave() {
    const pages = getPageStack()
    // Leave out the top page if the user has quit the app on that page, or if the page is only temporary.
    const skipTopPage = isNative && (hasQuit || stack.top?.settings.skipOnRestore)
    return skipTopPage ? pages.slice(0, -1) : pages
  }

  function saveState() {
    const state: SavedState = {
      at: hiddenAt,
      format: inputFormat,
      // Prefer the id in `store`. The id in `storage` changes if another user signs in from another browser window.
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
    // Save the state repeatedly, because a request or an upload can still finish in the background.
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
