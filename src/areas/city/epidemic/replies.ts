import type { Numeric } from '@/common/numeric'

/** Numbers of infections in an area. */
export interface EpidemicTotals {
  /** People who are currently infected. */
  nowConfirm?: Numeric
  /** All confirmed infections since the beginning of the epidemic. */
  confirm?: Numeric
  /** Infected people without symptoms. */
  noInfect?: Numeric
  /** People who have recovered. */
  heal?: Numeric
  dead?: Numeric
}

/** A district or province. */
export interface EpidemicAreaRecord {
  name?: string
  total?: EpidemicTotals
}

/** A place where people can get tested or vaccinated. */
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
  /** Text of the article, as HTML. Only `articleDetail` returns this field. */
  content?: string
}

export interface EpidemicDataReply {
  lastUpdateTime?: string
  article?: EpidemicArticleRecord[]
  /** A recommended test site. */
  organization?: EpidemicInstitutionRecord | null
  /** A recommended vaccination site. */
  vaccinum?: EpidemicInstitutionRecord | null
  /** Infections in the city of 重庆 and in its districts. */
  cq?: { total?: EpidemicTotals; children?: EpidemicAreaRecord[] }
  /** Infections in all provinces. */
  quanguo?: EpidemicAreaRecord[]
  chinaTotal?: EpidemicTotals
}

/** A person whose temperature was too high at a checkpoint. */
export interface EpidemicCaseRecord {
  id?: number
  create_time?: string
  address?: string
  /** Case number. */
  number?: string
  name?: string
  /** Place of the person's household registration. */
  city?: string
  img?: string
  IDCard?: string
  phone?: string
  test_time?: string
  test_address?: string
  temperature?: Numeric
  /** Time of the first measurement, formatted for use in the text message to the person. */
  time?: string
  /** How many times the staff have handled the case. */
  do_num?: Numeric
  /** Unix time of the second measurement. */
  verify_time?: Numeric
  treat_time?: string
  treat_hospital?: string
  treat_result?: string
}

export interface EpidemicCasesReply {
  street?: { name?: string }
  community?: { name?: string }
  /** Number of cases with status 1. `count2` to `count5` are the numbers for the other statuses. */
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
