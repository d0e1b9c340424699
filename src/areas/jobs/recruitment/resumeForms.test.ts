/*
 * Feeds records through the rows of `resumeKinds`, `personRows` and `payRange` and asks
 * `useFormFields` for its verdict. Entry cases lay changed fields over a complete record, then
 * compare both the result of `check()` and the words passed to the mocked `toast`. The clock is
 * frozen because the rows for periods compare months with the current one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFormFields } from '@/components/form/useFormFields'
import { payRange, personRows, resumeKinds, type ResumeKindName } from './resumeForms'

const toast = vi.hoisted(() => vi.fn<(words: string) => void>())
vi.mock('@/common/feedback', async (actual) => ({ ...(await actual<object>()), toast }))

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-10-15T12:00:00') }))
afterEach(() => void vi.useRealTimers())

const months = { start_time: '2024-03', end_time: '2025-01' }
const complete: Record<ResumeKindName, Record<string, string>> = {
  work: { ...months, company_name: '春芽水果店', position: '店员', industry: '零售', salary: '4000', content: '收银' },
  education: { ...months, name: '重庆工商大学', education: '3', major: '会计', content: '开过小店' },
  project: { ...months, name: '线上接龙', position: '负责人', content: '一天六十单' },
  training: { ...months, name: '就业中心', content: '门店管理' },
  certificate: { name: '食品安全管理员', time: '去年' },
}

// A case without words must pass. With October 2026 as the current month, ending in 2026-10 is
// still allowed and 2026-11 is not. If both months lie ahead in the wrong order, the complaint
// about the order wins, and of two empty fields the earlier row is reported.
test.each<[ResumeKindName, Record<string, string>, string?]>([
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
])('%s with %o: %s', (kind, changed, words) => {
  const form = { ...complete[kind], ...changed }
  expect(useFormFields(form, resumeKinds[kind].rows(form)).check()).toBe(!words)
  expect(toast.mock.lastCall?.[0]).toBe(words)
  // Forgets the last call, since the next case may expect no toast at all and would otherwise read
  // these words.
  toast.mockReset()
})

test.each([
  ['phone', '13800000001', true],
  ['phone', '1380000000', false],
  ['phone', '12800000001', false],
  ['email', 'li.wei+job@mail.example.com', true],
  ['email', 'li.wei@example', false],
  ['email', 'li wei@example.com', false],
])('as %s, %s is right: %s', (name, value, right) => {
  expect(useFormFields({ [name]: value }, personRows).check(name)).toBe(right)
})

// As text, "900" would come after "1000", so the first case fails unless the amounts are compared
// as numbers.
test.each([
  ['900', '1000', true],
  ['5000', '5000', true],
  ['1000', '900', false],
])('pay may go from %s to %s: %s', (salary_one, salary_two, right) => {
  const form = { salary_one, salary_two }
  expect(useFormFields(form, [payRange(form, '薪资', ['', '', '请正确填写'])]).check()).toBe(right)
})
