import { defineStore } from 'pinia'
import { computed } from 'vue'
import { api } from '@/api'
import { isSameNumber } from '@/common/numeric'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import { secrets } from '@/platform/secrets'
import type { DatingMember } from '@/records/dating'
import type { FreightAddress, FreightContact } from '@/records/freight'
import type { MerchantRecord } from '@/records/merchant'
import type { LocationRecord } from '@/records/place'
import type { LoginReply, MembershipRecord, UserRecord } from '@/records/user'
import { push } from '@/runtime'
import { $emit, $on } from '@/runtime/events'
import { discardHiddenPages, discardTabs } from '@/runtime/navigation'
import { persist } from '@/runtime/persist'
import { chat } from './chat'
import { pinia } from './pinia'

declare module '@/runtime/events' {
  interface AppEvents {
    /**
     * A user has signed in or out. Listeners have to stop their timers and discard the previous user's data. Vue
     * components on the main tabs don't need to listen, because the app recreates these tabs.
     */
    userChanged: undefined
  }
}

const createEmptyLocation = (): LocationRecord => ({
  longitude: '',
  latitude: '',
  address: {
    country: '',
    province: '',
    city: '',
    district: '',
    street: '',
    streetNum: '',
    poiName: '',
    cityCode: '',
  },
})

/** Creates the part of the state that doesn't depend on the signed-in user. */
const createDeviceState = () => ({
  host: settings.host as string,
  protocolStr: settings.protocol as string,
  staticPath: settings.staticPath as string,
  APPType: settings.edition,
  /** Base URL of uploaded images. Empty until the server has sent the URL, shortly after the app starts. */
  httpImg: '',
  /** Id of the current campaign for city vouchers. */
  batch: '99' as string | number,
  visitorInfo: { loaction: createEmptyLocation() },
  /** City that the user has chosen instead of the phone's location. */
  chosenCity: undefined as { city: string; cityCode: string } | undefined,
  /** Id of this phone for push notifications. */
  cid: '',
  /** Whether a deep link may open its page when the app returns to the foreground. */
  timerflag: true,
})

/** Creates the part of the state that is reset when a user signs in or out, so that the next user can't see it. */
const createUserState = () => ({
  /** Whether a user is signed in. A stored login counts as valid until the server rejects it. */
  login: Boolean(storage.get('token_mobile')),
  token: '',
  accessToken: '',
  accountId: '',
  userInfo: {} as UserRecord,
  merchantInfo: {} as MerchantRecord,
  /** Whether the app knows if the user has a shop. If the user has no shop, `merchantInfo` stays empty. */
  merchantKnown: false,
  /** Time in milliseconds at which the server first replied with an error to the request for the user's shop. */
  merchantRefused: 0,
  /** The user's dating profile. */
  loveInfo: {} as DatingMember,
  /** The company for which the user publishes job offers. */
  recruitmentInfo: null as { name?: string; img?: string } | null,
  /** The user's membership of the platform. */
  t_memberCard: null as MembershipRecord | null,

  /** Products that the user buys without adding them to the cart. The order page reads them. */
  oneGood: [] as unknown[],

  /** Whether the chat server has accepted the connection. */
  socketOpen: false,
  /** Whether the user has opened the chat on another phone. If so, the app doesn't reconnect automatically. */
  YDlogin: false,

  /** Token for the external smart home platform. The platform expects "66" until it has issued a token. */
  apcosToken: '66',
  /** The user's smart home devices. */
  ApcosDevices: {} as unknown,
  /** All devices that the operator has registered with the smart home platform. */
  ApcosDevices_admin: null as unknown,

  /** Address of the sender for a new freight order. */
  send_address: {} as FreightAddress,
  /** Address of the recipient for a new freight order. */
  get_user_address: {} as FreightAddress,
  /** Contact that the user has chosen for the sender's address. */
  fahuoUser: {} as Partial<FreightContact>,
  /** Contact that the user has chosen for the recipient's address. */
  shouhuoUser: {} as Partial<FreightContact>,
  /** Contact that the user recommends as the driver of a freight order. */
  tuijianUser: {} as Partial<FreightContact>,
  trajectories: { show: false, order_id: '' },
  /** Whether the phone is recording the route of a freight order. */
  trajectoriesShow: false,
})

