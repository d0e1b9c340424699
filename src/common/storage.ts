import type { TrajectoryPoint } from '@/records/place'

/**
 * Type of each value in the phone's local storage, by key. Areas of the app can add keys by extending this interface.
 */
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
  /** Orders for doors that the user has paid through a shared link, each with the time of the payment. */
  paidLinks: { order: string; at: number }[]
  /** True if the user has declined to allow notifications on Android. The app then never asks again. */
  tongzhiquanxian: boolean
  /** Whether the user agrees to personalised notifications and ads. */
  checked: boolean
  /** Time at which the app was last moved to the background. */
  hidden: number
  /** The deep link that last started the app. Android can deliver the same link again after a restart. */
  startedBy: string
  /** Ids of the notifications that the user has opened. The phone can deliver the same notification again. */
  notices: string[]
  /**
   * Time until which the app doesn't ask the phone for addresses, because the phone can't reach its address service.
   */
  noAddresses: number
  /** Id of this phone for the city's voucher draw. */
  phoneId: string
  /** True while the photo picker is open. Still true after a restart if Android closed the app in the meantime. */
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
  /** Sent to the server when the user deletes a freight address. The app never sets this value. */
  appid: string
  /** A date such as "5-3" (3 May) on which this phone took part in the city's voucher draw. */
  [day: `${number}-${number}`]: 1
  /** Location of a password in the phone's secure storage. Only `secrets` reads and writes these values. */
  [secret: `secret:${string}`]: string

  /** Place of work in the user's latest job offer, which the form for the next job offer suggests. */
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

  /** The user's data in the shop for members, which its order page needs. */
  vantelMembersInfo: { type?: number | string; name?: string; phone?: string; address?: string }

  /** The freight order whose route this phone is recording. */
  trajectories: { show: true; order_id: number | string; id?: number | string }
  /** The route that this phone has recorded so far. */
  trajectoriesList: TrajectoryPoint[]
}

/** Keys of values that belong to the phone instead of the user. They stay in place when another user signs in. */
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
  // Unconfirmed actions, each with the id of its user.
  'unsure',
] satisfies (keyof Stored)[]

function isDeviceKey(key: string) {
  const isVoucherDrawDate = /^\d+-\d+$/.test(key)
  return deviceKeys.includes(key) || isVoucherDrawDate
}

/**
 * Keys whose values the app archives when the user signs out, and restores when the same user signs in again. Values
 * from before the login are kept for the new user. All other values are deleted when the user signs out.
 *
 * Keys in the same group are only archived and restored together. Otherwise, a campus card could get the password of
 * another card.
 */
const userKeyGroups: { [Key in keyof Stored]?: string } = {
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

/** Returns the group of a key, or undefined if its value isn't archived. */
function findKeyGroup(key: string) {
  const isSchoolId = /^\d+$/.test(key)
  return isSchoolId ? key : userKeyGroups[key as keyof Stored]
}

/** Archived keys start with the id of their user: "7/student_code". */
const isArchivedKey = (key: string) => /^\d+\//.test(key)

/** Returns undefined if the browser blocks cookies, because even reading `localStorage` then throws an error. */
function findLocalStorage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const disk = findLocalStorage()
/** Values that don't fit on the disk, or all values if the browser blocks local storage. They are lost on a restart. */
const inMemory = new Map<string, string>()

const readStoredText = (key: string) => inMemory.get(key) ?? disk?.getItem(key)
const getStoredKeys = () => [...new Set([...Object.keys(disk ?? {}), ...inMemory.keys()])]

function deleteStoredKey(key: string) {
  inMemory.delete(key)
  disk?.removeItem(key)
}

function writeStoredText(key: string, text: string) {
  deleteStoredKey(key)
  try {
    disk!.setItem(key, text)
  } catch {
    inMemory.set(key, text)
  }
}

function renameStoredKey(oldKey: string, newKey: string) {
  const text = readStoredText(oldKey)!
  // Delete the old value first. There might not be enough space for two copies of a long recorded route.
  deleteStoredKey(oldKey)
  writeStoredText(newKey, text)
}

function archiveUserValues(userId: number) {
  for (const key of getStoredKeys()) {
    if (findKeyGroup(key)) renameStoredKey(key, `${userId}/${key}`)
  }
}

/** Local storage with types and JSON conversion. Invalid JSON counts as a missing value. */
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
  /** Replaces all stored values with those of a snapshot. */
  restoreSnapshot(snapshot: Record<string, string>) {
    for (const key of getStoredKeys()) deleteStoredKey(key)
    for (const [key, text] of Object.entries(snapshot)) writeStoredText(key, text)
  },
  /**
   * Archives the values of the previous user and restores those of the new one. If the new user has just stored
   * something as a guest, that replaces the archived values of the same group.
   */
  switchToUser(id: number) {
    const previousId = storage.get('user_id')
    if (previousId === id) return
    if (previousId) archiveUserValues(previousId)
    storage.set('user_id', id)

    const storedKeys = getStoredKeys()
    const guestGroups = new Set(storedKeys.map(findKeyGroup))
    const archivePrefix = `${id}/`
    for (const archivedKey of storedKeys.filter((key) => key.startsWith(archivePrefix))) {
      const key = archivedKey.slice(archivePrefix.length)
      if (guestGroups.has(findKeyGroup(key))) deleteStoredKey(archivedKey)
      else renameStoredKey(archivedKey, key)
    }
  },
  /**
   * Archives the user's values and deletes everything else about the user. Keeps the values of the phone and of guests.
   */
  clearUserData() {
    const userId = storage.get('user_id')
    if (userId) archiveUserValues(userId)
    for (const key of getStoredKeys()) {
      const isKept = isDeviceKey(key) || findKeyGroup(key) || isArchivedKey(key)
      if (!isKept) deleteStoredKey(key)
    }
  },
}
