import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'
import { isSameNumber } from '@/common/numeric'
import type { PagePath } from '@/runtime/pages'
import type { CertificateKey } from '../meatOrder'

/** An animal that can be added to an order. */
export interface AvailableAnimal {
  /** Chip number. */
  xinpian_num?: string
  /** Code under which the slaughterhouse has received the animal. */
  jieliuma?: string
}

/** API methods, pages and rules for the orders of the slaughterhouse. */
export const slaughterhouse = {
  /** The server's code for users who run this plant. */
  roleCode: 2,
  loadOrders: api.door.tuzaiOrder,
  orderListPage: 'pages/slaughter/slaughter' as PagePath,
  orderFormPage: 'pages/slaughter/careateOrder' as PagePath,
  createOrder: api.door.createTuZaiOrder,
  /** Certificates in the form for new orders. */
  certificates: ['img', 'img_c'] as CertificateKey[],
  loadAvailableAnimals: api.door.getNiuFromXinpian,
  addAnimals: api.door.orderAddGoods,
  /**
   * Whether the plant receives live animals. Only the slaughterhouse does: it gives them receiving codes, tests them
   * for drugs and counts them. The cutting plant reuses this data.
   */
  receivesAnimals: true,
  finishOrder: api.door.tuzaiOrderEnd,
}
/** The slaughterhouse or the cutting plant. Their pages are the same except for these options. */
export type MeatPlant = typeof slaughterhouse

/** API methods, pages and rules for the orders of the cutting plant. */
export const cuttingPlant: MeatPlant = {
  roleCode: 3,
  loadOrders: api.door.fengeOrder,
  orderListPage: 'pages/segmentation/segmentation',
  orderFormPage: 'pages/segmentation/careateOrder',
  createOrder: api.door.createfengeOrder,
  certificates: ['img_c'],
  loadAvailableAnimals: api.door.getNiuFromXinpianb,
  addAnimals: api.door.fengeOrderAddGoods,
  receivesAnimals: false,
  finishOrder: api.door.fengeOrderEnd,
}

/**
 * Restricts a page to users who run this plant. The returned promise resolves once the server has confirmed the role:
 *
 *     void requireMeatPlantRole(cuttingPlant).then(list.restart)
 */
export const requireMeatPlantRole = ({ roleCode }: MeatPlant) =>
  requireRole({
    role: 'meatPlant',
    check: api.door.merTzStatus,
    isAllowed: (data) => isSameNumber(data?.new_type, roleCode),
    deniedMessage: '无权限',
  })
