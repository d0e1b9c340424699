import { beforeEach, expect, test } from 'vitest'
import { store } from '@/store'
import { useMerchantForm, useUserForm } from './profile'

beforeEach(() => store.$reset())

test('a form that was opened before anybody signed in shows what is kept of him, beside what he has typed', () => {
  const form = useUserForm((user) => ({
    name: user.user_nickname ?? '',
    address: store.merchantInfo.merchant_address ?? '',
  }))
  form.name = '小满'
  store.getUserInfo({ id: 101, user_nickname: '林小满' })
  store.getMerchantInfo({ merchant_address: '槐花巷12号' })
  expect(form).toEqual({ name: '小满', address: '槐花巷12号' })
})

test('a merchant whom the server refused at first still fills the form', () => {
  store.getUserInfo({ id: 101 })
  store.$patch({ merchantKnown: true })
  const form = useUserForm(() => ({ card: store.merchantInfo.cash_card_no ?? '', code: '' }))
  form.code = '1234'
  store.getMerchantInfo({ id: 11, cash_card_no: '6222' })
  expect(form).toEqual({ card: '6222', code: '1234' })
})

test('what is kept of a merchant stands in its form before he himself is known, and all else only with him', () => {
  const card = () => ({ card: store.merchantInfo.cash_card_no ?? '' })
  const ofMerchant = useMerchantForm(card)
  const ofBoth = useUserForm(({ sex = 0 }) => ({ ...card(), sex }))
  ofBoth.sex = 1
  store.getMerchantInfo({ id: 11, cash_card_no: '6222' })
  expect([ofMerchant, ofBoth]).toEqual([{ card: '6222' }, { card: '', sex: 1 }])
  store.getUserInfo({ id: 101, sex: 0 })
  expect(ofBoth).toEqual({ card: '6222', sex: 1 })
})
