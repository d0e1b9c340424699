import type { Numeric } from '@/common/numeric'
import type { CattleArchive, CattleRecord } from '@/records/cattle'

/** An animal among those sold, or that came into or left the pen. Its `id` is that of the sale if it has left. */
export interface HerdRow {
  id?: number
  niu_bianhao?: string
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
    /** `count` is that of all pages. */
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
