import { expect, test } from 'vitest'
import { choose, faultOf, howMany } from './votes'

const single = { vote_type: 1, vote_num: 1 }
const two = { vote_type: '2', vote_num: '2' }

test.each([
  ['moves the only mark', ['a'], 'b', single, ['b']],
  ['keeps the only mark', ['a'], 'a', single, ['a']],
  ['adds a second one', ['a'], 'b', two, ['a', 'b']],
  ['has no room for a third', ['a', 'b'], 'c', two, undefined],
  ['takes one away again', ['a', 'b'], 'a', two, ['b']],
] as const)('a tap %s', (_what, chosen, option, limit, then) => {
  expect(choose([...chosen], option, limit)).toEqual(then)
})

test.each([
  [single, undefined, '单选'],
  [two, undefined, '多选，你最多可以投2张票'],
  [two, 1, '你还可以投1张票'],
  [two, 0, '你还可以投2张票'],
])('%o with %s chosen says %s', (vote, chosen, words) => expect(howMany(vote, chosen)).toBe(words))

const now = Date.now() / 1000
const right = { is_vote: 2, end_time: now + 60, chosen: 1, limit: two }
test.each([
  ['', {}],
  ['你已经投过票了', { is_vote: 1, end_time: now - 60, chosen: 0 }],
  ['投票已结束', { end_time: now - 60, chosen: 0 }],
  ['请选择投票项目', { chosen: 0 }],
  ['最多选择2项', { chosen: 3 }],
])('says "%s" first', (words, wrong) => expect(faultOf({ ...right, ...wrong })).toBe(words))
