import type { Numeric } from '@/common/numeric'

interface Author {
  user_nickname?: string | null
  /** Name in WeChat. */
  wx_name?: string | null
  mobile?: Numeric | null
}

/** A post in the city forum or the village forum: either the operator's news or a user's post. */
export interface ForumPost extends Author {
  id?: number
  title?: string
  /** HTML in news, plain text in users' posts. */
  content?: string
  /** Paths of the pictures, as an array or as a comma-separated string. */
  img?: string[] | string | null
  class_id?: Numeric
  class_name?: string | null
  views?: Numeric
  /** Number of likes. */
  dz_num?: Numeric
  /** Unix time at which the post was published. Missing in the village forum. */
  add_time?: Numeric
  /** Formatted publication time. Missing in the city forum. */
  create_time?: string
  /** Avatar of the author. */
  image?: string | null
  /** The author, only set in a category's list of posts. Other posts contain the author's names directly. */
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
    'samecity.add': { class_id: Numeric; title: string; content: string; img: string }
    'samecity.editPost': { id: Numeric; class_id: Numeric; title: string; content: string; img: string }
    'Rural.add': { type: Numeric; title: string; content: string; img: string }
  }
}
