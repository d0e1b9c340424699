import type { Numeric } from '@/common/numeric'

/** A researcher who helps companies of the cattle industry. */
export interface ResearchExpert {
  id?: number
  team_name?: string
  team_img?: string
  /** Employer. */
  team_danwei?: string
  /** Professional title. */
  team_zhicheng?: string
  /** Fields of expertise. */
  team_zhuanye?: string
  /** Introduction. */
  team_jieshao?: string
  /** Postal address. */
  team_dizhi?: string
  /** Phone number or other contact details. */
  team_mobile?: Numeric
}

/** A problem for which a company is looking for a researcher. */
export interface ResearchDemand {
  id?: number
  /** Name of the company. */
  demand_name?: string
  /** One of the `businessTypes`. */
  demand_leixing?: string
  /** Title of the research topic. */
  demand_biaoti?: string
  /** The company's own idea for a solution. */
  demand_jiejue?: string
  /** Support that the company needs, starting with the most important. */
  demand_zhichi?: string
  /** How much the company is willing to pay. */
  demand_money?: string
  /** Researchers whom the company recommends. */
  demand_renyuan?: string
  /** Contact person. */
  demand_user_name?: string
  demand_user_mobile?: Numeric
  create_at?: string
}

/** The user's own registration as an expert. */
export interface ExpertRegistration {
  /** One of the values of `RegistrationStatus`. */
  status?: Numeric
  id?: number
  /** Reason for a rejection. */
  message_no?: string
}

declare module '@/api/replies' {
  interface Replies {
    'ranking.teamStatus': ExpertRegistration | null
    'ranking.teamList': { list?: ResearchExpert[] } | null
    'ranking.teamAdd': null
    'ranking.getleixing': string[] | null
    'ranking.demandAdd': null
    'ranking.demandList': { list?: ResearchDemand[] } | null
    'ranking.jiebangList': { list?: ResearchDemand[] } | null
    'ranking.myDemandList': { list?: ResearchDemand[] } | null
    /** Either an expert or a demand, depending on the requested ID. */
    'ranking.temdDetail': (ResearchExpert & ResearchDemand) | null
    'ranking.jiedan': null
  }

  interface RequestParams {
    'ranking.teamList': { page: Numeric }
    'ranking.demandList': { page: Numeric }
    'ranking.jiebangList': { page: Numeric }
    'ranking.myDemandList': { page: Numeric }
    'ranking.temdDetail': { id: Numeric }
    'ranking.jiedan': { id: Numeric }
  }
}
