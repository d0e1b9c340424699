/*
 * Checks the buttons on wallet cards, the loading order in `useWallet`, the limits for card
 * values, the form of `useCardBinding` and the format of settlement times. Page hooks, toasts and
 * the scanner are mocked, so the tests call the composables without a page. For the wallet,
 * requests wait in a shared map until a test answers them, which lets it choose the order of
 * replies and refuse some.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { api, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { olderWalletCardTypes, porkCardTypes, walletCardTypes, walletTabs, type CardType } from './cardTypes'
import { isValidCardValue } from './cardValues'
import { formatSettlementTime } from './formatSettlementTime'
import { useCardBinding } from './useCardBinding'
import { useWallet } from './useWallet'

// Vitest hoists these mocks above the imports, so the composables already get the mocked hooks.
// None of the mocked hooks runs its callback, so loading starts only from `useWallet` itself or
// from calls in a test.
vi.mock('@/runtime', async (real) => ({
  ...(await real<object>()),
  onPullDownRefresh: vi.fn(),
  onBeforePayment: () => {},
  onBeforeSubmit: vi.fn(),
  onRefetch: vi.fn(),
  onShow: vi.fn(),
  createPageCheck: () => () => true,
}))
vi.mock('@/common/feedback', async (real) => ({ ...(await real<object>()), toast: vi.fn(), toastSuccess: vi.fn() }))
vi.mock('@/platform/scanner', () => ({ scanCode: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

const getButtonTexts = (cardType: CardType, card: object, tabIndex: number) =>
  cardType.getContent(card, tabIndex).actions?.map(({ text }) => text) ?? []

// Each inner array holds the buttons of one tab, in order. An order ID of 0 counts as no order,
// while '7' adds 查看订单 to every tab.
test.each<[string, CardType, object, string[][]]>([
  ['a pickup voucher', walletCardTypes.voucher, {}, [['使用'], [], []]],
  ['a product card', walletCardTypes.product, { use_order_id: 0 }, [['使用'], [], []]],
  [
    'a product card with an order',
    walletCardTypes.product,
    { use_order_id: '7' },
    [['查看订单', '使用'], ['查看订单'], ['查看订单']],
  ],
  ['a platform coupon', olderWalletCardTypes.platform, {}, [[], [], [], []]],
  ['a pickup card for pork', porkCardTypes.card, { classify_one: '3035' }, [['使用'], ['订单详情'], ['订单列表'], []]],
  ['a pickup card for other products', porkCardTypes.card, { classify_one: 1 }, [[], ['订单详情'], ['订单列表'], []]],
])('shows the right buttons for %s in each tab', (_, cardType, card, expected) => {
  expect(expected.map((__, tabIndex) => getButtonTexts(cardType, card, tabIndex))).toEqual(expected)
})

describe('a wallet with a slow server', () => {
  type CardsReply = Reply<{ list: object[]; count: number }>
  // Keys combine type and status, not tab index: tab 2 gives 'product 2' for products but 'voucher
  // 5' for vouchers. A repeated request replaces the resolver under its key.
  let pendingRequests: Record<string, (reply: CardsReply) => void> = {}
  const createPendingRequest = (typeName: string) => (status: number) =>
    new Promise<CardsReply>((resolve) => (pendingRequests[`${typeName} ${status}`] = resolve))
  const cardTypes = {
    voucher: { ...walletCardTypes.voucher, loadCards: createPendingRequest('voucher') },
    product: { ...walletCardTypes.product, loadCards: createPendingRequest('product') },
    group: { ...walletCardTypes.group, loadCards: createPendingRequest('group') },
  }
  // Throws if the request was never made, so each call also proves that the wallet asked for that
  // type and status. A `data` in `reply` replaces the default data entirely.
  async function sendReply(request: string, reply: object = {}) {
    pendingRequests[request]!({ code: 1, msg: '', data: { list: [{ id: request }], count: 1 }, ...reply })
    await flushPromises()
  }
  const getCards = (wallet: { list: { data?: { cards: object[] } } }) => wallet.list.data?.cards
  beforeEach(() => void (pendingRequests = {}))

  async function openExpiredProductCards() {
    const wallet = useWallet({ cardTypes, tabs: walletTabs, initialType: 'voucher' })
    // The extra fields `countt` and `countd` fill the counts of the other types through
    // `otherCountFields`.
    await sendReply('voucher 0', { data: { list: [{}], count: 1, countt: 4, countd: '2' } })
    expect(wallet.counts).toMatchObject({ voucher: 1, product: 4, group: '2' })
    // Not awaited, because the promise can't settle before the test sends the reply. Products
    // don't keep the tab and cards, so both are reset at once.
    void wallet.selectType('product')
    expect([wallet.selectedType, wallet.selectedTab, getCards(wallet)]).toEqual(['product', 0, undefined])
    await sendReply('product 0')
    void wallet.selectTab(2)
    await sendReply('product 2')
    return wallet
  }

  test('keeps the tab and the previous cards until the vouchers have loaded, also if the server refuses them', async () => {
    const wallet = await openExpiredProductCards()
    void wallet.selectType('voucher')
    await sendReply('voucher 5', { code: 0, msg: '稍后再试' })
    expect([wallet.selectedType, getCards(wallet)]).toEqual(['product', [{ id: 'product 2' }]])
    expect(toast).toHaveBeenCalledWith('稍后再试')
    // The refusal has ended loading and cleared `pendingType`, so this reload asks for products
    // again, still in tab 2.
    void wallet.list.reload()
    await sendReply('product 2')

    void wallet.selectType('voucher')
    expect(wallet.selectedType).toBe('product')
    await sendReply('voucher 5')
    expect([wallet.selectedType, wallet.selectedTab, getCards(wallet)]).toEqual(['voucher', 2, [{ id: 'voucher 5' }]])
  })

  test('loads the vouchers if the user taps a tab before they have arrived, or if the server refuses the first request', async () => {
    const wallet = await openExpiredProductCards()
    void wallet.selectType('voucher')
    // The vouchers are still pending here, and `selectTab` prefers the pending type. Otherwise
    // this would request 'product 1'.
    void wallet.selectTab(1)
    await sendReply('voucher 1')
    expect([wallet.selectedType, wallet.selectedTab, getCards(wallet)]).toEqual(['voucher', 1, [{ id: 'voucher 1' }]])

    void wallet.selectType('product')
    void wallet.selectType('voucher')
    // `selectedType` is still 'product' here. The repeated request asks for vouchers only because
    // `pendingType` survives the refusal.
    await sendReply('voucher 0', { code: 0, msg: '稍后再试' })
    await sendReply('voucher 0')
    expect([wallet.selectedType, getCards(wallet)]).toEqual(['voucher', [{ id: 'voucher 0' }]])
  })

  test('ignores a late reply if the user has selected another card type in the meantime', async () => {
    const wallet = await openExpiredProductCards()
    void wallet.selectType('voucher')
    void wallet.selectType('group')
    await sendReply('group 0')
    // If this reply were accepted, the watcher on `list.data` would switch the wallet back to
    // vouchers.
    await sendReply('voucher 5')
    expect([wallet.selectedType, wallet.selectedTab, getCards(wallet)]).toEqual(['group', 0, [{ id: 'group 0' }]])
  })
})

// Both limits, 1 and 1000, are included. '1e2' is refused although `Number` would read it as 100.
test.each([
  [1, true],
  ['66.6', true],
  ['1000', true],
  [0, false],
  ['0.5', false],
  ['1001', false],
  ['一百', false],
  ['1e2', false],
])('whether users can buy a card worth %s yuan: %s', (yuan, isValid) => expect(isValidCardValue(yuan)).toBe(isValid))

test('binds a product card by its number, which is typed or scanned, and its check code', async () => {
  const onBound = vi.fn()
  const bind = vi.spyOn(api.user, 'addTicket').mockResolvedValue({ code: 1, msg: '成功', data: null } as never)
  const binding = useCardBinding('product', onBound)
  await binding.bindCard()
  expect(toast).toHaveBeenLastCalledWith('请输入卡号')

  // Each scan overwrites the number: a text without "code=" empties it again after 'ABC'. The last
  // scan leaves 'K7' for the steps below.
  for (const [text, number] of [
    ['https://example.com/downloadb?code=ABC', 'ABC'],
    ['https://example.com/', ''],
    ['code=K7', 'K7'],
  ]) {
    vi.mocked(scanCode).mockResolvedValueOnce(text)
    await binding.scanCard()
    expect(binding.form.number).toBe(number)
  }
  // A scan without a result only shows the message and keeps 'K7' in the form.
  vi.mocked(scanCode).mockResolvedValueOnce(undefined)
  await binding.scanCard()
  expect(toast).toHaveBeenLastCalledWith('未识别到卡号')

  await binding.bindCard()
  expect(toast).toHaveBeenLastCalledWith('请输入核验码')
  binding.form.secret = '5520'
  await binding.bindCard()
  // Exactly one call also shows that the two incomplete attempts sent nothing.
  expect(bind).toHaveBeenCalledExactlyOnceWith({ coupon_code: 'K7', jiaoyan_code: '5520' })
  expect(onBound).toHaveBeenCalledOnce()
  expect(binding.form).toEqual({ number: '', secret: '' })
})

test('formats the time of a settlement order with leading zeros only in the month', () => {
  // Months count from 0 in `Date`, so 2 is March. The formatter takes seconds, hence the division
  // by 1000.
  expect(formatSettlementTime(new Date(2024, 2, 7, 9, 5, 0).getTime() / 1000)).toBe('2024-03-7 9:5:0')
  expect(formatSettlementTime(undefined)).toBe('')
})
