import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'
import { isSameNumber } from '@/common/numeric'
import type { PagePath } from '@/runtime/pages'
import type { Certificate } from '../meatOrder'

/** An animal that can be put on an order. */
export interface OfferedChip {
  xinpian_num?: string
  jieliuma?: string
}

/** What differs between the two that keep orders of cattle. */
export const slaughterhouse = {
  role: 2,
  orders: api.door.tuzaiOrder,
  list: 'pages/slaughter/slaughter' as PagePath,
  form: 'pages/slaughter/careateOrder' as PagePath,
  create: api.door.createTuZaiOrder,
  /** The certificates that an order is created with. */
  papers: ['img', 'img_c'] as Certificate[],
  chips: api.door.getNiuFromXinpian,
  addChips: api.door.orderAddGoods,
  /** It receives the animals: gives them their codes, tests them for drugs, counts them. The other finds that done. */
  receives: true,
  finish: api.door.tuzaiOrderEnd,
}
export type MeatWorks = typeof slaughterhouse

export const cuttingPlant: MeatWorks = {
  role: 3,
  orders: api.door.fengeOrder,
  list: 'pages/segmentation/segmentation',
  form: 'pages/segmentation/careateOrder',
  create: api.door.createfengeOrder,
  papers: ['img_c'],
  chips: api.door.getNiuFromXinpianb,
  addChips: api.door.fengeOrderAddGoods,
  receives: false,
  finish: api.door.fengeOrderEnd,
}

/** For their pages: `void onlyPeopleOf(cuttingPlant).then(list.restart)` */
export const onlyPeopleOf = ({ role }: MeatWorks) =>
  requireRole({
    role: 'meatWorks',
    check: api.door.merTzStatus,
    isAllowed: (data) => isSameNumber(data?.new_type, role),
    deniedMessage: '无权限',
  })
