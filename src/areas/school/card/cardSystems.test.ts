/*
 * Tests the card systems through `getSchoolCardSystem` with a mocked school API, so that the
 * choice of the system, its conversions and the shared loading code run together. The tables pair
 * a school id and a raw reply with the values that the app should show. Nothing here restores the
 * mocks, so each test has to mock the methods that it relies on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { getSchoolCardSystem, type CardLogin } from './cardSystems'

const login: CardLogin = { schoolId: '', schoolCode: '101', account: '7', password: 'secret' }
// This simple type speeds up the type checker, which otherwise compares the types of all methods.
const schoolMethods: Record<string, (params: never) => Promise<unknown>> = api.school
/**
 * Replies with code 1, because a card is only created then. Returns the spy, so that a test can
 * also check the request.
 */
const mockReply = (method: keyof typeof api.school, data: unknown) =>
  vi.spyOn(schoolMethods, method).mockResolvedValue({ code: 1, msg: '', data })

/**
 * Months count from 0, so 11 is December. Noon lies within the top-up hours of the SX system, so
 * the time itself causes no error.
 */
const noon = new Date(2026, 11, 23, 12)
// Runs after a failed test too, so fake time can't leak into the next one.
afterEach(() => void vi.useRealTimers())

/**
 * The balance is in cents: 12345 becomes "123.45".
 */
const sxStudent = { ACC_NO: 31, ACC_NAME: '小雨', ACC_STATE: '正常', ACC_MONEY: 12345 }
/**
 * Here the balance is already in yuan and stays "12.5". The displayed number comes from `idNo`,
 * masked to "***0012", while top-ups use `accNum`.
 */
const dlStudent = {
  data: { accNum: 'a1', accName: '小雨', idNo: '500101201203040012', cardStatusNum: '1', balance: 12.5 },
}
const donglStudent = { data: { accountno: 600131, empname: '小雨', cardstat: '正常', cardje: 5 } }
/**
 * The third character of `status` must be "0" for a usable card. There is no `code`, so the
 * displayed number is empty.
 */
const bashuStudent = { info: { obj: { name: '小雨', acctId: 'A7', acctAmt: '8.00', status: '110' } } }
const platformStudent = { code: '7', name: '小雨', balance: '86.50' }

// The Bashu flag only matters for schools without a fixed system: 2359 and 2329 keep their own
// although it is true, while 12 gets Bashu or the platform's system. Ids work as numbers and as
// strings.
test.each([
  [2356, false, 'SXSearchStudent', sxStudent, { number: '31', balance: '123.45', topUpAccount: 31 }],
  ['2359', true, 'DLSearchStudent', dlStudent, { number: '***0012', balance: '12.5', topUpAccount: 'a1' }],
  [2329, true, 'DonLSearchStudent', donglStudent, { number: '***0131', balance: '0.05', topUpAccount: 600131 }],
  ['2313', false, 'FengxSearchStudent', donglStudent, { number: '***0131', balance: '0.05', topUpAccount: 600131 }],
  [12, true, 'searchBashuStudent', bashuStudent, { number: '', balance: '8.00', topUpAccount: 'A7' }],
  [12, false, 'QgetMoney', platformStudent, { number: '7', balance: '86.50', topUpAccount: '7' }],
] as const)(
  'loads a card of school %s (Bashu: %s) with %s',
  async (schoolId, usesBashu, method, student, expectedCard) => {
    mockReply(method, student)
    const { data: card } = await getSchoolCardSystem(schoolId, usesBashu).loadCard({ ...login, schoolId })
    expect(card).toMatchObject({ ...expectedCard, name: '小雨', blockedReason: '' })
    expect(card!.findTopUpError(noon)).toBe('')
  },
)

const lostCard = '您已处于挂失状态'
const lostCardTopUp = '账户挂失无法充值'
/**
 * "001" has a "1" as its third character and "00" has none. Both count as lost, because only "0"
 * means usable.
 */
const createBashuStudent = (status?: string) => ({ info: { obj: { ...bashuStudent.info.obj, status } } })
// The last two columns are the blocked reason and the top-up error, which can differ. A Fengx card
// with "停用" is blocked but gives no top-up error, because that system only refuses top-ups for
// "挂失".
test.each([
  [2356, 'SXSearchStudent', { ...sxStudent, ACC_STATE: '冻结' }, '冻结', '您处于冻结状态无法充值'],
  [2359, 'DLSearchStudent', { data: { ...dlStudent.data, cardStatusNum: 2 } }, lostCard, lostCardTopUp],
  [2329, 'DonLSearchStudent', { data: { ...donglStudent.data, cardstat: '挂失' } }, '挂失', lostCardTopUp],
  [2313, 'FengxSearchStudent', { data: { ...donglStudent.data, cardstat: '停用' } }, '停用', ''],
  [12, 'searchBashuStudent', createBashuStudent('001'), lostCard, lostCardTopUp],
  [12, 'searchBashuStudent', createBashuStudent('00'), lostCard, lostCardTopUp],
  // A card without a status can be reported as lost, but not topped up.
  [12, 'searchBashuStudent', createBashuStudent(), '', lostCardTopUp],
] as const)(
  'says why a card of school %s is blocked (%s, %o)',
  async (schoolId, method, student, blockedReason, topUpError) => {
    mockReply(method, student)
    // The flag is true for the sake of school 12, which would otherwise get the platform's system.
    // The other ids ignore it.
    const { data: card } = await getSchoolCardSystem(schoolId, true).loadCard(login)
    expect([card!.blockedReason, card!.findTopUpError(noon)]).toEqual([blockedReason, topUpError])
  },
)

