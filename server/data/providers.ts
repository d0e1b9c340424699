import type { ServiceBillRecord } from '../../src/areas/backOffice/cooperation/replies.ts'
import { toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, table } from '../tables.ts'

/** Service providers have brought shops to the platform, and earn with what these sell; people can be bound to them. */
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

export const findServiceProvider = (personId: number) => providers.find((one) => one.user_id === personId)

interface ProviderBill extends ServiceBillRecord {
  id: number
  provider_id: number
}

/** Made on the first night of a month for the one before. */
function bill(monthsAgo: number, trade: number, status: number): ProviderBill {
  const made = new Date(hoursAgo(0) * 1000)
  made.setMonth(made.getMonth() - monthsAgo, 1)
  made.setHours(2, 15, 0)
  const seconds = made.getTime() / 1000
  const commission = Math.round(trade * 0.01)
  const taxes = Math.round(commission * 0.06)
  return {
    id: 40 - monthsAgo,
    provider_id: 3,
    bill_number: `FW${formatTime(seconds, 'YYYYMMDD')}0003`,
    status,
    create_time: formatTime(seconds),
    trade_money: toYuan(trade),
    commission: toYuan(commission),
    taxes: toYuan(taxes),
    title: `${formatTime(seconds - 86_400, 'YYYY年M月')}商户交易佣金`,
    final_money: toYuan(commission - taxes),
  }
}

export const providerBills = table('providerBills', () => [
  bill(0, 8_642_050, 1),
  bill(1, 7_918_600, 1),
  bill(2, 9_205_480, 3),
  bill(3, 6_873_315, 2),
  bill(4, 7_140_900, 2),
])
