/*
 * Checks the farm roles from end to end: each user logs in on the test server, and the role it
 * returns goes through `canOpenFarmPage`.
 */
import { expect, test } from 'vitest'
import { callApi, logIn } from '../../../server/testing'
import { canOpenFarmPage } from './roles'

const adminPage = 'pages/buysellcattle/cunlanmes'
const vetPage = 'pages/buysellcattle/doctorcheck'
/**
 * Missing from `requiredAccess`, so it has to open even for the owner of another shop.
 */
const publicPage = 'pages/buysellcattle/alllist'

test.each([
  ['the farmer', '13800000003', true, false],
  ['one of his staff', '13800000014', true, false],
  ['his vet', '13800000012', false, true],
  ['a farmer who is also a vet', '13800000013', true, true],
  ['the owner of another shop', '13800000002', false, false],
])('lets %s open only the pages for his role on the farm', async (_user, mobile, isAdmin, isVet) => {
  const { data } = await callApi('/api/niu/checkAuth', {}, await logIn(mobile))
  const pages = [adminPage, vetPage, publicPage] as const
  // The results follow the order of `pages`: the farmer gets [true, false, true].
  expect(pages.map((page) => canOpenFarmPage(page, data.auth))).toEqual([isAdmin, isVet, true])
})
