import type { Numeric } from '@/common/numeric'
import type { CattleArchive, CattleRecord } from '@/records/cattle'

/** A row in the list of animals that have entered a pen, or in the list of animals that have left one. */
export interface HerdRow {
  /** ID of the animal. In the list of animals that have left a pen, this is the ID of the sale instead. */
  id?: number
  /** The animal's number. */
  niu_bianhao?: string
  /** Time at which the animal entered or left the pen. */
  create_at?: string
}

declare module '@/api/replies' {
  interface Replies {
    'cattel.addNiuType': { title?: string }[] | null
    'cattel.addNius': null
    'cattel.goodList': CattleRecord[] | null
    'cattel.goodDetail': CattleRecord | null
    'cattel.xiugai': null
    'cattel.niuRulan': null
    'cattel.delNiub': null
    'cattel.chukuList': HerdRow[] | null
    'cattel.chukuGoodDetail': CattleRecord | null
    'cattel.goodDetailFromXp': CattleArchive | null
    /** `count` is the total number of animals, not just those on this page. */
    'cattel.merDataCencus': { count?: Numeric; list?: HerdRow[] | null } | null
  }

  interface RequestParams {
    'cattel.goodList': { page: Numeric; type: Numeric }
    'cattel.goodDetail': { goodid: string }
    'cattel.niuRulan': { id: Numeric; xinpian_num: string }
    'cattel.delNiub': { id: Numeric }
    'cattel.chukuList': { page: Numeric }
    'cattel.chukuGoodDetail': { id: Numeric }
    'cattel.goodDetailFromXp': { xinpian_num: string }
    'cattel.merDataCencus': { startTime: string; endTime: string; type: Numeric; page: Numeric }
    'cattel.addNius': {
      niu_bianhao: string
      /** Breed. */
      good_name: string
      niu_color: string
      niu_chus: string
      niu_weight: string
      yangzhimuchang: string
      niu_jyjc: string
      niu_jyhgz: string
      niu_descc: string
      good_img_thumbnail: string
      good_img: string
    }
    /** The whole record, including the fields that the user hasn't changed. */
    'cattel.xiugai': CattleRecord
  }
}
