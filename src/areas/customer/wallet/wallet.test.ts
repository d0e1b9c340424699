import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { api, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { useBinding } from './binding'
import { isCardValue } from './buying'
import { olderKinds, porkKinds, threeTabs, walletKinds, type WalletKind } from './kinds'
import { payTime } from './payTime'
import { useWallet } from './useWallet'

vi.mock('@/runtime', async (real) => ({
  ...(await real<object>()),
  onPullDownRefresh: vi.fn(),
  onBeforeSubmit: vi.fn(),
  onRefetch: vi.fn(),
  onShow: vi.fn(),
  createPageCheck: () => () => true,
}))
vi.mock('@/common/feedback', async (real) => ({ ...(await real<object>()), toast: vi.fn(), toastSuccess: vi.fn() }))
vi.mock('@/platform/scanner', () => ({ scanCode: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

const texts = (kind: WalletKind, row: object, tab: number) => kind.card(row, tab).actions?.map(({ text }) => text) ?? []

test.each<[string, WalletKind, object, string[][]]>([
  ['a pickup voucher', walletKinds.voucher, {}, [['使用'], [], []]],
  ['a goods card', walletKinds.goods, { use_order_id: 0 }, [['使用'], [], []]],
  [
    'a goods card with an order',
    walletKinds.goods,
    { use_order_id: '7' },
    [['查看订单', '使用'], ['查看订单'], ['查看订单']],
  ],
  ['a coupon of the platform', olderKinds.platform, {}, [[], [], [], []]],
  ['a card for pork', porkKinds.card, { classify_one: '3035' }, [['使用'], ['订单详情'], ['订单列表'], []]],
  ['a card for something else', porkKinds.card, { classify_one: 1 }, [[], ['订单详情'], ['订单列表'], []]],
])('%s can be used as long as it is unused', (_, kind, row, expected) => {
  expect(expected.map((__, tab) => texts(kind, row, tab))).toEqual(expected)
})

describe('a wallet with a late server', () => {
  let answers: Record<string, (reply: Reply<{ list: object[]; count: number }>) => void> = {}
  const later = (name: string) => (status: number) =>
    new Promise<Reply<{ list: object[]; count: number }>>((done) => (answers[`${name} ${status}`] = done))
  const kinds = {
    voucher: { ...walletKinds.voucher, ask: later('voucher') },
    goods: { ...walletKinds.goods, ask: later('goods') },
    group: { ...walletKinds.group, ask: later('group') },
  }
  async function answer(name: string, reply: object = {}) {
    answers[name]!({ code: 1, msg: '', data: { list: [{ id: name }], count: 1 }, ...reply })
    await flushPromises()
  }
  const shown = (wallet: { list: { data?: { rows: object[] } } }) => wallet.list.data?.rows
  beforeEach(() => void (answers = {}))

  async function openGoods() {
    const wallet = useWallet({ kinds, tabs: threeTabs, kind: 'voucher' })
    await answer('voucher 0', { data: { list: [{}], count: 1, countt: 4, countd: '2' } })
    expect(wallet.counts).toMatchObject({ voucher: 1, goods: 4, group: '2' })
    void wallet.chooseKind('goods')
    expect([wallet.kind, wallet.tab, shown(wallet)]).toEqual(['goods', 0, undefined])
    await answer('goods 0')
    void wallet.chooseTab(2)
    await answer('goods 2')
    return wallet
  }

  test('shows the vouchers once they are there, for the same tab; a refusal leaves what was there', async () => {
    const wallet = await openGoods()
    void wallet.chooseKind('voucher')
    await answer('voucher 5', { code: 0, msg: '稍后再试' })
    expect([wallet.kind, shown(wallet)]).toEqual(['goods', [{ id: 'goods 2' }]])
    expect(toast).toHaveBeenCalledWith('稍后再试')
    void wallet.list.reload()
    await answer('goods 2')

    void wallet.chooseKind('voucher')
    expect(wallet.kind).toBe('goods')
    await answer('voucher 5')
    expect([wallet.kind, wallet.tab, shown(wallet)]).toEqual(['voucher', 2, [{ id: 'voucher 5' }]])
  })

  test('drops the answer to what nobody waits for any more', async () => {
    const wallet = await openGoods()
    void wallet.chooseKind('voucher')
    void wallet.chooseKind('group')
    await answer('group 0')
    await answer('voucher 5')
    expect([wallet.kind, wallet.tab, shown(wallet)]).toEqual(['group', 0, [{ id: 'group 0' }]])
  })
})

test.each([
  [1, true],
  ['66.6', true],
  ['1000', true],
  [0, false],
  ['0.5', false],
  ['1001', false],
  ['一百', false],
  ['1e2', false],
])('a card with %s yuan on it: %s', (yuan, sold) => expect(isCardValue(yuan)).toBe(sold))

test('a goods card is bound by its number and check code, typed or scanned', async () => {
  const bound = vi.fn()
  const bind = vi.spyOn(api.user, 'addTicket').mockResolvedValue({ code: 1, msg: '成功', data: null } as never)
  const card = useBinding('goods', bound)
  await card.bind()
  expect(toast).toHaveBeenLastCalledWith('请输入卡号')

  for (const [text, number] of [
    ['https://example.com/downloadb?code=ABC', 'ABC'],
    ['https://example.com/', ''],
    ['code=K7', 'K7'],
  ]) {
    vi.mocked(scanCode).mockResolvedValueOnce(text)
    await card.scan()
    expect(card.form.number).toBe(number)
  }
  vi.mocked(scanCode).mockResolvedValueOnce(undefined)
  await card.scan()
  expect(toast).toHaveBeenLastCalledWith('未识别到卡号')

  await card.bind()
  expect(toast).toHaveBeenLastCalledWith('请输入核验码')
  card.form.secret = '5520'
  await card.bind()
  expect(bind).toHaveBeenCalledExactlyOnceWith({ coupon_code: 'K7', jiaoyan_code: '5520' })
  expect(bound).toHaveBeenCalledOnce()
  expect(card.form).toEqual({ number: '', secret: '' })
})

test('the time of a settlement order', () => {
  expect(payTime(new Date(2024, 2, 7, 9, 5, 0).getTime() / 1000)).toBe('2024-03-7 9:5:0')
  expect(payTime(undefined)).toBe('')
})