test('treats an unknown student as an error, although the server reports success', async () => {
  // This reply has code 1, so the 0 expected below must come from the system's own check of the
  // name.
  mockReply('QgetMoney', { name: '人员不存在' })
  expect(await getSchoolCardSystem(12, false).loadCard(login)).toMatchObject({ code: 0, msg: '人员不存在' })
})

// Tests both sides of each limit: top-ups open at 7:00 sharp, and 22:59 is the last minute before
// they close at 23:00.
test.each([
  [6, 59, false],
  [7, 0, true],
  [22, 59, true],
  [23, 0, false],
])('checks at %i:%i whether the SX system accepts top-ups: %s', async (hour, minute, isOpen) => {
  mockReply('SXSearchStudent', sxStudent)
  const { data: card } = await getSchoolCardSystem(2356, false).loadCard(login)
  expect(card!.findTopUpError(new Date(2026, 11, 23, hour, minute))).toBe(isOpen ? '' : '23：00--07：00，无法充值')
})

/**
 * The expected rows take their time from the digits in `TradeExplain`, such as 12:05:31, and not
 * from this `HappenTime`. The amount arrives without a sign and must get its minus in the
 * conversion.
 */
const meal = { HappenTime: '2026-12-23 13:00:00', TradeKind: '3032独立售饭', TradeMoney: '12.50' }
// Each case has a name, the school id with its two mocked methods and replies, and the expected
// rows of time, description, amount and expense flag. Where a system sends the oldest transaction
// first, the expected rows are reversed: the DL amounts 0, -3.5 and '8' come out as "+8", "-3.5"
// and an empty text. The Fengx amounts are in cents, so 150 becomes "+1.5".
test.each([
  [
    'a single transaction without an array',
    [
      2356,
      'SXSearchStudent',
      sxStudent,
      'SXStudentPayDetail',
      { OUT: { ...meal, TradeExplain: '20261223120531-一食堂' } },
    ],
    [['2026-12-23 12:05:31', '3032独立售饭', '-12.50', true]],
  ],
  [
    'the oldest transaction first',
    [
      ...([2356, 'SXSearchStudent', sxStudent, 'SXStudentPayDetail'] as const),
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
    'signed amounts',
    [
      ...([2359, 'DLSearchStudent', dlStudent, 'DLSearchPay'] as const),
      { data: { list: [0, -3.5, '8'].map((monDeal) => ({ dealTime: '早', feeName: '餐', monDeal })) } },
    ],
    [
      ['早', '餐', '+8', false],
      ['早', '餐', '-3.5', true],
      ['早', '餐', '', false],
    ],
  ],
  [
    'amounts in cents',
    [
      ...([2313, 'FengxSearchStudent', donglStudent, 'FengxSearchPay'] as const),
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
    'times without separators',
    [
      ...([12, 'searchBashuStudent', bashuStudent, 'shearBashuLog'] as const),
      { info: { objs: [{ tranDt: '20261223120531', mercName: '食堂', tranName: '消费', tranAmt: -4.5 }] } },
    ],
    [['2026/12/23 12:05:31', '食堂--消费', '-4.5', true]],
  ],
] as const)('converts the transactions of a card system that sends %s', async (_, systemReplies, expectedRows) => {
  const [schoolId, studentMethod, student, transactionsMethod, transactions] = systemReplies
  // The student is needed as well, because `loadTransactions` returns an empty list when no
  // student is found.
  mockReply(studentMethod, student)
  mockReply(transactionsMethod, transactions)
  const { data } = await getSchoolCardSystem(schoolId, true).loadTransactions(login)
  const rows = data.map(({ time, description, amount, isExpense }) => [time, description, amount, isExpense])
  expect(rows).toEqual(expectedRows)
})

test('asks the DL system for the transactions of the last two weeks, without today', async () => {
  // The period is counted from the current time, so the clock has to stand still for exact values.
  vi.useFakeTimers({ now: new Date(2026, 11, 23, 10, 30) })
  mockReply('DLSearchStudent', dlStudent)
  // An empty reply is enough, since only the request is checked.
  const transactionsRequest = mockReply('DLSearchPay', null)
  await getSchoolCardSystem(2359, false).loadTransactions(login)
  // The API takes seconds, but `getTime` returns milliseconds.
  const toSeconds = (...time: [number, number, number, number?, number?]) => new Date(...time).getTime() / 1000
  // The start is exactly 14 days before now, December 9 at 10:30. The end is midnight at the start
  // of December 23, which leaves out today.
  expect(transactionsRequest).toHaveBeenCalledWith({
    acc_no: 'a1',
    start_time: toSeconds(2026, 11, 9, 10, 30),
    end_time: toSeconds(2026, 11, 23),
  })
})
