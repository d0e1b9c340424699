/*
 * Checks that each card system's replies come out in one common form, whichever system a school
 * uses. Each test puts canned replies on the `api.school` methods, picks a system with `systemOf`
 * and compares what `load` or `entries` makes of them. The cases cover the choice of system,
 * blocked cards, the hours for top-ups, the list of transactions and the period that is asked for.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { systemOf, type CardLogin } from './systems'

const login: CardLogin = { school: '', code: '101', account: '7', password: 'secret' }
/**
 * Wraps the data in a successful reply with code 1. It returns the spy, so that a test can also
 * check the parameters of the call.
 */
const answer = (method: keyof typeof api.school, data: unknown) =>
  vi.spyOn(api.school, method).mockResolvedValue({ code: 1, msg: '', data } as never)

/**
 * Noon lies within the hours in which the first system takes money, so a refusal at this time
 * comes from the state of the card.
 */
const noon = new Date(2026, 11, 23, 12)
// One test fakes the clock, which would otherwise stay fixed for whatever runs after it.
afterEach(() => void vi.useRealTimers())

/**
 * Balances differ in unit: 12345 here is in cents and must show as "123.45", and the 5 in `dongl`
 * as "0.05", while 12.5 in `dl` is already in yuan.
 */
const sx = { ACC_NO: 31, ACC_NAME: '小雨', ACC_STATE: '正常', ACC_MONEY: 12345 }
const dl = { data: { accNum: 'a1', accName: '小雨', idNo: '500101201203040012', cardStatusNum: '1', balance: 12.5 } }
const dongl = { data: { accountno: 600131, empname: '小雨', cardstat: '正常', cardje: 5 } }
const bashu = { info: { obj: { name: '小雨', acctId: 'A7', acctAmt: '8.00', status: '110' } } }
const own = { code: '7', name: '小雨', balance: '86.50' }

// The flag matters only for a school without a system of its own: 2359 and 2329 keep theirs
// although it is true, while 12 changes from Bashu to the platform's cards when it is false. Ids
// may be numbers or text. Where `number` is masked to its last four digits, as in "***0131",
// `account` keeps the full value for later requests.
test.each([
  [2356, false, 'SXSearchStudent', sx, { number: '31', balance: '123.45', account: 31 }],
  ['2359', true, 'DLSearchStudent', dl, { number: '***0012', balance: '12.5', account: 'a1' }],
  [2329, true, 'DonLSearchStudent', dongl, { number: '***0131', balance: '0.05', account: 600131 }],
  ['2313', false, 'FengxSearchStudent', dongl, { number: '***0131', balance: '0.05', account: 600131 }],
  [12, true, 'searchBashuStudent', bashu, { number: '', balance: '8.00', account: 'A7' }],
  [12, false, 'QgetMoney', own, { number: '7', balance: '86.50', account: '7' }],
] as const)('school %s, with the flag %s, asks %s', async (school, flag, method, data, card) => {
  answer(method, data)
  const { data: found } = await systemOf(school, flag).load({ ...login, school })
  expect(found).toMatchObject({ ...card, name: '小雨', lost: '' })
  expect(found!.closed(noon)).toBe('')
})

const reported = '您已处于挂失状态'
const closed = '账户挂失无法充值'
/**
 * The later `status` replaces the "110" of the fixture, even when it is undefined.
 */
const state = (status?: string) => ({ info: { obj: { ...bashu.info.obj, status } } })
// `lost` and `closed` are separate answers: a card with "停用" shows that status but still takes
// money. For Bashu the third flag decides, so "00", which has none, counts as reported lost just
// like "001".
test.each([
  [2356, 'SXSearchStudent', { ...sx, ACC_STATE: '冻结' }, '冻结', '您处于冻结状态无法充值'],
  [2359, 'DLSearchStudent', { data: { ...dl.data, cardStatusNum: 2 } }, reported, closed],
  [2329, 'DonLSearchStudent', { data: { ...dongl.data, cardstat: '挂失' } }, '挂失', closed],
  [2313, 'FengxSearchStudent', { data: { ...dongl.data, cardstat: '停用' } }, '停用', ''],
  [12, 'searchBashuStudent', state('001'), reported, closed],
  [12, 'searchBashuStudent', state('00'), reported, closed],
  // Without its flags a card can be reported lost, but gets no money.
  [12, 'searchBashuStudent', state(), '', closed],
] as const)('school %s: %s with a card that is no good', async (school, method, data, lost, refusal) => {
  answer(method, data)
  const { data: found } = await systemOf(school, true).load(login)
  expect([found!.lost, found!.closed(noon)]).toEqual([lost, refusal])
})

