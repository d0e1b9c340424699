import type { Numeric } from '@/common/numeric'

/** A residential community. Requests name it `small_area_id`, pages `shop_id`. */
export interface CommunityRecord {
  id?: number
  name?: string
  img?: string
  synopsis?: string
  address?: string
  /** Likes that its activities have got. */
  area_fabulous?: Numeric
  /** Good deeds that were told of. */
  good_man?: Numeric
  mobile?: string
}

/** A home in a community, and who holds it. */
export interface OwnerRecord {
  id?: number
  master?: string
  /** Building, unit, floor and room. */
  floor?: string
  /** Square metres of the home, and of its garage. */
  house_area?: Numeric
  car_area?: Numeric
  phone?: string
  /** The portrait that he was certified with. */
  approve_user_img?: string
}

/** An article, a broadcast or a post in a list. */
export interface ArticleRecord {
  id?: number
  title?: string
  title_img?: string
  create_time?: string
  /** HTML */
  details?: string
}

export interface PostRecord extends ArticleRecord {
  /** 2 a discussion, 5 an activity. */
  type?: Numeric
  /** Who organised an activity, who helped, and the points that each of them got. */
  activity_user?: string
  activity_user_integral?: Numeric
  activity_users?: { name?: string }[]
  activity_users_integral?: Numeric
}

export interface PostComment {
  image?: string
  wx_name?: string
  create_time?: string
  content?: string
}

export interface PostReply {
  distxt?: PostRecord
  comment?: PostComment[]
  /** 1 the user likes it. */
  fabulou?: Numeric
  /** How many likes the community has, and how many this post. */
  fabulousNum?: Numeric
  fabulous_count?: Numeric
  fabulous_detail?: { user_nickname?: string; wx_name?: string; mobile?: string }[]
}

export interface VoteRecord {
  id?: number
  title?: string
  /** HTML */
  content?: string
  create_time?: string
  /** Unix seconds. */
  end_time?: Numeric
  /** 1 one option, 2 up to `vote_num` of them. */
  vote_type?: Numeric
  vote_num?: Numeric
  /** How many have voted. */
  count?: Numeric
}

/** How a vote stands, and whether the user may still take part: 2 he may. */
export interface VoteStanding {
  bili?: { vote_type?: Numeric; vote_num?: Numeric; is_vote?: Numeric }
  /** Households that chose it, and the square metres of their homes. */
  detail?: { choose?: string; people?: Numeric; area?: Numeric }[]
}

/** What users agree to before they vote or rate. */
export interface AgreementRecord {
  title?: string
  /** HTML */
  details?: string
}

/** What a resident has asked the manager. */
export interface OwnerQuestion {
  problem?: string
  /** Empty until it is answered. */
  reply?: string
  create_time?: string
}

export interface DrawCampaign {
  /** Unix seconds: when the draw opens and closes, and until when prizes are handed out. */
  start_time?: Numeric
  end_time?: Numeric
  win_time?: Numeric
  /** Where they are handed out, and whom to call. */
  address?: string
  phone?: string
  /** An advertisement, and the page that it opens. */
  ad_words?: string
  url?: string
}

export interface CommunityPrize {
  prize_id?: number
  name?: string
  img?: string
  sponsor?: string
  /** The sponsor's offers, a page of the app. */
  url?: string
  /** "红包" is paid out by itself; anything else is fetched. */
  type_name?: string
  /** Yuan. */
  amount?: Numeric
  /** 1 the user has drawn. */
  is_win?: Numeric
  /** 1 he has got his prize. */
  is_get?: Numeric
  /** 2 it wasn't handed over yet. */
  status?: Numeric
}

/** Somebody of the party branch or of the owners' committee. */
export interface CommitteeMember {
  name?: string
  job?: string
  head_img?: string
  integral?: Numeric
  mobile?: string
}

export interface PropertyStaff {
  name?: string
  position?: string
  img?: string
  phone?: string
}

/** What a resident has published: an interest group, a tip for parents, a good deed. */
export interface PublicationRecord {
  id?: number
  title?: string
  details?: string
  /** Of an interest group: until when one can join, in Unix seconds, and whom to call. */
  end_time?: Numeric
  name?: string
  phone?: string
  /** Each path has a comma before it. */
  title_img?: string
  video?: string
  create_time?: string
  /** 1 approved, 2 refused, 3 under review. */
  status?: Numeric
}

export interface SurveyRecord {
  id?: number
  title?: string
  img?: string
  create_time?: string
  /** HTML */
  content?: string
  /** Unix seconds. */
  end_time?: Numeric
  /** 2 the user may answer it. */
  is_survey?: Numeric
}

export interface SurveyQuestion {
  id?: number
  title?: string
  /** 1 one option, 2 several. */
  status?: Numeric
  /** The options, as JSON. */
  content?: string
  /** What the user has answered. */
  result?: string[] | string | null
}

