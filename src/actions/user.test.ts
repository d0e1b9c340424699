import { beforeEach, expect, test, vi } from 'vitest'
import { api, NoAnswer } from '@/api'
import { storage } from '@/common/storage'
import { chat, store } from '@/store'
import { $getUserInfo, keepChatOpen, restoreLogin, userKnown } from './user'

vi.mock('@/runtime', () => ({ push: vi.fn() }))
const userInfo = vi.spyOn(api.user, 'userInfo')
const getMerchant = vi.spyOn(api.merchant, 'getMerchant')
const openChat = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
const answer = (id?: number, code = 1) => ({ code, msg: '', data: id ? { id } : null }) as never

beforeEach(() => {
  store.forgetUser()
  storage.set('token_mobile', 'first')
  store.login = true
  userInfo.mockReset().mockResolvedValue(answer(1))
  getMerchant.mockReset().mockResolvedValue({ code: 1, msg: { id: 5 }, data: null } as never)
  openChat.mockClear()
})

test.each([$getUserInfo, restoreLogin])('a late answer does not bring back who has left', async (load) => {
  let arrive!: (answer: never) => void
  userInfo.mockReturnValue(new Promise((resolve) => (arrive = resolve)) as never)
  const loading = load()
  store.loginIn({ token: 'second', user_info: { id: 2 } })
  arrive(answer(1))
  await loading
  expect(store.userInfo).toEqual({ id: 2 })
  store.forgetUser()
  expect(store).toMatchObject({ login: false, userInfo: {} })
})

test('what was lost at the start is asked for again until it is known, once at a time', async () => {
  userInfo.mockRejectedValueOnce(new NoAnswer('lost'))
  await expect(userKnown()).rejects.toBeInstanceOf(NoAnswer)
  expect(store.login).toBe(true)
  keepChatOpen()
  keepChatOpen()
  await userKnown()
  expect(userInfo).toHaveBeenCalledTimes(2)
  expect(store).toMatchObject({ userInfo: { id: 1 }, merchantInfo: { id: 5 } })
  expect(openChat).toHaveBeenCalled()
  await userKnown()
  expect(userInfo).toHaveBeenCalledTimes(2)
})

test('a server that is busy signs nobody out, and takes nobody his shop', async () => {
  userInfo.mockResolvedValueOnce(answer(undefined, 0))
  getMerchant.mockResolvedValueOnce({ code: 0, msg: '系统繁忙' } as never)
  await expect(userKnown()).rejects.toBeInstanceOf(NoAnswer)
  expect(store).toMatchObject({ login: true, merchantKnown: false })
  await userKnown()
  expect(store).toMatchObject({ login: true, userInfo: { id: 1 }, merchantInfo: { id: 5 } })
})

test('a word that comes in place of a shop is none', async () => {
  getMerchant.mockResolvedValueOnce({ code: 1, msg: '成功', data: null } as never)
  await userKnown()
  expect(store.merchantInfo).toEqual({})
})
