/*
 * Runs the role checks through `openRolePage` with prepared server replies, and compares the last
 * message and the last opened page with the expected ones. Navigation, messages and the login page
 * are mocked, and fake timers control the delay between a message and the page that follows it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { openLoginAndWait } from '@/runtime/login'
import { stack } from '@/runtime/stack'
import { store } from '@/store'
import { $navTo } from './navigate'
import { openRolePage, type RolePage } from './openRolePage'
import { rolePages } from './rolePages'

vi.mock('@/common/feedback', () => ({ toast: vi.fn(), $Loading: vi.fn() }))
vi.mock('./navigate', () => ({ $navTo: vi.fn() }))
// Resolves to false, as if the user had come back without logging in, so that no test continues
// after a login.
vi.mock('@/runtime/login', () => ({ openLoginAndWait: vi.fn(async () => false), isOnLoginPage: () => false }))

/**
 * Stands in for all six role checks below, so a test sets one reply regardless of the role.
 */
const getReply = vi.fn<() => Promise<Reply>>()
vi.spyOn(api.merchant, 'Merchant_status').mockImplementation(getReply as never)
vi.spyOn(api.auto_setOrder, 'loginStaff').mockImplementation(getReply as never)
vi.spyOn(api.door, 'merTzStatus').mockImplementation(getReply as never)
vi.spyOn(api.doorRepair, 'checkRepairAuth').mockImplementation(getReply as never)
vi.spyOn(api.Service, 'serviceCenter').mockImplementation(getReply as never)
vi.spyOn(api.cattel, 'getShareImg').mockImplementation(getReply as never)

beforeEach(() => {
  vi.useFakeTimers()
  // The getters below read the last call, so calls left over from an earlier test would look like
  // results of this one.
  vi.clearAllMocks()
})

const getMessage = () => vi.mocked(toast).mock.lastCall?.[0]
const getOpenedPage = () => vi.mocked($navTo).mock.lastCall?.[0]

const applicationForm = '/pages/my/merchans_apply/merchans_apply'
const merchantPage = '/pages/appmerchant/index/index'
const applicationsPage = '/pages/my/merchans_apply/merchans_select'
const supplierPage = '/pages/appmerchant/index/index2'
const porkPage = '/pages/appmerchant/index/pigindex?pigid=3035'
/**
 * Makes an approved supplier a pork merchant. The supply chain rows include it too, because a
 * `merchant_type` above 0 takes precedence over the category.
 */
const pork = { classify_one: { id: 3035 } }

// Each row lists the role, the reply's code and data, and the expected message and page, where
// undefined means none. A repairer without data gets neither, because the missing `auth` becomes
// -1, which has no redirect. A cutting plant needs type 3, so type 2 is refused.
test.each([
  ['merchant', 1, { status: 2 }, undefined, merchantPage],
  ['merchant', 1, { status: '2' }, undefined, merchantPage],
  ['merchant', 1, { status: 1 }, '您还不是商户', applicationForm],
  ['merchant', 1, '', '您还不是商户', applicationForm],
  ['merchant', 0, null, '系统繁忙', undefined],
  ['staff', 1, { merchant_message_id: 11, staff_auth: '1,2' }, undefined, '/pages/staff/index/index'],
  ['staff', 1, { merchant_message_id: '' }, '您还不是店员', applicationForm],
  ['staff', 0, null, '系统繁忙', undefined],
  ['supplier', 1, { status: 2, merchant_type: 0, ...pork }, undefined, porkPage],
  ['supplier', 1, { status: 2, merchant_type: 0 }, undefined, supplierPage],
  ['supplier', 1, { status: 2, merchant_type: 1, ...pork }, undefined, '/pages/doorDupplyChain/index/index2'],
  ['supplier', 1, { status: 1 }, undefined, applicationsPage],
  ['supplier', 1, { status: 3, ...pork }, undefined, applicationsPage],
  ['supplier', 1, '', '您还不是商户', applicationsPage],
  ['supplier', 0, null, '系统繁忙', undefined],
  ['slaughterhouse', 1, { new_type: '2' }, undefined, '/pages/slaughter/slaughter'],
  ['cuttingPlant', 1, { new_type: 2 }, '无权限', undefined],
  ['cuttingPlant', 0, null, '系统繁忙', undefined],
  ['repairer', 1, { auth: 1 }, undefined, '/pages/doorDupplyChain/require/center'],
  ['repairer', 1, { auth: 0 }, '您还不是维修商家', '/pages/doorDupplyChain/require/apply'],
  ['repairer', 1, { auth: 2 }, '暂无权限', undefined],
  ['repairer', 1, null, undefined, undefined],
  ['repairer', 0, null, '系统繁忙', undefined],
  ['provider', 1, {}, undefined, '/pages/appmerchant/cooperation/serviceProviders'],
  ['provider', 0, null, '系统繁忙', '/pages/appmerchant/cooperation/index'],
  ['leader', 1, { code_url: '/code.png' }, undefined, '/pages/my/servercode/tzactionsheet'],
  ['leader', 1, {}, '你还不是团长', undefined],
] as const)('opens the %s page, or tells why not: code %s, data %o', async (role, code, data, message, page) => {
  getReply.mockResolvedValue({ code, msg: '系统繁忙', data })
  // Don't await this yet: after a message, it finishes only once the fake timers advance.
  const done = openRolePage(rolePages[role] as RolePage<unknown>)
  await vi.advanceTimersByTimeAsync(900)
  expect(getMessage()).toBe(message)
  // A page that follows a message must still be closed after 900 ms and open by 1000 ms, so that
  // the user can read the message. Without a message, it may open earlier.
  if (message) expect(getOpenedPage()).toBeUndefined()
  await vi.advanceTimersByTimeAsync(100)
  await done
  expect(getOpenedPage()).toBe(page)
})

test('saves the permissions of shop staff', async () => {
  getReply.mockResolvedValue({ code: 1, msg: '', data: { merchant_message_id: 11, staff_auth: '1,2' } })
  await openRolePage(rolePages.staff)
  expect(store.userInfo.staff_auth).toBe('1,2')
})

test('opens the login page instead of an application form if the login has expired', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ code: 401, msg: 'token已过期', data: null }))
  storage.set('token_mobile', 'ended')
  // `userInfo` isn't mocked, so the 401 reply passes through the real API code. The provider's
  // redirect would open a page for any rejected reply, which shows that the login takes
  // precedence.
  await openRolePage({ ...rolePages.provider, check: () => api.user.userInfo({}) })
  vi.unstubAllGlobals()
  expect(openLoginAndWait).toHaveBeenCalledOnce()
  expect(getOpenedPage()).toBeUndefined()
})

test('does not open the application form if the user has left the page', async () => {
  getReply.mockResolvedValue({ code: 1, msg: '', data: '' })
  const done = openRolePage(rolePages.merchant)
  await vi.advanceTimersByTimeAsync(500)
  // Replaces the top page while the message is showing, before the application form would open.
  stack.top = { id: 'another' } as never
  await vi.advanceTimersByTimeAsync(500)
  await done
  expect(getOpenedPage()).toBeUndefined()
})
