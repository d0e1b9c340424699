/*
 * Checks the rules for choosing options, the hint about the limit and the errors on submitting a
 * vote. The limits come as numbers or as strings, and both must work.
 */
import { expect, test } from 'vitest'
import { findVoteError, formatVoteLimit, getVoteOptionsAfterTap } from './votes'

const singleChoice = { vote_type: 1, vote_num: 1 }
const twoChoices = { vote_type: '2', vote_num: '2' }

test.each([
  ['replaces the chosen option if only one is allowed', ['a'], 'b', singleChoice, ['b']],
  ['keeps the chosen option if only one is allowed', ['a'], 'a', singleChoice, ['a']],
  ['adds a second option', ['a'], 'b', twoChoices, ['a', 'b']],
  ['refuses an option beyond the limit', ['a', 'b'], 'c', twoChoices, undefined],
  ['removes a chosen option', ['a', 'b'], 'a', twoChoices, ['b']],
] as const)('a tap %s', (_, chosenOptions, tappedOption, limit, expectedOptions) => {
  // The copy turns the readonly tuple from `as const` into the mutable array that the parameter
  // type requires.
  expect(getVoteOptionsAfterTap([...chosenOptions], tappedOption, limit)).toEqual(expectedOptions)
})

// An undefined count means that the user hasn't tapped yet. A count of 0 gives the number left
// instead: 2 - 0 = 2.
test.each([
  [singleChoice, undefined, '单选'],
  [twoChoices, undefined, '多选，你最多可以投2张票'],
  [twoChoices, 1, '你还可以投1张票'],
  [twoChoices, 0, '你还可以投2张票'],
])('describes the limit %o after %s chosen options as "%s"', (vote, chosenCount, text) =>
  expect(formatVoteLimit(vote, chosenCount)).toBe(text),
)

const now = Date.now() / 1000
const validBallot = { is_vote: 2, end_time: now + 60, chosenCount: 1, limit: twoChoices }
// Each row overrides fields of a valid ballot. The second row breaks three rules at once, and the
// earliest check must win.
test.each([
  ['', {}],
  ['你已经投过票了', { is_vote: 1, end_time: now - 60, chosenCount: 0 }],
  ['投票已结束', { end_time: now - 60, chosenCount: 0 }],
  ['请选择投票项目', { chosenCount: 0 }],
  ['最多选择2项', { chosenCount: 3 }],
])('reports "%s" before other errors of a vote', (error, invalidFields) =>
  expect(findVoteError({ ...validBallot, ...invalidFields })).toBe(error),
)
