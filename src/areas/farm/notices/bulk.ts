import type { tradeForm } from './tradeForm'

const pictures = {
  1: '/3471c54053069e71dc853d6812b1490e.png',
  2: '/452f0406f2059c8795b815ae725228e0.png',
  3: '/9946a7cb3c595e13d8cff5a999b4e48e.png',
  4: '/2bca8429a60c7d88da3d6c5894e033fc.png',
}

/** Who delivers what, by purpose, for the operator's own publisher. */
const batch = [
  {
    user_name: '秦素芬',
    time: '2024-11-07',
    at: ['桑溪镇牧业路3号', '桑溪镇南坡村2组'],
    imgs: [pictures[1], pictures[4]],
  },
  {
    user_name: '何守田',
    time: '2024-11-07',
    at: ['青禾县北门牛市', '青禾县柳湾村5组'],
    imgs: [pictures[2], pictures[2]],
  },
  {
    user_name: '陈立冬',
    time: '2024-11-08',
    at: ['石桥镇冷库旁', '石桥镇上河村1组'],
    imgs: [pictures[3], pictures[3]],
  },
  {
    user_name: '罗春燕',
    time: '2024-11-08',
    at: ['柳湾镇屠宰场', '柳湾镇松林村4组'],
    imgs: [pictures[4], pictures[1]],
  },
] as const

/** Four notices at once, all of one purpose and for the region that the form names. */
export function bulkNotices({ type, province, city, area }: ReturnType<typeof tradeForm>['form']) {
  const purpose = Number(type) === 1 ? 0 : 1
  return batch.map(({ user_name, time, at, imgs }) => ({
    type,
    user_name,
    pinzhong: '西门塔尔',
    num: 40,
    weight: 1300,
    price: '26-32',
    province,
    city,
    area,
    address_detail: at[purpose],
    time,
    content: '西门塔尔散养公牛，1300斤以上，有意面谈',
    imgs: imgs[purpose],
  }))
}
