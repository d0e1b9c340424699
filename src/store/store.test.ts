/*
 * Checks what the account store keeps, restores and deletes when users sign in, change and sign
 * out. All tests share one `store`, `chat` and `stack`, so `beforeEach` empties the storage, the
 * store and the recorded push ids. It leaves `stack` alone, so a test about pages fills the stack
 * itself. The server call for push ids and the opening of pages are replaced by mocks, which
 * record what the store asks for.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { storage } from '@/common/storage'
import { $on } from '@/runtime/events'
import { stack } from '@/runtime/stack'
import { chat, store } from '.'

/**
 * Vitest moves `vi.mock` above the imports. Its factory can only use `opened` because `vi.hoisted`
 * creates the mock function equally early.
 */
const opened = vi.hoisted(() => vi.fn())
vi.mock('@/runtime', () => ({ push: opened }))
/** The push ids that the app has sent to the server, each with the login token at that time. */
const sentPushIds: unknown[] = []
// Reads the token from the storage at the moment of the call. The recorded pairs therefore also
// prove that the store saves a new token before it sends the push id.
vi.spyOn(api.user, 'setCid').mockImplementation(async ({ cid }) => {
  sentPushIds.push([storage.get('token_mobile'), cid])
  return { code: 1, msg: '', data: null }
})

const login = (id: number) => store.loginIn({ token: `token-${id}`, user_info: { id } })

beforeEach(() => {
  localStorage.clear()
  store.$reset()
  // Empties the array in place, because the mock above keeps writing to this same array.
  sentPushIds.length = 0
})

test('tells the server the phone’s push id once the id and the user are both known, and for each user who signs in', () => {
  login(1)
  expect(sentPushIds).toEqual([])
  // User 1 is already signed in, so the id goes out at once with `token-1`. The next login sends
  // the same id again with `token-2`, without another `setCid`.
  store.setCid('phone')
  login(2)
  expect(sentPushIds).toEqual([
    ['token-1', 'phone'],
    ['token-2', 'phone'],
  ])
})

test('restores a stored login without a new token', () => {
  storage.set('token_mobile', 'kept')
  // Passes no token, so `kept` can only come from the storage.
  store.login_in({ user_info: { id: 1 } })
  expect(store).toMatchObject({ login: true, token: 'kept', userInfo: { id: 1 } })
})

test('deletes all data of the previous user when a different user signs in', () => {
  login(1)
  store.getMerchantInfo({ id: 5 })
  store.seOneGood([{ id: 7 }])
  store.setTmember({ lv: 1 })
  store.sendaddress({ city: '青禾县' })
  store.getuseraddress({ city: '青禾县' })
  store.chat_login_out(true)
  storage.set('historyList', ['药'])
  // Unlike the search history, this entry has to survive the change of user.
  storage.set('openid', 'phone')
  chat.chatList = [{ id: 1 }]
  // Listens only after the first login, so that the count covers nothing but the change from user
  // 1 to user 2.
  const onUserChanged = vi.fn()
  const stop = $on('userChanged', onUserChanged)
  login(2)
  // Unsubscribes before the expectations, so that a failing one leaves no listener behind for
  // later tests.
  stop()
  expect(onUserChanged).toHaveBeenCalledOnce()
  expect(store).toMatchObject({
    userInfo: { id: 2 },
    oneGood: [],
    t_memberCard: null,
    YDlogin: false,
  })
  expect([store.merchantInfo, store.send_address, store.get_user_address]).toEqual([{}, {}, {}])
  expect(chat.chatList).toEqual([])
  expect([storage.get('historyList'), storage.get('openid')]).toEqual([undefined, 'phone'])
})

test('keeps the pages below the login page only if the same user signs in again', () => {
  const form = { id: 'form', path: 'pages/infomation/report' }
  const top = { id: 'login', path: 'pages/login/login' }
  Object.assign(stack, { alive: [form, top], top })
  login(2)
  // Forgets the user without a change of user: id 2 returns and both pages stay. Only the login
  // with id 3 removes the form below the login page.
  store.forgetUser()
  login(2)
  expect(stack.alive).toHaveLength(2)
  login(3)
  expect(stack.alive).toHaveLength(1)
})

test('deletes all tokens and the pages below the login page when the user signs out', async () => {
  const addressPage = { id: 'addresses', path: 'pages/my/set/address/address_detail' }
  const loginPage = { id: 'login', path: 'pages/login/login' }
  Object.assign(stack, { alive: [addressPage], top: addressPage })
  // `push` is a mock and opens nothing, so this puts the login page on the stack in its place. It
  // must be set up before `login_out`, which then removes the address page below.
  opened.mockImplementationOnce(async () => {
    Object.assign(stack, { alive: [addressPage, loginPage], top: loginPage })
  })
  storage.set('talent_token', 'talent')
  login(1)
  await store.login_out()
  expect([store.login, store.token, store.userInfo]).toEqual([false, '', {}])
  // A missing key gives null, so `??` goes on to the second token. The result is null only if both
  // are gone.
  expect(localStorage.getItem('token_mobile') ?? localStorage.getItem('talent_token')).toBeNull()
  expect(opened).toHaveBeenCalledWith('pages/login/login')
  expect(stack.alive).toEqual([loginPage])
})

test('keeps the phone’s coordinates when the user chooses another city, and the city when the location updates after a login', () => {
  store.visitorInfo.loaction.longitude = 106
  store.cityselect({ cityName: '成都市', cityCode: '028' })
  const chosenCity = { city: '成都市', cityCode: '028' }
  expect(store.visitorInfo.loaction).toMatchObject({ longitude: 106, address: chosenCity })
  login(1)
  const { address } = store.visitorInfo.loaction
  // Reports a different city together with new coordinates. The longitude has to change from 106
  // to 107, while the chosen city stays, even though a login came in between.
  store.getUserLocation({ longitude: 107, latitude: 29, address: { ...address, city: '重庆市', cityCode: '023' } })
  expect(store.visitorInfo.loaction).toMatchObject({ longitude: 107, address: chosenCity })
})
