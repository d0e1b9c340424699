/*
 * Tests how forms and saves cope with data that arrives late or out of date. The form tests write
 * directly to the shared store and expect open forms to fill in without losing edits. The last
 * test saves against a server that keeps returning old data.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { storage } from '@/common/storage'
import { store } from '@/store'
import { saveAndReloadUser, saveMerchant, useMerchantForm, useUserForm } from './profile'
import { $getUserInfo } from './user'

beforeEach(() => store.$reset())

test('fills in the saved values after a login without replacing the user’s input', () => {
  const form = useUserForm((user) => ({
    name: user.user_nickname ?? '',
    address: store.merchantInfo.merchant_address ?? '',
  }))
  form.name = '小满'
  store.getUserInfo({ id: 101, user_nickname: '林小满' })
  // This merchant has no id, so the form's watcher sees 'none' instead, which still fills the
  // untouched address.
  store.getMerchantInfo({ merchant_address: '槐花巷12号' })
  expect(form).toEqual({ name: '小满', address: '槐花巷12号' })
})

test('fills in the merchant’s values even if the server first reported no merchant', () => {
  store.getUserInfo({ id: 101 })
  // The form's watcher therefore starts at 'none' and fills nothing yet. The id 11 later changes
  // that value, which triggers the fill.
  store.$patch({ merchantKnown: true })
  const form = useUserForm(() => ({ card: store.merchantInfo.cash_card_no ?? '', code: '' }))
  form.code = '1234'
  store.getMerchantInfo({ id: 11, cash_card_no: '6222' })
  expect(form).toEqual({ card: '6222', code: '1234' })
})

test('fills in merchant forms before the user has loaded, but user forms only afterwards', () => {
  const getCard = () => ({ card: store.merchantInfo.cash_card_no ?? '' })
  const merchantForm = useMerchantForm(getCard)
  const userForm = useUserForm(({ sex = 0 }) => ({ ...getCard(), sex }))
  userForm.sex = 1
  store.getMerchantInfo({ id: 11, cash_card_no: '6222' })
  expect([merchantForm, userForm]).toEqual([{ card: '6222' }, { card: '', sex: 1 }])
  store.getUserInfo({ id: 101, sex: 0 })
  expect(userForm).toEqual({ card: '6222', sex: 1 })
})

test('keeps saved data if the server still returns the old data, but only for the same user and for some seconds', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const accepted = { code: 1, msg: '', data: null } as const
  const oldUser = { id: 101, bill_company_name: '旧公司', balance: 5 }
  // Each reply is a fresh copy, so changes to the stored user can't alter `oldUser`, which the
  // assertions use.
  vi.spyOn(api.user, 'userInfo').mockImplementation(async () => ({ ...accepted, data: { ...oldUser } }) as never)
  vi.spyOn(api.merchant, 'getMerchant').mockImplementation(
    async () => ({ ...accepted, msg: { id: 11, merchant_phone: '1', cash_card_no: '6222' } }) as never,
  )
  vi.spyOn(api.merchant, 'MerchantEditor').mockResolvedValue(accepted as never)
  store.loginIn({ token: 'first', user_info: { id: 101, balance: 3 } })

  // Code 0 keeps the new name out of the store, but the reload still runs: the balance goes from 3
  // to 5.
  await saveAndReloadUser(Promise.resolve({ ...accepted, code: 0 }), { bill_company_name: '被拒绝的公司' })
  expect(store.userInfo).toEqual(oldUser)
  await saveAndReloadUser(Promise.resolve(accepted), { bill_company_name: '新公司' })
  expect(store.userInfo).toEqual({ ...oldUser, bill_company_name: '新公司' })
  // The reload returns card 6222, but the saved 6228 wins. `code` and `is_bank` must not reach the
  // store.
  await saveMerchant(() => ({ cash_card_no: '6228', code: '123456', is_bank: 1 }), {})
  expect(store.merchantInfo).toEqual({ id: 11, merchant_phone: '1', cash_card_no: '6228' })
  // After the second change, the app still remembers the first one.
  await $getUserInfo()
  expect(store.userInfo).toEqual({ ...oldUser, bill_company_name: '新公司' })

  vi.advanceTimersByTime(11_000)
  await $getUserInfo()
  expect(store.userInfo).toEqual(oldUser)
  const saving = saveAndReloadUser(Promise.resolve(accepted), { bill_company_name: '新公司' })
  // Switching the token while the request is pending makes the reply count as another user's, so
  // its name isn't copied.
  storage.set('token_mobile', 'second')
  await saving
  expect(store.userInfo).toEqual(oldUser)
  vi.useRealTimers()
})
