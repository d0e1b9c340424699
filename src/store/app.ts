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
import { persist } from '@/runtime/persist'
import { discardHiddenPages, discardTabs } from '@/runtime/stack'
import { chat } from './chat'
import { pinia } from './pinia'

declare module '@/runtime/events' {
  interface AppEvents {
    /** Somebody signed out or in. Timers and kept lists of the former user end here; tabs are made anew by themselves. */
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

/** What stays, whoever is signed in. */
const createDeviceState = () => ({
  host: settings.host as string,
  protocolStr: settings.protocol as string,
  staticPath: settings.staticPath as string,
  APPType: settings.edition,
  /** Where uploaded pictures are served; known once the server has answered at start-up. */
  httpImg: '',
  /** Current coupon campaign. */
  batch: '99' as string | number,
  visitorInfo: { loaction: createEmptyLocation() },
  chosenCity: undefined as { city: string; cityCode: string } | undefined,
  /** Client id of this phone at the push service. */
  cid: '',
  /** While true, a link from another app opens its page when the app comes to the front. */
  timerflag: true,
})

/** What the next user must not find: all of it starts anew when somebody signs out or in. */
const createUserState = () => ({
  /** Somebody is signed in. A kept login counts until the server refuses it. */
  login: Boolean(storage.get('token_mobile')),
  token: '',
  accessToken: '',
  accountId: '',
  userInfo: {} as UserRecord,
  merchantInfo: {} as MerchantRecord,
  /** The server has said whether he has a merchant; see `waitForUser`. */
  merchantKnown: false,
  /** When it first refused to, in ms. */
  merchantRefused: 0,
  /** Matchmaking member. */
  loveInfo: {} as DatingMember,
  /** Recruiting enterprise. */
  recruitmentInfo: null as { name?: string; img?: string } | null,
  t_memberCard: null as MembershipRecord | null,

  /** Goods lines of a purchase that skips the cart, for the order page. */
  oneGood: [] as unknown[],

  /** The chat server has accepted the connection. */
  socketOpen: false,
  /** The account chats on another phone; don't reconnect. */
  YDlogin: false,

  /** Outside smart-device platform, which is sent this text until it has given a token. */
  apcosToken: '66',
  ApcosDevices: {} as unknown,
  ApcosDevices_admin: null as unknown,

  /** Parties of a freight order. */
  send_address: {} as FreightAddress,
  get_user_address: {} as FreightAddress,
  fahuoUser: {} as Partial<FreightContact>,
  shouhuoUser: {} as Partial<FreightContact>,
  tuijianUser: {} as Partial<FreightContact>,
  trajectories: { show: false, order_id: '' },
  /** A trajectory is being recorded. */
  trajectoriesShow: false,
})

/** Whose pages stand there, if not a guest's. */
let lastUserId: number | undefined

/** What one page has left there for the next, or has found out for all that follow it. */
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
 * The app's one global state: who is signed in, where the phone is, and the few things that one
 * page leaves for the next. Only the tokens outlive the app, which `loginIn` keeps in storage, and for half an
 * hour what stands in `persistedFields`. Signed out, the records are empty; `login` tells whether somebody is signed in.
 */
const useStore = defineStore('app', {
  state: () => ({ ...createDeviceState(), ...createUserState() }),

  actions: {
    /**
     * Signs a user in: with a token after a login, without one when the kept login is restored. Tells whether the pages
     * that stand there are somebody else's. Whose login has ended finds his as he left them; nobody else does.
     */
    loginIn({ user_info, token, osToken }: LoginReply) {
      const isAnother = Boolean(token && lastUserId && !isSameNumber(lastUserId, user_info?.id))
      if (isAnother) this.forgetTyped()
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
      return isAnother
    },

    /** The same step under the name that the launch uses. */
    login_in(reply: LoginReply) {
      this.loginIn(reply)
    },

    /** The phone has put back what it had lost of the login. */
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

    /** Somebody uses the app with a login, which may have ended: he hasn't signed out. */
    hasUser: () => Boolean(storage.get('token_mobile') || lastUserId),

    /** In another tab of the browser somebody else has signed in, and all that is sent from here would be sent as his. */
    isAnothers() {
      const user = storage.get('user_id')
      return Boolean(user && lastUserId && !isSameNumber(user, lastUserId))
    },

    /** What one user was about to do is no business of the next. */
    forgetTyped() {
      discardHiddenPages()
      chat.outgoing = []
    },

    /** Nothing of one user may reach the next: not his records, not his chats, and not what stands on his pages. */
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

    /** Tells the server which phone to push to, as soon as both the phone and the user are known. */
    sendCid() {
      if (this.login && this.cid) void api._setIsLoad(false).user.setCid({ cid: this.cid })
    },

    getUserInfo(user: UserRecord | null) {
      this.userInfo = user ?? {}
      if (!this.userInfo.id) return
      lastUserId = this.userInfo.id
      // The server knows him, whatever it said before.
      this.login = true
      storage.switchToUser(this.userInfo.id)
    },
    getMerchantInfo(merchant: MerchantRecord | null) {
      this.merchantInfo = merchant ?? {}
      this.merchantKnown = true
    },
    /** So it may say that he has none, or have a bad moment: only a refusal some seconds later tells. */
    refuseMerchant() {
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
    httpImgd(address: string) {
      this.httpImg = address
    },
    setBatch(batch: string | number) {
      this.batch = batch
    },
    seOneGood(lines: unknown[]) {
      this.oneGood = lines
    },
    /** A city that the user chose stays. */
    getUserLocation(location: LocationRecord) {
      this.visitorInfo.loaction = { ...location, address: { ...location.address, ...this.chosenCity } }
    },
    /** The user chose another city; the phone's coordinates stay. */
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
    set: (kept) => Object.assign(store, kept),
  }),
  'store',
)

// Whoever signs in after the phone has closed the app may be somebody else.
persist(
  {
    get user() {
      return lastUserId
    },
    set user(kept) {
      lastUserId = kept
    },
  },
  'lastUser',
)
// Whose things the phone holds. Only now, so that it counts as a change and is written down: the login page takes his id from
// the phone while his pages still lie below it.
lastUserId = storage.get('user_id')

// His records stay: he may be back in a minute. The login page forgets them.
$on('loginExpired', () => void (store.login = false))
