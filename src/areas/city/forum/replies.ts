import type { Numeric } from '@/common/numeric'

interface Author {
  user_nickname?: string | null
  /** Name in WeChat. */
  wx_name?: string | null
  mobile?: Numeric | null
}

/** The operator's news or a user's post, either in the city forum or in the village forum. */
export interface ForumPost extends Author {
  id?: number
  title?: string
  /** HTML in news, plain text in users' posts. */
  content?: string
  /** Stored paths of the pictures, either as an array or separated with commas. */
  img?: string[] | string | null
  class_id?: Numeric
  class_name?: string | null
  views?: Numeric
  /** Number of likes. */
  dz_num?: Numeric
  /** Publication time as Unix time. Only posts in the city forum have this field. */
  add_time?: Numeric
  /** Publication time as text. Only posts in the village forum have this field. */
  create_time?: string
  /** Avatar of the author. */
  image?: string | null
  /**
   * The author. Only posts in the list of a category have this field. All other posts contain the author's names
   * directly.
   */
  user?: Author | null
}

export interface ForumCategory {
  id?: number
  name?: string
  img?: string
}

declare module '@/api/replies' {
  interface Replies {
    'samecity.index': ForumCategory[] | null
    'samecity.changeInformation': ForumPost[] | null
    'samecity.InformationIndex': ForumPost[] | null
    'samecity.InformationUser': ForumPost[] | null
    'samecity.informationDetail': { information?: ForumPost | null } | null
    'samecity.add': null
    'samecity.editPost': null
    'samecity.del': null
    'Rural.VillageInfo': ForumPost[] | null
    'Rural.VillageInfoDetail': ForumPost | null
    'Rural.add': null
  }

  interface RequestParams {
    'samecity.changeInformation': { type: Numeric; page: Numeric }
    'samecity.InformationIndex': { class_id: Numeric; page: Numeric }
    'samecity.InformationUser': { state: Numeric; page: Numeric }
    'samecity.informationDetail': { id: Numeric; status: Numeric }
    'samecity.del': { id: Numeric }
    'Rural.VillageInfo': { type: Numeric; page: Numeric; number: Numeric }
    'Rural.VillageInfoDetail': { id: Numeric }
  }
}
