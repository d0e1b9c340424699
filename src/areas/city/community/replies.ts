import type { Numeric } from '@/common/numeric'

/** A residential community. Its ID is called `small_area_id` in requests and `shop_id` in page URLs. */
export interface CommunityRecord {
  id?: number
  name?: string
  img?: string
  synopsis?: string
  address?: string
  /** Number of likes for the community's activities. */
  area_fabulous?: Numeric
  /** Number of good deeds that residents have published. */
  good_man?: Numeric
  mobile?: string
}

/** A home in a community and its owner. */
export interface OwnerRecord {
  id?: number
  /** Name of the owner. */
  master?: string
  /** Address within the community, such as "3栋1单元502". */
  floor?: string
  /** Size of the home in square metres. */
  house_area?: Numeric
  /** Size of the garage in square metres. */
  car_area?: Numeric
  phone?: string
  /** The owner's photo, uploaded during the owner verification. */
  approve_user_img?: string
}

/** An article, announcement or post in a community. */
export interface ArticleRecord {
  id?: number
  title?: string
  title_img?: string
  create_time?: string
  /** As HTML. */
  details?: string
}

export interface PostRecord extends ArticleRecord {
  /** 2: discussion, 5: activity. */
  type?: Numeric
  /** Name of the person who organised the activity. */
  activity_user?: string
  /** Points that the organiser has earned. */
  activity_user_integral?: Numeric
  /** Helpers at the activity. */
  activity_users?: { name?: string }[]
  /** Points that each helper has earned. */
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
  /** 1 if the user has liked the post. */
  fabulou?: Numeric
  /** Number of likes for all posts of the community. */
  fabulousNum?: Numeric
  /** Number of likes for this post. */
  fabulous_count?: Numeric
  /** Users who have liked the post. */
  fabulous_detail?: { user_nickname?: string; wx_name?: string; mobile?: string }[]
}

export interface VoteRecord {
  id?: number
  title?: string
  /** As HTML. */
  content?: string
  create_time?: string
  /** In Unix seconds. */
  end_time?: Numeric
  /** 1: voters can choose one option, 2: voters can choose up to `vote_num` options. */
  vote_type?: Numeric
  vote_num?: Numeric
  /** Number of voters so far. */
  count?: Numeric
}

/** The current result of a vote, with the limits for voters. */
export interface VoteResult {
  /** The same limits as in `VoteRecord`. `is_vote` is 2 if the user hasn't voted yet. */
  bili?: { vote_type?: Numeric; vote_num?: Numeric; is_vote?: Numeric }
  /** `people` is the number of households that chose the option, and `area` their total floor area in m². */
  detail?: { choose?: string; people?: Numeric; area?: Numeric }[]
}

/** Agreement that users must accept before they vote or answer a survey. */
export interface AgreementRecord {
  title?: string
  /** As HTML. */
  details?: string
}

/** A resident's question to the community manager. */
export interface OwnerQuestion {
  problem?: string
  /** The manager's answer. Empty if there is none yet. */
  reply?: string
  create_time?: string
}

/** A community's prize draw. All times are in Unix seconds. */
export interface DrawCampaign {
  start_time?: Numeric
  end_time?: Numeric
  /** Last day on which winners can collect their prize. */
  win_time?: Numeric
  /** Place where winners collect their prize. */
  address?: string
  /** Phone number for questions about collecting a prize. */
  phone?: string
  ad_words?: string
  /** Page that the advertisement in `ad_words` opens. */
  url?: string
}

export interface CommunityPrize {
  prize_id?: number
  name?: string
  img?: string
  sponsor?: string
  /** Page of the app with the sponsor's offers. */
  url?: string
  /** "红包" for money, which the server adds to the winner's balance. Winners collect other prizes in person. */
  type_name?: string
  /** Amount of money in yuan. */
  amount?: Numeric
  /** 1 if the user has already taken part in the draw. */
  is_win?: Numeric
  /** 1 if the user has collected the prize. */
  is_get?: Numeric
  /** 2 if the winner hasn't collected the prize yet. */
  status?: Numeric
}

/** A member of the community's party branch or owners' committee. */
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

/** A resident's publication: an interest group, a tip for parents or a good deed. */
export interface PublicationRecord {
  id?: number
  title?: string
  details?: string
  /** Deadline for joining an interest group, in Unix seconds. */
  end_time?: Numeric
  /** Contact person of an interest group. */
  name?: string
  phone?: string
  /** Picture paths, with a comma before each path. */
  title_img?: string
  video?: string
  create_time?: string
  /** 1: approved, 2: rejected, 3: under review. */
  status?: Numeric
}

export interface SurveyRecord {
  id?: number
  title?: string
  img?: string
  create_time?: string
  /** As HTML. */
  content?: string
  /** In Unix seconds. */
  end_time?: Numeric
  /** 2 if the user hasn't answered the survey yet. */
  is_survey?: Numeric
}

export interface SurveyQuestion {
  id?: number
  title?: string
  /** 1: the user can choose one answer, 2: the user can choose several answers. */
  status?: Numeric
  /** JSON array of the possible answers. */
  content?: string
  /** The answers that the user has already submitted. */
  result?: string[] | string | null
}

/** A daily necessity that shops sell during an epidemic. */
export interface SupplyProduct {
  id?: number
  good_img?: string
  good_name?: string
  name?: string
  good_price?: Numeric
}

/** A shop that supplies residents with daily necessities during an epidemic. */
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
    /** Articles by the owners' committee or publications by residents, depending on the category. */
    'owner.getArticle': (ArticleRecord & PublicationRecord)[] | null
    'owner.getArticleDetails': ArticleRecord | null
    'owner.getVoteList': VoteRecord[] | null
    'owner.getVoteDetail': MsgPayload<{ vote?: VoteRecord } | null>
    'owner.rateDetail': VoteResult | null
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
    'merchant.epidemicGoods': SupplyProduct[] | null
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
    /** Lists communities: those that match a keyword, all in a certain order, or the nearest `number` per page. */
    'owner.getList':
      | { page: Numeric; keyword: string }
      | { page: Numeric; sort: string }
      | { page: Numeric; longitude: Numeric; latitude: Numeric; number: Numeric }
    'owner.DistxtAddComment': { txt_id: Numeric; content: string }
    /** Saves a publication of any category, not only activities. A new publication has no `id`. */
    'owner.subActivityDetail': {
      small_area_id: Numeric
      cate_id: Numeric
      detail: Omit<PublicationRecord, 'title_img'> & { title_img?: string[] }
    }
  }
}
