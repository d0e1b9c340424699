import { isMobileNumber } from '../../../src/common/checks.ts'
import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { payments } from '../../pay.ts'
import { getBannerPath, getPicturePath, getQrCodePath } from '../../pictures/paths.ts'
import { notifyAboutDecision } from '../../data/notices.ts'
import { findOrderById } from '../../data/orders.ts'
import { findPersonByMobile } from '../../data/people.ts'
import { providerBills, findServiceProvider, providers } from '../../data/providers.ts'

const [toConfirm, confirmed, disputed] = [1, 2, 3]
/** Who wants to become one. */
const applicants = table('cooperationApplicants', (): { name: string; mobile: string }[] => [])

/** The operator agrees. */
export function approveProvider({ mobile }: Fields) {
  const applicant = applicants.find((one) => one.mobile === mobile)
  const person = applicant && findPersonByMobile(mobile)
  if (!person || findServiceProvider(person.id)) return refuse('没有可以通过的申请')
  const { name, mobile: service_login_name } = applicant
  const id = nextId(providers)
  providers.push({ id, user_id: person.id, service_name: name, service_login_name, shops: [], bound: [] })
  notifyAboutDecision(person.id, '服务商申请', true, '/pages/appmerchant/cooperation/serviceProviders')
  return ok(null, '已通过')
}

/** Advertisements that the platform runs for shops. */
const adPlans = table('adPlans', () =>
  (
    [
      [
        '首页轮播',
        getBannerPath('老槐树新米', '现碾现装，满 59 送到家', 'cooked-rice.sheaf-of-rice', 'amber'),
        60,
        5000,
        3120,
        286,
      ],
      ['搜索页', getPicturePath('ear-of-corn', 'amber'), 400, 2000, 0, 173],
      ['会员中心', getBannerPath('会员买米九五折', '每月八号', 'crown.cooked-rice', 'red'), 5, 3000, 2984, 4],
    ] as const
  ).map(([description, image, hours, num, stock, check_num], at) => ({
    id: at + 1,
    shop_id: 11,
    description,
    image,
    url: '/pages/merchant/shop/shop?id=11',
    create_time: formatHoursAgo(hours),
    num,
    stock,
    check_num,
  })),
)

const noProvider = () => refuse('您还不是服务商')

/** What these shops have sold since a day, written by the pattern, began: money, and how many of them. */
function trade(shops: number[], pattern: string) {
  const current = formatTime(nowInSeconds(), pattern)
  const sold = payments.flatMap(({ orderId, paidAt, refundedAt, cents }) => {
    const shop = Number((findOrderById(orderId)?.merchant_message_id || {}).id)
    const counts = paidAt && !refundedAt && formatTime(paidAt, pattern) === current
    return counts && shops.includes(shop) ? { shop, cents } : []
  })
  return {
    money: toYuan(sold.reduce((sum, { cents }) => sum + cents, 0)),
    count: new Set(sold.map(({ shop }) => shop)).size,
  }
}

/** Service providers: what they earn with the merchants they look after, and who wants to become one. */
export const cooperationArea: Area = {
  merchant: {
    admerchant_list: requireMerchant((_fields, shop) => ok(adPlans.filter(({ shop_id }) => shop_id === shop.id))),
  },
  Service: {
    serviceCenter: requireLogin((_fields, { me }) => {
      const provider = findServiceProvider(me.id)
      if (!provider) return noProvider()
      const { id, service_name, service_login_name, shops } = provider
      const [today, month] = [trade(shops, 'YYYYMMDD'), trade(shops, 'YYYYMM')]
      return ok({
        service: {
          service_name,
          service_login_name,
          cash_card_no: me.record.cash_card_no ?? '',
          // Who scans it with the app can be bound to him.
          code_url: getQrCodePath(`/pages/my/inviting/invitIndex?serviceId=${id}`),
        },
        today_money: today.money,
        today_count: today.count,
        month_money: month.money,
        month_count: month.count,
        total_count: shops.length,
      })
    }),
    ServiceBill: requireLogin((_fields, { me }) => {
      const provider = findServiceProvider(me.id)
      return provider ? ok(providerBills.filter((bill) => bill.provider_id === provider.id)) : noProvider()
    }),
    doServiceBill: requireLogin(({ id, status }, { me }) => {
      const bill = providerBills.find((one) => one.id === Number(id))
      if (!bill || bill.provider_id !== findServiceProvider(me.id)?.id) return refuse('没有找到账单')
      if (bill.status !== toConfirm) return refuse('你已经提交过了')
      if (![confirmed, disputed].includes(Number(status))) return refuse('请选择确认或有误')
      bill.status = Number(status)
      return ok(null, bill.status === confirmed ? '账单已确认' : '已提交，客服会联系您')
    }),
    // Links to the application reach people without an account, too.
    serviceInformation: ({ name, mobile }, { request }) => {
      if (!String(name ?? '').trim() || !isMobileNumber(String(mobile))) return refuse('申请内容不完整')
      if (applicants.some((one) => one.mobile === mobile)) return refuse('这个手机号已经申请过了')
      applicants.push({ name, mobile })
      const link = `${new URL(request.url).origin}/standin/provider?mobile=${mobile}`
      console.info(`${name} applies as a service provider. Approve: ${link}`)
      return ok(null, '提交成功')
    },
  },
}
