import type { TrajectoryPoint } from '@/records/place'

/** The values in the phone's local storage. Other files can add keys by extending this interface. */
export interface Stored {
  /** Login token. */
  token_mobile: string
  /** Login token for the talent portal. */
  talent_token: string
  /** Account name of the latest login to the talent portal. The password is stored in `secrets`. */
  talent_user_account: string
  /** Account name in the talent portal. Only stored while the user resets the password of that account. */
  account: string
  /** Phone number that the user has verified. Only stored while the user resets the password for the talent portal. */
  t_mobile: string
  accessToken: string
  accountId: string
  openid: string
  /** Door orders that the user has paid for through a shared link, each with the payment time. */
  paidLinks: { order: string; at: number }[]
  /** True if the user has declined notifications on Android. The app then never asks again. */
  tongzhiquanxian: boolean
  /** Whether the user agrees to personalised notifications and ads. */
  checked: boolean
  /** Time at which the app was last moved to the background. */
  hidden: number
  /** The deep link that last started the app. After a restart, Android can send the same link again. */
  startedBy: string
  /** Ids of the notifications that the user has opened. The phone can report the same tap again. */
  notices: string[]
  /** Time until which the app doesn't use the phone's address service, because the phone couldn't reach it. */
  noAddresses: number
  /** Id of this phone for the city's voucher draw. */
  phoneId: string
  /**
   * True while the photo picker is open. If this is still true when the app starts, Android closed the app while the
   * user chose a photo.
   */
  choosing: boolean
  /** One entry for each unread chat message. */
  unread: { from_uid: number }[]
  user_id: number
  /** Previous search keywords. */
  historyList: string[]
  doorDupplyChaincarInfo: unknown
  /** Type of the door supplier whose store the user visited last. */
  merchant_type: number | string
  /** Status of the user's registration as a research expert, as of the latest request. */
  teamstatus: number
  /** The app sends this value to the server when the user deletes a freight address, but never sets it. */
  appid: string
  /** A date such as "5-3" (3 May) on which this phone took part in the city's voucher draw. */
  [day: `${number}-${number}`]: 1
  /** Reference to a password in the phone's secure storage. Only `secrets` reads and writes these values. */
  [secret: `secret:${string}`]: string

  /** Place of work from the user's latest job offer. The form for the next job offer suggests the same place. */
  positionData: { address1: string; address2: string; longitude: string; latitude: string }

  /** Current campus card: id of the school. */
  merchant_id: number | string
  /** Current campus card: code of the school in the campus card system. */
  school_sc_code: string
  /** Current campus card: card number or student number. */
  student_code: string
  /** Current campus card: 1 if the school uses the campus card system called Bashu. */
  bashu: number
  /** Student number that the user has entered for a school. The key is the id of the school. */
  [school: `${number}`]: { name: string; merchant_id: number | string }

  /** Id of the residential community that the user looked at last. */
  shop_id: number | string
  /** The user's account for reporting problems in a residential community to the authorities. */
  whistleDate: { id?: number | string; user_name?: string; mobile?: string }

  /** The user's member data for the shop that only sells to members. The shop's order page needs this data. */
  vantelMembersInfo: { type?: number | string; name?: string; phone?: string; address?: string }

  /** The freight order whose route this phone is recording. */
  trajectories: { show: true; order_id: number | string; id?: number | string }
  /** The route that this phone has recorded so far. */
  trajectoriesList: TrajectoryPoint[]
}

/**
 * Keys of values that belong to the phone instead of the user. The app keeps these values when another user signs in.
 */
const deviceKeys: string[] = [
  'openid',
  'paidLinks',
  'tongzhiquanxian',
  'checked',
  'hidden',
  'startedBy',
  'notices',
  'noAddresses',
  'phoneId',
  'choosing',
  // Contains unconfirmed actions of all users, each with the user's id.
  'unsure',
] satisfies (keyof Stored)[]

function belongsToPhoneNotUser(key: string) {
  // A key such as "5-3" is the date on which this phone took part in a voucher draw.
  const isVoucherDrawDate = /^\d+-\d+$/.test(key)
  return deviceKeys.includes(key) || isVoucherDrawDate
}

/**
 * Keys whose values the app archives when the user signs out, and restores when the same user signs in again. Values
 * that a guest has stored are kept for the user who signs in next.
 *
 * Each key belongs to a group. The app restores the values of a group together, so that a campus card never gets the
 * password of another card.
 */
const archiveGroups: { [Key in keyof Stored]?: string } = {
  merchant_id: 'card',
  school_sc_code: 'card',
  student_code: 'card',
  bashu: 'card',
  'secret:student_password': 'card',
  'secret:school_number': 'cards',
  shop_id: 'community',
  whistleDate: 'whistle',
  vantelMembersInfo: 'member',
  trajectories: 'way',
  trajectoriesList: 'way',
}