/**
 * Id of the user who opened the current pages, or undefined for a guest. Keeps its value when the login expires, so
 * that the same user can sign in again and continue on these pages.
 */
let lastUserId: number | undefined

/**
 * Fields to restore after the phone has closed the app in the background, because the restored pages need these fields.
 */
const persistedFields = [
  'visitorInfo',
  'chosenCity',
  'recruitmentInfo',
  't_memberCard',
  'oneGood',
  'ApcosDevices',
  'ApcosDevices_admin',
  'send_address',
  'get_user_address',
  'fahuoUser',
  'shouhuoUser',
  'tuijianUser',
] as const

/**
 * The global state of the app: the signed-in user, the phone's location, and data that one page passes to the next.
 *
 * Most of the state is lost when the app closes. `loginIn` writes the login tokens to `storage`, and `persistedFields`
 * are restored for up to half an hour.
 */
const useStore = defineStore('app', {
  state: () => ({ ...createDeviceState(), ...createUserState() }),

  actions: {
    /**
     * Signs in a user. The reply only contains a token after a new login, not when the app restores a stored login.
     *
     * Returns true if the current pages belong to a different user. The app then discards these pages. If the same user
     * signs in again, the pages stay unchanged.
     */
    loginIn({ user_info, token, osToken }: LoginReply) {
      const isNewLogin = Boolean(token)
      const isOtherUser = isNewLogin && Boolean(lastUserId) && !isSameNumber(lastUserId, user_info?.id)
      if (isOtherUser) this.forgetTyped()
      if (token) {
        this.forgetUser()
        storage.set('token_mobile', token)
        if (osToken) {
          storage.set('accessToken', osToken.accessToken)
          storage.set('accountId', osToken.accountId)
        }
      }
      this.login = true
      this.getUserInfo(user_info)
      this.token = storage.get('token_mobile') ?? ''
      this.accessToken = storage.get('accessToken') ?? ''
      this.accountId = storage.get('accountId') ?? ''
      this.sendCid()
      return isOtherUser
    },

    /** Does the same as `loginIn`, but returns nothing. The app calls this when it restores a stored login. */
    login_in(reply: LoginReply) {
      this.loginIn(reply)
    },

    /** Reads the login from `storage` again. Call this after `storage.restoreSnapshot`. */
    findLogin() {
      this.login = Boolean(storage.get('token_mobile'))
      lastUserId = storage.get('user_id')
    },

    async login_out() {
      this.forgetUser()
      lastUserId = undefined
      await push('pages/login/login')
      this.forgetTyped()
    },

    /** Returns whether a user has signed in and not signed out since, even if the login has expired. */
    hasUser: () => Boolean(storage.get('token_mobile') || lastUserId),

    /** Returns whether the user was signed in, but the login has expired since. */
    hasExpiredLogin() {
      return !this.login && this.hasUser()
    },

    /**
     * Returns whether a different user has signed in from another browser tab. All tabs share the login, so this tab
     * would send its requests on behalf of that user.
     */
    isAnothers() {
      const currentUserId = storage.get('user_id')
      return Boolean(currentUserId && lastUserId && !isSameNumber(currentUserId, lastUserId))
    },

    /** Discards the previous user's open pages, unsent input and undelivered chat messages. */
    forgetTyped() {
      discardHiddenPages()
      chat.outgoing = []
    },

    /** Deletes all data about the user from the app, including passwords, chats and the content of the main tabs. */
    forgetUser() {
      chat.clearChats()
      storage.clearUserData()
      secrets.sweep().catch(console.info)
      Object.assign(this, createUserState())
      discardTabs()
      $emit('userChanged', undefined)
    },

    setCid(cid: string) {
      this.cid = cid
      this.sendCid()
    },

    /**
     * Tells the server where to send the user's push notifications. Does nothing until the user has signed in and the
     * push service has assigned an id to the phone.
     */
    sendCid() {
      if (this.login && this.cid) void api._setIsLoad(false).user.setCid({ cid: this.cid })
    },

    getUserInfo(user: UserRecord | null) {
      this.userInfo = user ?? {}
      if (!this.userInfo.id) return
      lastUserId = this.userInfo.id
      // The server has just sent the user's data, so the login is valid, even if the server rejected it earlier.
      this.login = true
      storage.switchToUser(this.userInfo.id)
    },
    getMerchantInfo(merchant: MerchantRecord | null) {
      this.merchantInfo = merchant ?? {}
      this.merchantKnown = true
    },
    /**
     * Handles an error reply to the request for the user's shop. Usually, the error means that the user has no shop. It
     * can also be a temporary problem, so only assume that there is no shop if the server still sends an error more
     * than two seconds later.
     */
    handleMerchantError() {
      this.merchantRefused ||= Date.now()
      this.merchantKnown ||= Date.now() - this.merchantRefused > 2000
    },
    getLoveInfo(member: DatingMember) {
      this.loveInfo = member
    },
    getRecruitCompany(company: { name?: string; img?: string } | null) {
      this.recruitmentInfo = company
    },
    setTmember(membership: MembershipRecord | null) {
      this.t_memberCard = membership
    },
    httpImgd(url: string) {
      this.httpImg = url
    },
    setBatch(batch: string | number) {
      this.batch = batch
    },
    seOneGood(lines: unknown[]) {
      this.oneGood = lines
    },
    /** Updates the phone's location, but keeps the city if the user has chosen another one. */
    getUserLocation(location: LocationRecord) {
      this.visitorInfo.loaction = { ...location, address: { ...location.address, ...this.chosenCity } }
    },
    /** Changes the city to the one that the user has chosen. The phone's coordinates stay the same. */
    cityselect({ cityName, cityCode }: { cityName: string; cityCode: string }) {
      this.chosenCity = { city: cityName, cityCode }
      Object.assign(this.visitorInfo.loaction.address, this.chosenCity)
    },
    cardTimerStatus(flag: boolean) {
      this.timerflag = flag
    },
    chat_login_out(flag: boolean) {
      this.YDlogin = flag
      if (!flag) this.socketOpen = true
    },
    setSoketOpen(flag: boolean) {
      this.socketOpen = flag
    },
    doorDupplyChaincarInfo(cart: unknown) {
      storage.set('doorDupplyChaincarInfo', cart)
    },
    sendaddress(address: FreightAddress) {
      this.send_address = address
    },
    getuseraddress(address: FreightAddress) {
      this.get_user_address = address
    },
    setFahuoUser(contact: Partial<FreightContact>) {
      this.fahuoUser = contact
    },
    setShouhuoUser(contact: Partial<FreightContact>) {
      this.shouhuoUser = contact
    },
    setTuijianUser(contact: Partial<FreightContact>) {
      this.tuijianUser = contact
    },
    setTrajectoriesShow(flag: boolean) {
      this.trajectoriesShow = flag
    },
  },
})

export const store = useStore(pinia)
persist(
  computed({
    get: () => Object.fromEntries(persistedFields.map((name) => [name, store[name]])),
    set: (restoredFields) => Object.assign(store, restoredFields),
  }),
  'store',
)

// Also restore the id of the user who opened the restored pages, because a different user could sign in next.
persist(
  {
    get user() {
      return lastUserId
    },
    set user(restoredId) {
      lastUserId = restoredId
    },
  },
  'lastUser',
)
// Set the id after calling `persist`, which only saves later changes. Restoring the id from `storage` isn't enough,
// because the login page deletes `user_id` from `storage` while the user's pages are still open below the login page.
lastUserId = storage.get('user_id')

// When the login expires, keep the user's data, because the same user will probably sign in again. The login page
// deletes the data if necessary.
$on('loginExpired', () => void (store.login = false))
