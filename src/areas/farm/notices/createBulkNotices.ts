import { TradeType } from './tradeNotice'
import type { useTradeNoticeForm } from './useTradeNoticeForm'

const pictures = {
  1: '/3471c54053069e71dc853d6812b1490e.png',
  2: '/452f0406f2059c8795b815ae725228e0.png',
  3: '/9946a7cb3c595e13d8cff5a999b4e48e.png',
  4: '/2bca8429a60c7d88da3d6c5894e033fc.png',
}

/**
 * Templates for the notices that the operator publishes in bulk. `addresses` and `pictures` contain a value for
 * purchases, followed by one for sales.
 */
const noticeTemplates = [
  {
    user_name: '秦素芬',
    time: '2024-11-07',
    addresses: ['桑溪镇牧业路3号', '桑溪镇南坡村2组'],
    pictures: [pictures[1], pictures[4]],
  },
  {
    user_name: '何守田',
    time: '2024-11-07',
    addresses: ['青禾县北门牛市', '青禾县柳湾村5组'],
    pictures: [pictures[2], pictures[2]],
  },
  {
    user_name: '陈立冬',
    time: '2024-11-08',
    addresses: ['石桥镇冷库旁', '石桥镇上河村1组'],
    pictures: [pictures[3], pictures[3]],
  },
  {
    user_name: '罗春燕',
    time: '2024-11-08',
    addresses: ['柳湾镇屠宰场', '柳湾镇松林村4组'],
    pictures: [pictures[4], pictures[1]],
  },
] as const

/** Creates a notice from each template, with the type and region that the user has chosen in the form. */
export function createBulkNotices({ type, province, city, area }: ReturnType<typeof useTradeNoticeForm>['form']) {
  const isPurchase = Number(type) === TradeType.purchase
  const typeIndex = isPurchase ? 0 : 1
  return noticeTemplates.map((template) => ({
    type,
    user_name: template.user_name,
    pinzhong: '西门塔尔',
    num: 40,
    weight: 1300,
    price: '26-32',
    province,
    city,
    area,
    address_detail: template.addresses[typeIndex],
    time: template.time,
    content: '西门塔尔散养公牛，1300斤以上，有意面谈',
    imgs: template.pictures[typeIndex],
  }))
}
