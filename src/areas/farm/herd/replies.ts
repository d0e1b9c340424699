import type { Numeric } from '@/common/numeric'
import type { CattleArchive, CattleRecord } from '@/records/cattle'

/** A row in a list of animals that have entered or left the pen. */
export interface HerdRow {
  /** ID of the animal's record, or of its sale if the animal has left the pen. */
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
    /** `count` is the number of animals on all pages. */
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
  }
}
