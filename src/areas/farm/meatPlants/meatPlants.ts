import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'
import { isSameNumber } from '@/common/numeric'
import type { PagePath } from '@/runtime/pages'
import type { CertificateKey } from '../meatOrder'

/** An animal that can be added to an order. */
export interface AvailableAnimal {
  /** Chip number. */
  xinpian_num?: string
  /** Code that the slaughterhouse assigned to the animal on arrival. */
  jieliuma?: string
}

/** API methods, pages and options for slaughter orders. */
export const slaughterhouse = {
  /** The server's role code for the owner of this plant. */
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
   * Whether the plant receives live animals. Only the slaughterhouse does. It assigns a receiving code to each animal
   * and tests the animals for drugs.
   */
  receivesAnimals: true,
  finishOrder: api.door.tuzaiOrderEnd,
}
/** The slaughterhouse or the cutting plant. Both use the same components, and only differ in these options. */
export type MeatPlant = typeof slaughterhouse

/** API methods, pages and options for cutting orders. */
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
 * Restricts a page to the owner of the given plant. To load data only after the server has confirmed the role, use the
 * returned promise:
 *
 *     void requireMeatPlantRole(cuttingPlant).then(list.restart)
 */
export const requireMeatPlantRole = ({ roleCode }: MeatPlant) =>
  requireRole({
    role: 'meatPlant',
    check: api.door.merTzStatus,
    // The server returns the user's role code in `new_type`.
    isAllowed: (data) => isSameNumber(data?.new_type, roleCode),
    deniedMessage: '无权限',
  })
