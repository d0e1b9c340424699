import { expect, test } from 'vitest'
import { callApi, logIn } from '../../../server/testing'
import { isFor } from './roles'

const herd = 'pages/buysellcattle/cunlanmes'
const cases = 'pages/buysellcattle/doctorcheck'
const market = 'pages/buysellcattle/alllist'

test.each([
  ['吴春生', '13800000003', true, false],
  ['one of his staff', '13800000014', true, false],
  ['his vet', '13800000012', false, true],
  ['a farmer who is a vet', '13800000013', true, true],
  ['the owner of another shop', '13800000002', false, false],
])('%s gets in where he has a part', async (_who, mobile, runs, heals) => {
  const { data } = await callApi('/api/niu/checkAuth', {}, await logIn(mobile))
  expect([herd, cases, market].map((page) => isFor(page as typeof herd, data.auth))).toEqual([runs, heals, true])
})
