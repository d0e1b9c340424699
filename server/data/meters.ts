import { table } from '../tables.ts'
import { gasCompany, villageWater, waterCompany } from './places.ts'

interface Meter {
  company: number
  /** The household's number at the company, and that of its card. */
  number: string
  card: string
  name: string
  address: string
  phone: string
  kind: string
  month: string
  used: string
  /** Cents: what is owed, and what was left on the account before. */
  owed: number
  before: number
}

const meter = (
  company: number,
  number: string,
  card: string,
  [name, address, phone]: [string, string, string],
  [kind, month, used]: [string, string, string],
  owed: number,
  before = 0,
): Meter => ({ company, number, card, name, address, phone, kind, month, used, owed, before })

const lin: [string, string, string] = ['林小满', '槐花巷小区3栋1单元502', '138****0001']
const home = '居民'

/** Households with water and gas, and what they owe. */
export const meters = table('meters', () => [
  meter(waterCompany, '10026018', '880018', lin, [home, '2026-11', '12吨'], 3840, 260),
  meter(
    waterCompany,
    '10026044',
    '880044',
    ['陈阿婆', '槐花巷小区1栋2单元101', '138****0007'],
    [home, '', ''],
    0,
    1850,
  ),
  meter(villageWater, '20031005', '', ['许木匠', '石桥镇木器巷3号', '138****0005'], ['商户', '2026-10', '31吨'], 12710),
  meter(gasCompany, '60018', '990018', lin, [home, '2026-11', '18.5立方'], 4625),
  meter(gasCompany, '60044', '990044', ['陈阿婆', '槐花巷小区1栋2单元101', '138****0007'], [home, '', ''], 0, 920),
])
