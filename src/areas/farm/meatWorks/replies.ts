/*
 * Adds the replies and parameters of the `door` calls for orders of cattle and their labels to the
 * interfaces of `@/api/replies`, by declaration merging. It exists for the type checker alone and
 * emits no code. A call has the same key in both interfaces, so a renamed key must change in both.
 */
import type { Numeric } from '@/common/numeric'
import type { BeefLabel, CertificateFields, ChipLine, GeneTest, MeatOrder } from '../meatOrder'
import type { Issuers } from './certificateFields'
import type { OfferedChip } from './works'

/** Some of them, and how many there are in all. */
export interface Part<Row> {
  /**
   * May be null or absent, so readers such as `useLabels` pass it through `arrayOrEmpty`.
   */
  list?: Row[] | null
  /**
   * Counts the rows of all pages, not those in `list`: with 23 labels and pages of 10, `useLabels`
   * gets 3 pages.
   */
  count?: number
}

declare module '@/api/replies' {
  interface Replies {
    'door.tuzaiOrder': MeatOrder[] | null
    'door.fengeOrder': MeatOrder[] | null
    'door.getNiuFromXinpian': Part<OfferedChip> | null
    'door.getNiuFromXinpianb': Part<OfferedChip> | null
    'door.orderAddGoods': null
    'door.fengeOrderAddGoods': null
    'door.orderAddJiyin': null
    'door.tuzaiOrderEnd': null
    'door.fengeOrderEnd': null
    'door.createTuZaiOrder': null
    'door.createfengeOrder': null
    'door.getzhengjianname': Issuers | null
    'door.niuOrderDetail': MeatOrder | null
    'door.fengeupdateimg': null
    /** Orders of that number; there should be one. */
    'door.searchOrder': MeatOrder[] | null
    'door.getCodeList': Part<BeefLabel> | null
    'door.getCodeListbing': Part<BeefLabel> | null
    'door.codeBing': null
    'door.codeBingBatch': null
    'door.codeBingbing': null
    'door.codeBingbingBatch': null
  }

  // The binding calls leave `id` optional because `codeOf` gives undefined for a scanned text
  // without "=". In `door.fengeupdateimg`, the fields of both certificates stand beside `order_id`
  // in one flat object.
  interface RequestParams {
    'door.orderAddGoods': { order_id: Numeric; niu_xinpian: ChipLine[] }
    'door.fengeOrderAddGoods': { order_id: Numeric; niu_xinpian: ChipLine[] }
    'door.orderAddJiyin': { order_id: Numeric; this_jyjc: GeneTest[] }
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
  }
}