/** Sold while people can't go out. */
export interface SupplyGoods {
  id?: number
  good_img?: string
  good_name?: string
  name?: string
  good_price?: Numeric
}

/** A shop where supplies are handed out. */
export interface SupplyPoint {
  id?: number
  img?: string
  merchant_name?: string
  customer_phone?: Numeric
  merchant_phone?: Numeric
  merchant_address?: string
  latitude?: Numeric
  longitude?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'owner.getList': CommunityRecord[] | null
    'owner.getListDetail': CommunityRecord | null
    'owner.getDistxt': { discuss?: PostRecord[] } | null
    'owner.getDisClassifyList': PostRecord[] | null
    'owner.getDistxtDetail': PostReply | null
    'owner.DistxtAddComment': null
    'owner.doFabulous': null
    /** Articles and publications. */
    'owner.getArticle': (ArticleRecord & PublicationRecord)[] | null
    'owner.getArticleDetails': ArticleRecord | null
    'owner.getVoteList': VoteRecord[] | null
    'owner.getVoteDetail': MsgPayload<{ vote?: VoteRecord } | null>
    'owner.rateDetail': VoteStanding | null
    'owner.CommitVote': null
    'owner.getUserAgreement': AgreementRecord | null
    'owner.Owner': OwnerRecord | null
    'owner.water_owner': { owner?: OwnerRecord[] } | null
    'owner.OwnerApply': null
    'owner.getDisworry': OwnerQuestion[] | null
    'owner.AddDisworry': null
    'owner.getPrizeDetail': { prizeSmallArea?: CommunityPrize[]; smallAreaOpen?: DrawCampaign } | null
    'owner.getWinPrize': CommunityPrize | null
    'owner.getPrize': CommunityPrize | null
    'owner.prizeCode': { prize?: CommunityPrize; smallAreaOpen?: DrawCampaign } | null
    'owner.getCodeInfo': { prize?: CommunityPrize; userApprove?: OwnerRecord } | null
    'owner.submitPrize': { status?: Numeric } | null
    'owner.getUsers': CommitteeMember[] | null
    'owner.getpropertys': PropertyStaff[] | null
    'owner.myActivityDetail': PublicationRecord[] | null
    'owner.subActivityDetail': null
    'owner.delArticle': null
    'owner.getSurvey': SurveyRecord[] | null
    'owner.getSurveyDetail': { survey?: SurveyRecord; question?: SurveyQuestion[] } | null
    'owner.addSurery': null
    'merchant.epidemicGoods': SupplyGoods[] | null
    'merchant.getVaccinationMerchant': SupplyPoint[] | null
  }

  interface RequestParams {
    'owner.getListDetail': { small_area_id: Numeric }
    'owner.getDistxt': { small_area_id: Numeric; type: string }
    'owner.getDisClassifyList': { classify_id: Numeric; type: Numeric }
    'owner.getDistxtDetail': { id: Numeric }
    'owner.doFabulous': { txt_id: Numeric }
    'owner.getArticle': { cate_id: Numeric; small_area_id: Numeric; page?: Numeric }
    'owner.getArticleDetails': { id: Numeric }
    'owner.getVoteList': { small_area_id: Numeric }
    'owner.getVoteDetail': { vote_id: Numeric }
    'owner.rateDetail': { small_area_id: Numeric; vote_id: Numeric }
    'owner.CommitVote': { small_area_id: Numeric; vote_id: Numeric; vote_option: string[] }
    'owner.Owner': { small_area_id: Numeric }
    'owner.water_owner': { master: string; small_area_id: Numeric }
    'owner.OwnerApply': { approve_user_img: string; phone: string; code: string; small_area_id: Numeric; id: Numeric }
    'owner.getDisworry': { small_area_id: Numeric }
    'owner.AddDisworry': { small_area_id: Numeric; problem: string; type: Numeric }
    'owner.getPrizeDetail': { small_area_id: Numeric }
    'owner.getWinPrize': { small_area_id: Numeric }
    'owner.getPrize': { small_area_id: Numeric }
    'owner.prizeCode': { small_area_id: Numeric }
    'owner.getCodeInfo': { prize_id: Numeric }
    'owner.submitPrize': { prize_id: Numeric; small_area_id: Numeric }
    'owner.getUsers': { small_area_id: Numeric; status: string; page: Numeric }
    'owner.getpropertys': { small_area_id: Numeric; page: Numeric }
    'owner.myActivityDetail': { small_area_id: Numeric; cate_id: Numeric; page: Numeric }
    'owner.delArticle': { small_area_id: Numeric; id: Numeric }
    'owner.getSurvey': { small_area_id: Numeric; page: Numeric }
    'owner.getSurveyDetail': { id: Numeric }
    'owner.addSurery': { small_area_id: Numeric; id: Numeric; content: Record<string, string | string[]> }
    'merchant.epidemicGoods': { page: Numeric; keywords: string }
    'merchant.getVaccinationMerchant': { page: Numeric; keywords: string }
  }
}
