/*
 * Pins down how the stage codes of an application turn into a status tag, a progress step and the
 * permission to correct or rate it. The codes come from four fields that are filled one after
 * another, and the table walks through them from the first review to completion.
 */
import { expect, test } from 'vitest'
import {
  findApplicationByIdOrLastUnfinished,
  findApplicationStatusTag,
  getApplicationProgress,
  canRateService,
  canCorrectApplication,
} from './applicationStages'

/**
 * Takes the codes by position and leaves the rest undefined: `[2, 1]` means `status` 2 and
 * `last_status` 1, with no handling yet.
 */
const createApplication = ([status, last_status, handle_status, last_handle_status]: number[]) => ({
  status,
  last_status,
  handle_status,
  last_handle_status,
})

// In the two reviews, 1 is pending, 2 passed and 3 rejected. Thus `[2, 3]` gives true for step 1,
// false for step 3, and allows a correction. Label and step can diverge: `[2, 2, 0, 2]` is
// labelled as completed but stays at step 3.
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
])(
  'shows an application with the stages %j as %s, at step %i',
  (stageStatuses, label, currentStep, results, canCorrect) => {
    const application = createApplication(stageStatuses)
    expect(findApplicationStatusTag(application)?.label).toBe(label)
    expect(getApplicationProgress(application)).toEqual({ currentStep, results })
    expect(canCorrectApplication(application)).toBe(canCorrect)
  },
)

test('asks for a rating of completed applications, but only once', () => {
  expect(canRateService({ last_handle_status: 2, comment: 4 })).toBe(true)
  expect(canRateService({ last_handle_status: 2, comment: 3 })).toBe(false)
})

test('shows the last application that is not completed, unless the page was opened with an ID', () => {
  const applications = [
    { id: 1, last_handle_status: 1 },
    { id: 2, last_handle_status: 0 },
    { id: 3, last_handle_status: 2 },
  ]
  // ID 3 comes last but is completed, so the choice falls on 2, whose status 0 counts as
  // unfinished.
  expect(findApplicationByIdOrLastUnfinished(applications)?.id).toBe(2)
  expect(findApplicationByIdOrLastUnfinished(applications, '3')?.id).toBe(3)
  // An unknown ID finds nothing instead of falling back to an unfinished application.
  expect(findApplicationByIdOrLastUnfinished(applications, '9')).toBeUndefined()
  expect(findApplicationByIdOrLastUnfinished(applications.slice(2))).toBeUndefined()
})