/** Returns the archive group of a key, or undefined if the app doesn't archive its value. */
function findArchiveGroup(key: string) {
  // Each school's student number is stored under the school's id, and forms its own archive group.
  const isSchoolId = /^\d+$/.test(key)
  return isSchoolId ? key : archiveGroups[key as keyof Stored]
}

/** Returns whether a key belongs to an archived value. Such keys start with the user's id, as in "7/student_code". */
const isArchivedKey = (key: string) => /^\d+\//.test(key)

/**
 * Returns the local storage. Returns undefined if the browser blocks cookies, because any access to `localStorage` then
 * throws an error.
 */
function findLocalStorage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const disk = findLocalStorage()
/** Values that couldn't be written to the local storage. They are lost when the app closes. */
const inMemory = new Map<string, string>()

const readStoredText = (key: string) => inMemory.get(key) ?? disk?.getItem(key)
const getStoredKeys = () => [...new Set([...Object.keys(disk ?? {}), ...inMemory.keys()])]

function deleteStoredKey(key: string) {
  inMemory.delete(key)
  disk?.removeItem(key)
}

function writeStoredText(key: string, text: string) {
  deleteStoredKey(key)
  if (!disk) {
    inMemory.set(key, text)
    return
  }
  try {
    disk.setItem(key, text)
  } catch {
    // The local storage is full.
    inMemory.set(key, text)
  }
}

function renameStoredKey(oldKey: string, newKey: string) {
  const text = readStoredText(oldKey)!
  // Delete the old value first. There might not be enough space for two copies of a large value, such as a recorded
  // route.
  deleteStoredKey(oldKey)
  writeStoredText(newKey, text)
}

/** Adds the user's id to the keys of all values that the app restores when the same user signs in again. */
function archiveUserValues(userId: number) {
  for (const key of getStoredKeys()) {
    const canBeArchived = findArchiveGroup(key) !== undefined
    if (canBeArchived) renameStoredKey(key, `${userId}/${key}`)
  }
}

/** Typed access to the local storage, which contains values as JSON text. Invalid JSON counts as a missing value. */
export const storage = {
  get<K extends keyof Stored>(key: K): Stored[K] | undefined {
    const text = readStoredText(key)
    if (text === undefined || text === null) return undefined
    try {
      return JSON.parse(text) as Stored[K]
    } catch {
      return undefined
    }
  },
  set<K extends keyof Stored>(key: K, value: Stored[K]) {
    writeStoredText(key, JSON.stringify(value))
  },
  remove(...keys: (keyof Stored)[]) {
    for (const key of keys) deleteStoredKey(key)
  },
  /** Returns all stored values as JSON text, including the archived values of other users. */
  takeSnapshot: () => Object.fromEntries(getStoredKeys().map((key) => [key, readStoredText(key)!])),
  /** Replaces all stored values with the values from `takeSnapshot`. */
  restoreSnapshot(snapshot: Record<string, string>) {
    for (const key of getStoredKeys()) deleteStoredKey(key)
    for (const [key, text] of Object.entries(snapshot)) writeStoredText(key, text)
  },
  /**
   * Archives the values of the previous user, and restores the values of the new user. Values that the new user has
   * just stored as a guest replace the archived values of the same group.
   */
  switchToUser(id: number) {
    const previousId = storage.get('user_id')
    if (previousId === id) return
    if (previousId) archiveUserValues(previousId)
    storage.set('user_id', id)

    const storedKeys = getStoredKeys()
    const guestGroups = new Set(storedKeys.map(findArchiveGroup))
    const archivePrefix = `${id}/`
    for (const archivedKey of storedKeys.filter((key) => key.startsWith(archivePrefix))) {
      const key = archivedKey.slice(archivePrefix.length)
      if (guestGroups.has(findArchiveGroup(key))) deleteStoredKey(archivedKey)
      else renameStoredKey(archivedKey, key)
    }
  },
  /** Archives some of the user's values and deletes the others. Keeps the values that belong to the phone. */
  clearUserData() {
    const userId = storage.get('user_id')
    if (userId) archiveUserValues(userId)
    for (const key of getStoredKeys()) {
      // The values of a signed-in user were archived above. Any other value that can be archived comes from a guest,
      // and the next user to sign in keeps this value.
      const isGuestValue = findArchiveGroup(key) !== undefined
      const shouldKeep = belongsToPhoneNotUser(key) || isArchivedKey(key) || isGuestValue
      if (!shouldKeep) deleteStoredKey(key)
    }
  },
}
