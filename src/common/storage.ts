import type { TrajectoryPoint } from '@/records/place'

/** What the app keeps on the phone. An area adds its own keys here, with the type of their value. */
export interface Stored {
  token_mobile: string
  talent_token: string
  /** Who was signed in to the talent portal last; his password is a secret. */
  talent_user_account: string
  /** Whose password there may be set anew, and the number that has proved it. They go once that is over. */
  account: string
  t_mobile: string
  accessToken: string
  accountId: string
  openid: string
  /** Door orders that were paid by a link: number and amount, and when. */
  paidLinks: { order: string; at: number }[]
  /** The user declined to allow notifications (Android); never ask again. */
  tongzhiquanxian: boolean
  /** Whether pushed messages and adverts may be chosen for the user. */
  checked: boolean
  /** When the app went to the back last. */
  hidden: number
  /** The link that has started the app last, and the notices that have led somewhere: the phone may bring them again. */
  startedBy: string
  notices: string[]
  /** Until then the phone isn't asked for addresses: it reaches nobody who knows them. */
  noAddresses: number
  /** The id that this phone sends with the city's voucher draws; see `getPhoneId`. */
  phoneId: string
  /** The phone's album is open, or was when the phone closed the app. */
  choosing: boolean
  /** One entry for each received chat message that has not been read. */
  unread: { from_uid: number }[]
  user_id: number
  historyList: string[]
  doorDupplyChaincarInfo: unknown
  /** The kind of the door supplier whose store was seen last. */
  merchant_type: number | string
  /** How the user's registration as a research expert was judged when the server was asked last. */
  teamstatus: number
  /** Sent when a freight address is deleted; the app itself never sets it. */
  appid: string
  /** On that day, "5-3", a voucher of the city was drawn with this phone. */
  [day: `${number}-${number}`]: 1
  /** Where the phone keeps a secret: `secrets` in @/platform/secrets reads and writes it. */
  [secret: `secret:${string}`]: string

  /** Where the last position that was published is. */
  positionData: { address1: string; address2: string; longitude: string; latitude: string }

  /** The pupil's card that is signed in: its school, that school's code, and the card's number. */
  merchant_id: number | string
  school_sc_code: string
  student_code: string
  bashu: number
  /** The pupil's number that is remembered for a school, under that school's id. */
  [school: `${number}`]: { name: string; merchant_id: number | string }

  /** The residential community that was looked at last. */
  shop_id: number | string
  /** The account by which a community's party organisation calls on the departments. */
  whistleDate: { id?: number | string; user_name?: string; mobile?: string }

  /** Who the user is in the members' shop, for the page on which he orders. */
  vantelMembersInfo: { type?: number | string; name?: string; phone?: string; address?: string }

  /** The way that is being recorded on this phone, and where it has led so far. */
  trajectories: { show: true; order_id: number | string; id?: number | string }
  trajectoriesList: TrajectoryPoint[]
}

/** What belongs to the phone, whoever holds it. */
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
  // Each entry knows its user.
  'unsure',
] satisfies (keyof Stored)[]
const isDeviceKey = (key: string) => deviceKeys.includes(key) || /^\d+-\d+$/.test(key)

/**
 * What is kept for a user until he signs in again: nobody else finds it meanwhile. A guest takes his along when he
 * signs in. Keys of one name go together, so that no card gets another's password. All other keys go with their user.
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
const getKeyGroup = (key: string) => (/^\d+$/.test(key) ? key : userKeyGroups[key as keyof Stored])

/** Of somebody who isn't here now, "7/student_code". */
const isArchivedKey = (key: string) => /^\d+\//.test(key)

/** Reading its name alone fails where cookies are blocked. */
function openLocalStorage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const disk = openLocalStorage()
/** What the disk doesn't take, since it is full or forbidden, lasts as long as the app. */
const inMemory = new Map<string, string>()

const read = (key: string) => inMemory.get(key) ?? disk?.getItem(key)
const getAllKeys = () => [...new Set([...Object.keys(disk ?? {}), ...inMemory.keys()])]

function erase(key: string) {
  inMemory.delete(key)
  disk?.removeItem(key)
}

function write(key: string, text: string) {
  erase(key)
  try {
    disk!.setItem(key, text)
  } catch {
    inMemory.set(key, text)
  }
}

function moveValue(from: string, to: string) {
  const text = read(from)!
  // First, because a long way may not fit in twice.
  erase(from)
  write(to, text)
}

function archiveUserValues(user: number) {
  for (const key of getAllKeys()) if (getKeyGroup(key)) moveValue(key, `${user}/${key}`)
}

/** Typed local storage. What can't be read counts as absent. */
export const storage = {
  get<K extends keyof Stored>(key: K): Stored[K] | undefined {
    const text = read(key)
    if (text === undefined || text === null) return undefined
    try {
      return JSON.parse(text) as Stored[K]
    } catch {
      return undefined
    }
  },
  set<K extends keyof Stored>(key: K, value: Stored[K]) {
    write(key, JSON.stringify(value))
  },
  remove(...keys: (keyof Stored)[]) {
    for (const key of keys) erase(key)
  },
  /** All that is kept, and what puts it back. */
  takeSnapshot: () => Object.fromEntries(getAllKeys().map((key) => [key, read(key)!])),
  restoreSnapshot(all: Record<string, string>) {
    for (const key of getAllKeys()) erase(key)
    for (const [key, text] of Object.entries(all)) write(key, text)
  },
  /** The user is known: he finds what is kept for him. What he has done as a guest just now counts more. */
  switchToUser(id: number) {
    const before = storage.get('user_id')
    if (before === id) return
    if (before) archiveUserValues(before)
    storage.set('user_id', id)
    const keys = getAllKeys()
    const guests = new Set(keys.map(getKeyGroup))
    const mine = `${id}/`
    for (const place of keys.filter((key) => key.startsWith(mine))) {
      const key = place.slice(mine.length)
      if (guests.has(getKeyGroup(key))) erase(place)
      else moveValue(place, key)
    }
  },
  /** The user leaves, and what the phone knew of him; but not what is kept for him, or for a guest. */
  clearUserData() {
    const user = storage.get('user_id')
    if (user) archiveUserValues(user)
    for (const key of getAllKeys()) {
      if (!isDeviceKey(key) && !getKeyGroup(key) && !isArchivedKey(key)) erase(key)
    }
  },
}
