import { beforeEach, expect, test } from 'vitest'
import { store } from '@/store'
import { useMerchantForm, useUserForm } from './profile'

beforeEach(() => store.$reset())

test('fills in the saved values after a login without replacing the user’s input', () => {
  const form = useUserForm((user) => ({
    name: user.user_nickname ?? '',
    address: store.merchantInfo.merchant_address ?? '',
  }))
  form.name = '小满'
  store.getUserInfo({ id: 101, user_nickname: '林小满' })
  store.getMerchantInfo({ merchant_address: '槐花巷12号' })
  expect(form).toEqual({ name: '小满', address: '槐花巷12号' })
})

test('fills in the merchant’s values even if the server first reported no merchant', () => {
  store.getUserInfo({ id: 101 })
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
