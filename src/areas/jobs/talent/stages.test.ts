/*
 * Runs the stage functions on applications built from bare status codes, and checks label, step,
 * decisions and correctability together. Separate cases cover rating and the choice of one
 * application from several.
 */
import { expect, test } from 'vitest'
import { chosenOf, isCorrectable, isUnrated, stateOf, stepOf } from './stages'

/**
 * A short array leaves the later codes undefined. They become NaN in the stage functions and match
 * no status, like a stage that hasn't begun.
 */
const application = ([status, last_status, handle_status, last_handle_status]: number[]) => ({
  status,
  last_status,
  handle_status,
  last_handle_status,
})

// In the last row, label and step differ: `stateOf` doesn't read `handle_status`, while `stepOf`
// needs a 2 there to reach step 5.
test.each([
  [[1], '受理:审核中', 0, {}, false],
  [[3], '受理:不通过', 1, { 1: false }, true],
  [[2], undefined, 1, { 1: true }, false],
  [[2, 1], '复审:审核中', 2, { 1: true }, false],
  [[2, 3], '复审:不通过', 3, { 1: true, 3: false }, true],
  [[2, 2], undefined, 3, { 1: true, 3: true }, false],
  [[2, 2, 1], undefined, 4, { 1: true, 3: true }, false],
  [[2, 2, 1, 1], '办理中', 4, { 1: true, 3: true }, false],
  [[2, 2, 2, 1], '办理中', 4, { 1: true, 3: true }, false],
  [[2, 2, 2, 2], '办结', 5, { 1: true, 3: true }, false],
  [[2, 2, 0, 2], '办结', 3, { 1: true, 3: true }, false],
])('an application at %j is called %s and stands at step %i', (codes, label, at, passed, correctable) => {
  const one = application(codes)
  expect(stateOf(one)?.[0]).toBe(label)
  expect(stepOf(one)).toEqual({ at, passed })
  expect(isCorrectable(one)).toBe(correctable)
})

test('what is done is rated once', () => {
  expect(isUnrated({ last_handle_status: 2, comment: 4 })).toBe(true)
  expect(isUnrated({ last_handle_status: 2, comment: 3 })).toBe(false)
})

test('a service shows the last application that is not done, unless one is named', () => {
  const all = [
    { id: 1, last_handle_status: 1 },
    { id: 2, last_handle_status: 0 },
    { id: 3, last_handle_status: 2 },
  ]
  // ID 3 comes later but is done, so the search from the end stops at 2.
  expect(chosenOf(all)?.id).toBe(2)
  expect(chosenOf(all, '3')?.id).toBe(3)
  // An ID that isn't in the list doesn't fall back to an unfinished application.
  expect(chosenOf(all, '9')).toBeUndefined()
  expect(chosenOf(all.slice(2))).toBeUndefined()
})
