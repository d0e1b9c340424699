/** What the app keeps on the phone. An area adds its own keys here, with the type of their value. */
export interface Stored {
  token_mobile: string
  talent_token: string
  accessToken: string
  accountId: string
  openid: string
  /** The user declined to allow notifications (Android); never ask again. */
  tongzhiquanxian: boolean
  /** Whether pushed messages and adverts may be chosen for the user. */
  checked: boolean
  /** The home tab has been drawn since the launch, so a tapped push can open its page at once. */
  index: boolean
  /** Target of a push tapped before that; the home tab opens it. */
  pushurl: string
  /** One entry for each received chat message that has not been read. */
  unread: { from_uid: number }[]
  user_id: number
  historyList: string[]
  doorDupplyChaincarInfo: unknown
  /** On that day, "5-3", a voucher of the city was drawn with this phone. */
  [day: `${number}-${number}`]: 1
}

/** What belongs to the phone, whoever holds it. All other keys go with the user who leaves. */
const ofPhone: string[] = ['openid', 'tongzhiquanxian', 'checked', 'index', 'pushurl'] satisfies (keyof Stored)[]
const isOfPhone = (key: string) => ofPhone.includes(key) || /^\d+-\d+$/.test(key)

/** Typed local storage. What can't be read counts as absent. */
export const storage = {
  get<K extends keyof Stored>(key: K): Stored[K] | undefined {
    const text = localStorage.getItem(key)
    if (text === null) return undefined
    try {
      return JSON.parse(text) as Stored[K]
    } catch {
      return undefined
    }
  },
  set<K extends keyof Stored>(key: K, value: Stored[K]) {
    localStorage.setItem(key, JSON.stringify(value))
  },
  remove(...keys: (keyof Stored)[]) {
    for (const key of keys) localStorage.removeItem(key)
  },
  forgetUser() {
    for (const key of Object.keys(localStorage)) if (!isOfPhone(key)) localStorage.removeItem(key)
  },
}
