import type { ServiceBillRecord } from '../../src/areas/backOffice/cooperation/replies.ts'
import { toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, table } from '../tables.ts'

/**
 * Service providers, who bring shops to the platform and earn a commission on the shops' sales. `bound` contains the
 * IDs of users who have linked their accounts to the provider.
 */
export const providers = table('serviceProviders', () => [
  { id: 1, user_id: 104, service_name: '桑溪便民服务站', service_login_name: '13800000004', shops: [13], bound: [103] },
  { id: 2, user_id: 105, service_name: '石桥农资服务部', service_login_name: '13800000005', shops: [12], bound: [] },
  {
    id: 3,
    user_id: 102,
    service_name: '槐树街服务站',
    service_login_name: '13800000002',
    shops: [14, 15, 16, 17, 18],
    bound: [] as number[],
  },
])

export const findServiceProvider = (userId: number) => providers.find(({ user_id }) => user_id === userId)

/** Values of `status` in a service provider's bill. */
export const [unconfirmed, confirmed, disputed] = [1, 2, 3]

interface ProviderBill extends ServiceBillRecord {
  id: number
  provider_id: number
}

const commissionRate = 0.01
const taxRate = 0.06

/**
 * Creates a sample bill for service provider 3, issued on the first night of a month. `salesInCents` is what the
 * provider's shops sold in the previous month. The provider earns a commission on this amount.
 */
function createSampleProviderBill(monthsAgo: number, salesInCents: number, status: number): ProviderBill {
  const issueDate = new Date(hoursAgo(0) * 1000)
  issueDate.setMonth(issueDate.getMonth() - monthsAgo, 1)
  issueDate.setHours(2, 15, 0)
  const issuedAt = issueDate.getTime() / 1000
  const previousDay = issuedAt - 86_400
  const commission = Math.round(salesInCents * commissionRate)
  const taxes = Math.round(commission * taxRate)
  return {
    id: 40 - monthsAgo,
    provider_id: 3,
    bill_number: `FW${formatTime(issuedAt, 'YYYYMMDD')}0003`,
    status,
    create_time: formatTime(issuedAt),
    trade_money: toYuan(salesInCents),
    commission: toYuan(commission),
    taxes: toYuan(taxes),
    title: `${formatTime(previousDay, 'YYYY年M月')}商户交易佣金`,
    final_money: toYuan(commission - taxes),
  }
}

/** Monthly commission bills of service providers. */
export const providerBills = table('providerBills', () => [
  createSampleProviderBill(0, 8_642_050, unconfirmed),
  createSampleProviderBill(1, 7_918_600, unconfirmed),
  createSampleProviderBill(2, 9_205_480, disputed),
  createSampleProviderBill(3, 6_873_315, confirmed),
  createSampleProviderBill(4, 7_140_900, confirmed),
])
