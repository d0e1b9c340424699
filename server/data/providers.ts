import type { ServiceBillRecord } from '../../src/areas/backOffice/cooperation/replies.ts'
import { toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, table } from '../tables.ts'

/**
 * Service providers, who bring shops to the platform and earn a commission on their sales. `bound` contains the IDs of
 * users who have linked their accounts to the provider.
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

interface ProviderBill extends ServiceBillRecord {
  id: number
  provider_id: number
}

/**
 * Creates a sample bill for service provider 3. Bills are issued on the first night of each month for the commission of
 * the previous month. `salesInCents` is the total of what the provider's shops sold in that month.
 */
function createProviderBill(monthsAgo: number, salesInCents: number, status: number): ProviderBill {
  const issueDate = new Date(hoursAgo(0) * 1000)
  issueDate.setMonth(issueDate.getMonth() - monthsAgo, 1)
  issueDate.setHours(2, 15, 0)
  const issuedAt = issueDate.getTime() / 1000
  const previousDay = issuedAt - 86_400
  const commission = Math.round(salesInCents * 0.01)
  const taxes = Math.round(commission * 0.06)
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

/** Monthly bills for service providers. Status 1: to be confirmed, 2: confirmed, 3: disputed. */
export const providerBills = table('providerBills', () => [
  createProviderBill(0, 8_642_050, 1),
  createProviderBill(1, 7_918_600, 1),
  createProviderBill(2, 9_205_480, 3),
  createProviderBill(3, 6_873_315, 2),
  createProviderBill(4, 7_140_900, 2),
])
