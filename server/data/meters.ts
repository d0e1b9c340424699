import { table } from '../tables.ts'
import { gasCompanyId, villageWaterSupplierId, waterCompanyId } from './places.ts'

/** A customer's water or gas meter with the current bill. */
interface Meter {
  /** Shop ID of the water or gas company. */
  companyId: number
  customerNumber: string
  /** The number on the customer's card, or an empty string. Customers can also use it to look up their bill. */
  cardNumber: string
  name: string
  address: string
  phone: string
  customerType: string
  billingMonth: string
  consumption: string
  amountDueInCents: number
  /** The customer's credit before this bill. */
  previousBalanceInCents: number
}

const createSampleMeter = (
  companyId: number,
  customerNumber: string,
  cardNumber: string,
  [name, address, phone]: [string, string, string],
  [customerType, billingMonth, consumption]: [string, string, string],
  amountDueInCents: number,
  previousBalanceInCents = 0,
): Meter => ({
  companyId,
  customerNumber,
  cardNumber,
  name,
  address,
  phone,
  customerType,
  billingMonth,
  consumption,
  amountDueInCents,
  previousBalanceInCents,
})

const linXiaoman: [string, string, string] = ['林小满', '槐花巷小区3栋1单元502', '138****0001']
const household = '居民'

export const meters = table('meters', () => [
  createSampleMeter(waterCompanyId, '10026018', '880018', linXiaoman, [household, '2026-11', '12吨'], 3840, 260),
  createSampleMeter(
    waterCompanyId,
    '10026044',
    '880044',
    ['陈阿婆', '槐花巷小区1栋2单元101', '138****0007'],
    [household, '', ''],
    0,
    1850,
  ),
  createSampleMeter(
    villageWaterSupplierId,
    '20031005',
    '',
    ['许木匠', '石桥镇木器巷3号', '138****0005'],
    ['商户', '2026-10', '31吨'],
    12710,
  ),
  createSampleMeter(gasCompanyId, '60018', '990018', linXiaoman, [household, '2026-11', '18.5立方'], 4625),
  createSampleMeter(
    gasCompanyId,
    '60044',
    '990044',
    ['陈阿婆', '槐花巷小区1栋2单元101', '138****0007'],
    [household, '', ''],
    0,
    920,
  ),
])
