import { isMobileNumber } from '../../../src/common/checks.ts'
import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { notifyApplicantOfDecision } from '../../data/notices.ts'
import { findOrderById } from '../../data/orders.ts'
import { findPersonByMobile } from '../../data/people.ts'
import {
  confirmed,
  disputed,
  findServiceProvider,
  providerBills,
  providers,
  unconfirmed,
} from '../../data/providers.ts'
import { payments } from '../../pay.ts'
import { getBannerPath, getPicturePath, getQrCodePath } from '../../pictures/paths.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** People who have applied to become service providers. */
const applicants = table('cooperationApplicants', (): { name: string; mobile: string }[] => [])

/** Simulates the operator's approval of a service provider's application. */
export function approveServiceProvider({ mobile }: Fields) {
  const applicant = applicants.find((row) => row.mobile === mobile)
  const person = applicant && findPersonByMobile(mobile)
  if (!person || findServiceProvider(person.id)) return refuse('没有可以通过的申请')
  providers.push({
    id: nextId(),
    user_id: person.id,
    service_name: applicant.name,
    service_login_name: applicant.mobile,
    shops: [],
    bound: [],
  })
  notifyApplicantOfDecision(person.id, '服务商申请', true, '/pages/appmerchant/cooperation/serviceProviders')
  return ok(null, '已通过')
}

/** Advertisements that the platform shows for the shop 老槐树粮油铺. */
const adPlans = table('adPlans', () =>
  [
    {
      id: 1,
      description: '首页轮播',
      image: getBannerPath('老槐树新米', '现碾现装，满 59 送到家', 'cooked-rice.sheaf-of-rice', 'amber'),
      create_time: formatHoursAgo(60),
      num: 5000,
      stock: 3120,
      check_num: 286,
    },
    {
      id: 2,
      description: '搜索页',
      image: getPicturePath('ear-of-corn', 'amber'),
      create_time: formatHoursAgo(400),
      num: 2000,
      stock: 0,
      check_num: 173,
    },
    {
      id: 3,
      description: '会员中心',
      image: getBannerPath('会员买米九五折', '每月八号', 'crown.cooked-rice', 'red'),
      create_time: formatHoursAgo(5),
      num: 3000,
      stock: 2984,
      check_num: 4,
    },
  ].map((adPlan) => ({ ...adPlan, shop_id: 11, url: '/pages/merchant/shop/shop?id=11' })),
)

/** Returns the error reply for users who aren't service providers. */
const refuseNonServiceProvider = () => refuse('您还不是服务商')

/**
 * Adds up the sales of the given shops in the current day or month, and counts the shops that have sold something.
 * `periodFormat` is `YYYYMMDD` for the day and `YYYYMM` for the month.
 */
function getSalesInCurrentPeriod(shopIds: number[], periodFormat: string) {
  const currentPeriod = formatTime(nowInSeconds(), periodFormat)
  const sellingShopIds = new Set<number>()
  let totalCents = 0
  for (const { orderId, paidAt, refundedAt, cents } of payments) {
    if (!paidAt || refundedAt || formatTime(paidAt, periodFormat) !== currentPeriod) continue
    // Despite its name, `merchant_message_id` contains the whole shop.
    const shop = findOrderById(orderId)?.merchant_message_id
    if (!shop || !shopIds.includes(Number(shop.id))) continue
    sellingShopIds.add(Number(shop.id))
    totalCents += cents
  }
  return { money: toYuan(totalCents), count: sellingShopIds.size }
}

/** API methods for service providers, who bring shops to the platform and earn a commission on the shops' sales. */
export const cooperationArea: Area = {
  merchant: {
    admerchant_list: requireMerchant((_fields, shop) => ok(adPlans.filter(({ shop_id }) => shop_id === shop.id))),
  },
  Service: {
    serviceCenter: requireLogin((_fields, { me }) => {
      const provider = findServiceProvider(me.id)
      if (!provider) return refuseNonServiceProvider()
      const { id, service_name, service_login_name, shops } = provider
      const todaysSales = getSalesInCurrentPeriod(shops, 'YYYYMMDD')
      const monthlySales = getSalesInCurrentPeriod(shops, 'YYYYMM')
      return ok({
        service: {
          service_name,
          service_login_name,
          cash_card_no: me.record.cash_card_no ?? '',
          // Users who scan this QR code with the app can link their account to the provider.
          code_url: getQrCodePath(`/pages/my/inviting/invitIndex?serviceId=${id}`),
        },
        today_money: todaysSales.money,
        today_count: todaysSales.count,
        month_money: monthlySales.money,
        month_count: monthlySales.count,
        total_count: shops.length,
      })
    }),
    ServiceBill: requireLogin((_fields, { me }) => {
      const provider = findServiceProvider(me.id)
      if (!provider) return refuseNonServiceProvider()
      return ok(providerBills.filter(({ provider_id }) => provider_id === provider.id))
    }),
    doServiceBill: requireLogin(({ id, status }, { me }) => {
      const bill = providerBills.find((row) => row.id === Number(id))
      if (!bill || bill.provider_id !== findServiceProvider(me.id)?.id) return refuse('没有找到账单')
      if (bill.status !== unconfirmed) return refuse('你已经提交过了')
      if (![confirmed, disputed].includes(Number(status))) return refuse('请选择确认或有误')
      bill.status = Number(status)
      return ok(null, bill.status === confirmed ? '账单已确认' : '已提交，客服会联系您')
    }),
    // Don't require a login: people without an account can open the application form through a link.
    serviceInformation: ({ name, mobile }, { request }) => {
      if (!String(name ?? '').trim() || !isMobileNumber(String(mobile))) return refuse('申请内容不完整')
      if (applicants.some((applicant) => applicant.mobile === mobile)) return refuse('这个手机号已经申请过了')
      applicants.push({ name, mobile })
      const approvalLink = `${new URL(request.url).origin}/standin/provider?mobile=${mobile}`
      console.info(`${name} applies as a service provider. Approve: ${approvalLink}`)
      return ok(null, '提交成功')
    },
  },
}
