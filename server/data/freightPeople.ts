import type { DriverProfile } from '../../src/areas/freight/people/driverProfile.ts'
import type { FreightAddress } from '../../src/records/freight.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { table } from '../tables.ts'

/** An entry in a merchant's address book for freight orders. */
interface StoredAddress extends FreightAddress {
  id: number
  user_id: number
}

/** Values of an address's `type`: whether the merchant sends goods from this address or to it. */
export const addressType = { sender: 1, recipient: 2 } as const

/** User id of the merchant whose address book and contracts are in the sample data. */
const sampleMerchantId = 102

/** Creates an entry in the sample merchant's address book. `user` is the name of the contact person. */
const createSampleAddress = (
  id: number,
  type: 1 | 2,
  user: string,
  phone: string,
  city: string,
  city_detail: string,
): StoredAddress => ({
  id,
  user_id: sampleMerchantId,
  type,
  user,
  phone,
  city,
  city_detail,
  address: `${city} ${city_detail}`,
})

/** The address books that merchants use for freight orders. */
export const addresses = table('freightAddresses', () => [
  createSampleAddress(1, addressType.sender, '周德海', '13800000002', '重庆市 重庆市 渝中区', '槐花巷8号老槐树粮油铺'),
  createSampleAddress(2, addressType.sender, '小周', '13900000021', '重庆市 重庆市 江津区', '桑溪镇粮站2号库'),
  createSampleAddress(3, addressType.recipient, '万国兴', '13800000010', '重庆市 重庆市 渝北区', '万家大超市收货口'),
  createSampleAddress(4, addressType.recipient, '秦素芬', '13900000022', '四川省 泸州市 江阳区', '南坡路17号桑溪食堂'),
])

/**
 * Status of an application to become a driver. The user record contains it as `is_sj`, which is 0 if there is no
 * application. A rejection also resets `is_sj` to 0, so that the user can apply again.
 */
export const driverStatus = { pending: 1, approved: 2, rejected: 3 } as const

interface Driver extends DriverProfile {
  user_id: number
}
/** Returns the path of a drawing that stands in for the photo of a driver's document. */
const getSampleDocumentPicturePath = (drawing: string) => getPicturePath(drawing, 'blue')

/** The profiles of all drivers, including those whose application is pending. */
export const drivers = table('drivers', (): Driver[] => [
  {
    user_id: 104,
    chengyundanwei: '桑溪顺路货运部',
    staff_name: '赵大勇',
    phone: '13800000004',
    car_num: '渝A·6D208',
    car_numb: '渝A·1F35挂',
    card_a: getSampleDocumentPicturePath('identification-card'),
    card_b: getSampleDocumentPicturePath('identification-card'),
    jiashi: getSampleDocumentPicturePath('scroll'),
    xingshi: getSampleDocumentPicturePath('page-facing-up'),
    car: getPicturePath('delivery-truck', 'amber'),
    other: '',
  },
])

export const findDriverProfile = (userId: number | undefined) => drivers.find(({ user_id }) => user_id === userId)

/** The freight contracts that merchants have signed. */
export const contracts = [
  { id: 31, user_id: sampleMerchantId, title: '桑溪镇粮油运输合同（2026年）' },
  { id: 32, user_id: sampleMerchantId, title: '万家大超市供货合同' },
]
