import type { Numeric } from '@/common/numeric'

/** A researcher who works on the problems of cattle companies. */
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

/** A problem that a cattle company wants a researcher to solve. */
export interface ResearchRequest {
  id?: number
  /** Name of the company. */
  demand_name?: string
  /** One of the `businessTypes`. */
  demand_leixing?: string
  /** Title of the research topic. */
  demand_biaoti?: string
  /** The company's suggestion for a solution. */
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

/** Values of `type` in the URL of a research request's detail page: the list from which the user opens the page. */
export const ResearchRequestListType = { open: 1, own: 9 } as const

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
    'ranking.demandList': { list?: ResearchRequest[] } | null
    'ranking.jiebangList': { list?: ResearchRequest[] } | null
    'ranking.myDemandList': { list?: ResearchRequest[] } | null
    /** The expert or research request with the requested ID. */
    'ranking.temdDetail': (ResearchExpert & ResearchRequest) | null
    'ranking.jiedan': null
  }

  interface RequestParams {
    'ranking.teamList': { page: Numeric }
    'ranking.demandList': { page: Numeric }
    'ranking.jiebangList': { page: Numeric }
    'ranking.myDemandList': { page: Numeric }
    'ranking.temdDetail': { id: Numeric }
    'ranking.jiedan': { id: Numeric }
    'ranking.teamAdd': {
      team_name: string
      team_img: string
      team_danwei: string
      team_zhicheng: string
      team_zhuanye: string
      team_jieshao: string
      team_dizhi: string
      team_mobile: string
    }
    'ranking.demandAdd': {
      demand_name: string
      demand_leixing: string
      demand_biaoti: string
      demand_jiejue: string
      demand_zhichi: string
      demand_money: string
      demand_renyuan: string
      demand_user_name: string
      demand_user_mobile: string
    }
  }
}
