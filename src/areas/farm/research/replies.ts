import type { Numeric } from '@/common/numeric'

/** A researcher who offers to solve what farms and traders can't. */
export interface ResearchExpert {
  id?: number
  team_name?: string
  team_img?: string
  /** Employer, title, and what he knows best. */
  team_danwei?: string
  team_zhicheng?: string
  team_zhuanye?: string
  team_jieshao?: string
  team_dizhi?: string
  /** A phone number, or whatever else reaches him. */
  team_mobile?: Numeric
}

/** What a firm wants to be solved. */
export interface ResearchDemand {
  id?: number
  /** The firm, and its sort of business. */
  demand_name?: string
  demand_leixing?: string
  demand_biaoti?: string
  /** How the firm would go about it. */
  demand_jiejue?: string
  /** What it needs help with, the most urgent first. */
  demand_zhichi?: string
  demand_money?: string
  /** Researchers whom it would like to see in it. */
  demand_renyuan?: string
  demand_user_name?: string
  demand_user_mobile?: Numeric
  create_at?: string
}

/** Where the user's own registration stands. */
export interface OwnExpert {
  status?: Numeric
  id?: number
  /** Why it was refused. */
  message_no?: string
}

declare module '@/api/replies' {
  interface Replies {
    'ranking.teamStatus': OwnExpert | null
    'ranking.teamList': { list?: ResearchExpert[] } | null
    'ranking.teamAdd': null
    'ranking.getleixing': string[] | null
    'ranking.demandAdd': null
    'ranking.demandList': { list?: ResearchDemand[] } | null
    'ranking.jiebangList': { list?: ResearchDemand[] } | null
    'ranking.myDemandList': { list?: ResearchDemand[] } | null
    /** An expert or a demand; no number is used for both. */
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