// The reply itself has code 1, so `load` has to recognize the name and turn it into a failure with
// code 0.
test('the platform agrees to a pupil whom it has not found', async () => {
  answer('QgetMoney', { name: '人员不存在' })
  expect(await systemOf(12, false).load(login)).toMatchObject({ code: 0, msg: '人员不存在' })
})

// Both edges are tested to the minute: 07:00 is the first open one and 22:59 the last.
test.each([
  [6, 59, false],
  [7, 0, true],
  [22, 59, true],
  [23, 0, false],
])('at %i:%i the first system takes money: %s', async (hour, minute, open) => {
  answer('SXSearchStudent', sx)
  const { data: card } = await systemOf(2356, false).load(login)
  expect(card!.closed(new Date(2026, 11, 23, hour, minute))).toBe(open ? '' : '23：00--07：00，无法充值')
})

const meal = { HappenTime: '2026-12-23 13:00:00', TradeKind: '3032独立售饭', TradeMoney: '12.50' }
// Replies list the oldest entry first and the expected rows are reversed, newest first. The first
// case has a single object in `OUT` instead of an array, and its time comes from `TradeExplain`,
// not from the 13:00 in `HappenTime`.
test.each([
  [
    'a single one',
    [2356, 'SXSearchStudent', sx, 'SXStudentPayDetail', { OUT: { ...meal, TradeExplain: '20261223120531-一食堂' } }],
    [['2026-12-23 12:05:31', '3032独立售饭', '-12.50', true]],
  ],
  [
    'the oldest first',
    [
      ...([2356, 'SXSearchStudent', sx, 'SXStudentPayDetail'] as const),
      {
        OUT: [
          { ...meal, TradeExplain: '指盘汇总--20261222070001-早餐' },
          { HappenTime: '昨天', TradeKind: '1001现金', TradeMoney: 0 },
          { HappenTime: '今天', TradeKind: '1001现金', TradeMoney: 20 },
        ],
      },
    ],
    [
      ['今天', '1001现金', '+20', false],
      ['昨天', '1001现金', '0', false],
      ['2026-12-22 07:00:01', '3032独立售饭', '-12.50', true],
    ],
  ],
  [
    'signed',
    [
      ...([2359, 'DLSearchStudent', dl, 'DLSearchPay'] as const),
      { data: { list: [0, -3.5, '8'].map((monDeal) => ({ dealTime: '早', feeName: '餐', monDeal })) } },
    ],
    [
      ['早', '餐', '+8', false],
      ['早', '餐', '-3.5', true],
      ['早', '餐', '', false],
    ],
  ],
  [
    'in cents',
    [
      ...([2313, 'FengxSearchStudent', dongl, 'FengxSearchPay'] as const),
      {
        data: { JYdetail: [0, 150].map((fee) => ({ paytime: '早', paytype: '餐', grpName: '一食堂', winNo: 3, fee })) },
      },
    ],
    [
      ['早', '餐--一食堂--机号:3', '+1.5', false],
      ['早', '餐--一食堂--机号:3', '0', true],
    ],
  ],
  [
    'with a stamp',
    [
      ...([12, 'searchBashuStudent', bashu, 'shearBashuLog'] as const),
      { info: { objs: [{ tranDt: '20261223120531', mercName: '食堂', tranName: '消费', tranAmt: -4.5 }] } },
    ],
    [['2026/12/23 12:05:31', '食堂--消费', '-4.5', true]],
  ],
] as const)('entries come %s', async (_, [school, find, pupil, list, data], rows) => {
  answer(find, pupil)
  answer(list, data)
  const { data: entries } = await systemOf(school, true).entries(login)
  expect(entries.map(({ time, kind, amount, spent }) => [time, kind, amount, spent])).toEqual(rows)
})

// `acc_no` must be the "a1" from the student's reply, not the "7" of the login, so `entries` has
// to look up the student before it asks for payments.
test('the second system tells of two weeks, up to last night', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 23, 10, 30) })
  answer('DLSearchStudent', dl)
  const ask = answer('DLSearchPay', null)
  await systemOf(2359, false).entries(login)
  // The API takes seconds, while `getTime` gives milliseconds. The period starts 14 days back at
  // the same time of day, December 9 at 10:30, and ends at midnight as December 23 begins, which
  // leaves out the current day.
  const seconds = (...time: [number, number, number, number?, number?]) => new Date(...time).getTime() / 1000
  expect(ask).toHaveBeenCalledWith({
    acc_no: 'a1',
    start_time: seconds(2026, 11, 9, 10, 30),
    end_time: seconds(2026, 11, 23),
  })
})
