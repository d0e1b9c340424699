import type { Numeric } from '@/common/numeric'

export interface EpidemicTotals {
  nowConfirm?: Numeric
  confirm?: Numeric
  noInfect?: Numeric
  heal?: Numeric
  dead?: Numeric
}

/** A district or a province. */
export interface EpidemicAreaRecord {
  name?: string
  total?: EpidemicTotals
}

export interface EpidemicInstitutionRecord {
  name?: string
  address?: string
  mobile?: Numeric
  latitude?: Numeric
  longitude?: Numeric
}

export interface EpidemicArticleRecord {
  id?: number
  title?: string
  create_time?: string
  /** HTML */
  content?: string
}

export interface EpidemicDataReply {
  lastUpdateTime?: string
  article?: EpidemicArticleRecord[]
  /** One that tests, and one that vaccinates. */
  organization?: EpidemicInstitutionRecord | null
  vaccinum?: EpidemicInstitutionRecord | null
  /** The city with its districts. */
  cq?: { total?: EpidemicTotals; children?: EpidemicAreaRecord[] }
  quanguo?: EpidemicAreaRecord[]
  chinaTotal?: EpidemicTotals
}

/** Somebody whose temperature was too high at a checkpoint. */
export interface EpidemicCaseRecord {
  id?: number
  create_time?: string
  address?: string
  number?: string
  name?: string
  city?: string
  img?: string
  IDCard?: string
  phone?: string
  test_time?: string
  test_address?: string
  temperature?: Numeric
  /** When it was taken, as a message says it. */
  time?: string
  do_num?: Numeric
  verify_time?: Numeric
  treat_time?: string
  treat_hospital?: string
  treat_result?: string
}

export interface EpidemicCasesReply {
  street?: { name?: string }
  community?: { name?: string }
  count1?: Numeric
  count2?: Numeric
  count3?: Numeric
  count4?: Numeric
  count5?: Numeric
  Epidemic?: EpidemicCaseRecord[]
}

declare module '@/api/replies' {
  interface Replies {
    'epidemic.epidemicData': EpidemicDataReply | null
    'epidemic.organizationList': EpidemicInstitutionRecord[] | null
    'epidemic.articleDetail': EpidemicArticleRecord | null
    'epidemic.epidemicList': EpidemicCasesReply | null
    'epidemic.epidemicDetail': EpidemicCaseRecord | null
  }

  interface RequestParams {
    'epidemic.organizationList': { type: string }
    'epidemic.articleDetail': { id: Numeric }
    'epidemic.epidemicList': { status: Numeric; page: Numeric; communityId: Numeric }
    'epidemic.epidemicDetail': { id: Numeric }
    'epidemic.doSomething': { id: Numeric; status: Numeric }
    'epidemic.treat': { treat_hospital: string; treat_time: string; treat_result: string; id: Numeric }
    'epidemic.cancelStatus': { id: Numeric }
  }
}
