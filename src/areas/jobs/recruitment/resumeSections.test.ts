/*
 * Checks the validation rules in `resumeSections`, `applicantFields` and `createSalaryFields` by
 * running them through `useFormFields`, as a form would. Section cases modify a valid entry and
 * expect either a pass without a toast or one particular error message. Time and `toast` are
 * replaced, so results depend neither on today's date nor on a real message being displayed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFormFields } from '@/components/form/useFormFields'
import { applicantFields, createSalaryFields, resumeSections, type ResumeSectionName } from './resumeSections'

/**
 * `vi.mock` is hoisted above the imports, so its factory can only use `toast` if that is hoisted
 * as well.
 */
const toast = vi.hoisted(() => vi.fn<(text: string) => void>())
vi.mock('@/common/feedback', async (importOriginal) => ({ ...(await importOriginal<object>()), toast }))

// Makes 2026-10 the current month, the latest one that an entry may end in.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-10-15T12:00:00') }))
afterEach(() => void vi.useRealTimers())

const period = { start_time: '2024-03', end_time: '2025-01' }
const validEntries: Record<ResumeSectionName, Record<string, string>> = {
  work: { ...period, company_name: '春芽水果店', position: '店员', industry: '零售', salary: '4000', content: '收银' },
  education: { ...period, name: '重庆工商大学', education: '3', major: '会计', content: '开过小店' },
  project: { ...period, name: '线上接龙', position: '负责人', content: '一天六十单' },
  training: { ...period, name: '就业中心', content: '门店管理' },
  certificate: { name: '食品安全管理员', time: '去年' },
}

// The valid education entry has level "3", so clearing its major is an error, but with level "1"
// the same gap is accepted. The project that starts in 2025-02 fails because the valid entry ends
// in 2025-01.
test.each<[ResumeSectionName, Record<string, string>, string?]>([
  ['work', {}],
  ['work', { start_time: '2026-10', end_time: '2026-10' }],
  ['work', { end_time: '2026-11' }, '请选择正确的结束时间'],
  ['work', { start_time: '2026-12', end_time: '2026-11' }, '请选择正确的时间'],
  ['work', { position: '', salary: '' }, '请填写担任职位'],
  ['work', { industry: '' }, '请填写所属行业'],
  ['education', {}],
  ['education', { major: '' }, '请填写专业'],
  ['education', { major: '', education: '1' }],
  ['education', { start_time: '' }, '请选择开始时间'],
  ['project', {}],
  ['project', { start_time: '2025-02' }, '请选择项目正确的项目时间'],
  ['project', { end_time: '2027-01' }, '请选择正确的结束时间'],
  ['training', {}],
  ['training', { end_time: '', content: '' }, '请选择培训结束时间'],
  ['certificate', {}],
  ['certificate', { time: '' }, '请填写获取时间'],
])('validates an entry of the %s section with %o: %s', (section, changes, errorMessage) => {
  const form = { ...validEntries[section], ...changes }
  // Both calls get the same object, because the month check and the condition for the major read
  // other fields from it.
  expect(useFormFields(form, resumeSections[section].createFormEntries(form)).check()).toBe(!errorMessage)
  expect(toast.mock.lastCall?.[0]).toBe(errorMessage)
  toast.mockReset()
})

// Passing a name to `check` limits it to that field; the other required fields are missing from
// this form.
test.each([
  ['phone', '13800000001', true],
  ['phone', '1380000000', false],
  ['phone', '12800000001', false],
  ['email', 'li.wei+job@mail.example.com', true],
  ['email', 'li.wei@example', false],
  ['email', 'li wei@example.com', false],
])('validates the %s "%s": %s', (name, value, isValid) => {
  expect(useFormFields({ [name]: value }, applicantFields).check(name)).toBe(isValid)
})

test.each([
  ['900', '1000', true],
  ['5000', '5000', true],
  ['1000', '900', false],
])('validates a salary from %s to %s: %s', (salary_one, salary_two, isValid) => {
  const form = { salary_one, salary_two }
  // Only `maxTooLow` needs a text, since both amounts are filled in. Equal amounts count as a
  // valid range.
  const errorMessages = { minMissing: '', maxMissing: '', maxTooLow: '请正确填写' }
  expect(useFormFields(form, [createSalaryFields(form, '薪资', errorMessages)]).check()).toBe(isValid)
})
