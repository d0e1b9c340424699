/*
 * Types the endpoints for slaughterhouse and cutting plant orders by merging them into the shared
 * interfaces of `@/api/replies`. `Replies` gives the data that comes back and `RequestParams` what
 * is sent, under the same endpoint names. The order and animal shapes come from `meatOrder`, so
 * the forms and the requests rely on the same certificate field names.
 */
import type { Numeric } from '@/common/numeric'
import type { BeefLabel, CertificateFields, MeatOrderAnimal, GeneticTest, MeatOrder } from '../meatOrder'
import type { InstitutionLists } from './certificateFields'
import type { AvailableAnimal } from './meatPlants'

/** One page of a list. */
export interface ListPage<Row> {
  /**
   * Can be absent or null, so convert it with `arrayOrEmpty` or similar before iterating.
   */
  list?: Row[] | null
  /** Number of rows on all pages. */
  count?: number
}

/** A new order. Only the slaughterhouse sends the animals' certificate (`img`) and the drug test (`img_other`). */
type MeatOrderParams = {
  good_num: string
  phone: Numeric
  /**
   * Optional, like the `img` fields joined on below. The fields of `img_a`, `img_b` and `img_c`
   * are mandatory for both plants, even where a plant's form doesn't show those certificates.
   */
  img_other?: string
  img_other_time?: string
} & CertificateFields<'img_a' | 'img_b' | 'img_c'> &
  Partial<CertificateFields<'img'>>

declare module '@/api/replies' {
  // Order lists arrive as bare arrays without a total, while animals and labels come in a
  // `ListPage` with `count`. Endpoints typed as plain null return no data, so success has to be
  // read from the reply's `code`.
  interface Replies {
    'door.tuzaiOrder': MeatOrder[] | null
    'door.fengeOrder': MeatOrder[] | null
    'door.getNiuFromXinpian': ListPage<AvailableAnimal> | null
    'door.getNiuFromXinpianb': ListPage<AvailableAnimal> | null
    'door.orderAddGoods': null
    'door.fengeOrderAddGoods': null
    'door.orderAddJiyin': null
    'door.tuzaiOrderEnd': null
    'door.fengeOrderEnd': null
    'door.createTuZaiOrder': null
    'door.createfengeOrder': null
    'door.getzhengjianname': InstitutionLists | null
    'door.niuOrderDetail': MeatOrder | null
    'door.fengeupdateimg': null
    /** A list with the order that has the requested number. The list is empty if there is no such order. */
    'door.searchOrder': MeatOrder[] | null
    'door.getCodeList': ListPage<BeefLabel> | null
    'door.getCodeListbing': ListPage<BeefLabel> | null
    'door.codeBing': null
    'door.codeBingBatch': null
    'door.codeBingbing': null
    'door.codeBingbingBatch': null
  }

  // Keep the slaughterhouse and cutting plant counterparts alike: `cuttingPlant` must fit the type
  // derived from `slaughterhouse`. Note that some endpoints identify the order by `order_id` and
  // others by `order_num`.
  interface RequestParams {
    'door.orderAddGoods': { order_id: Numeric; niu_xinpian: MeatOrderAnimal[] }
    'door.fengeOrderAddGoods': { order_id: Numeric; niu_xinpian: MeatOrderAnimal[] }
    'door.orderAddJiyin': { order_id: Numeric; this_jyjc: GeneticTest[] }
    'door.tuzaiOrderEnd': { order_id: Numeric }
    'door.fengeOrderEnd': { order_id: Numeric }
    'door.niuOrderDetail': { order_id: Numeric }
    'door.fengeupdateimg': { order_id: Numeric } & CertificateFields<'img_a' | 'img_b'>
    'door.searchOrder': { order_num: string }
    'door.getCodeList': { order_detail_id: Numeric; page: Numeric }
    'door.getCodeListbing': { order_id: Numeric; page: Numeric }
    'door.codeBing': { order_num: string; niu_xinpian: string; id?: Numeric }
    'door.codeBingBatch': { order_num: string; niu_xinpian: string; id?: Numeric }
    'door.codeBingbing': { order_num: string; id?: Numeric }
    'door.codeBingbingBatch': { order_num: string; id?: Numeric }
    'door.tuzaiOrder': { status: Numeric; page: Numeric }
    'door.fengeOrder': { status: Numeric; page: Numeric }
    /** `niu_xinpian` is the search text, which may be empty. */
    'door.getNiuFromXinpian': { niu_xinpian: string; page: Numeric; page_num: Numeric }
    'door.getNiuFromXinpianb': { niu_xinpian: string; page: Numeric; page_num: Numeric }
    'door.createTuZaiOrder': MeatOrderParams
    'door.createfengeOrder': MeatOrderParams
  }
}
