import type { DriverProfile } from '../../src/areas/freight/people/people.ts'
import type { FreightAddress } from '../../src/records/freight.ts'
import { table } from '../tables.ts'
import { getPicturePath } from '../pictures/paths.ts'

interface OwnAddress extends FreightAddress {
  id: number
  user_id: number
}

const address = (
  id: number,
  type: 1 | 2,
  user: string,
  phone: string,
  city: string,
  city_detail: string,
): OwnAddress => ({ id, user_id: 102, type, user, phone, city, city_detail, address: `${city} ${city_detail}` })

/** From where and to whom people send freight. */
export const addresses = table('freightAddresses', () => [
  address(1, 1, '周德海', '13800000002', '重庆市 重庆市 渝中区', '槐花巷8号老槐树粮油铺'),
  address(2, 1, '小周', '13900000021', '重庆市 重庆市 江津区', '桑溪镇粮站2号库'),
  address(3, 2, '万国兴', '13800000010', '重庆市 重庆市 渝北区', '万家大超市收货口'),
  address(4, 2, '秦素芬', '13900000022', '四川省 泸州市 江阳区', '南坡路17号桑溪食堂'),
])

interface Driver extends DriverProfile {
  user_id: number
}
const paper = (name: string) => getPicturePath(name, 'blue')
export const drivers = table('drivers', (): Driver[] => [
  {
    user_id: 104,
    chengyundanwei: '桑溪顺路货运部',
    staff_name: '赵大勇',
    phone: '13800000004',
    car_num: '渝A·6D208',
    car_numb: '渝A·1F35挂',
    card_a: paper('identification-card'),
    card_b: paper('identification-card'),
    jiashi: paper('scroll'),
    xingshi: paper('page-facing-up'),
    car: getPicturePath('delivery-truck', 'amber'),
    other: '',
  },
])

/** Who has signed what about his freight. */
export const contracts = [
  { id: 31, user_id: 102, title: '桑溪镇粮油运输合同（2026年）' },
  { id: 32, user_id: 102, title: '万家大超市供货合同' },
]
