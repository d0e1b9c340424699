/*
 * Runs each status pair through the three functions of `gates.ts`, where `true` grants access and
 * a text refuses it.
 */
import { expect, test } from 'vitest'
import { mayLook, mayPost, stateWords } from './gates'

// An empty text refuses too: status 9 may not look, yet gets no reason.
test.each([
  // status, user_status, how it stands, may look at others, may post
  [1, 0, '', true, true],
  ['1', '0', '', true, true],
  [1, 1, '', '你已被禁用,联系客服了解详情', true],
  [0, 0, '未认证,请先实名认证', '你还没认证', '未认证,请先实名认证'],
  [2, 0, '审核不通过', '你未通过审核', '审核不通过'],
  [3, 0, '审核中', '审核中', '审核中'],
  [9, 0, '被禁用', '', '被禁用'],
  [undefined, undefined, '', '', ''],
])('a member with status %s and user status %s', (status, user_status, words, look, post) => {
  expect(stateWords(status)).toBe(words)
  expect(mayLook({ status, user_status })).toBe(look)
  expect(mayPost({ status, user_status })).toBe(post)
})
