import type { Numeric } from '@/common/numeric'

interface Author {
  user_nickname?: string | null
  wx_name?: string | null
  mobile?: Numeric | null
}

/** What somebody has written for the city or for the villages. */
export interface ForumPost extends Author {
  id?: number
  title?: string
  /** HTML in news; what people have typed has no tags. */
  content?: string
  /** Stored paths, as a list or joined with ",". */
  img?: string[] | string | null
  class_id?: Numeric
  class_name?: string | null
  views?: Numeric
  /** How many like it. */
  dz_num?: Numeric
  /** Unix seconds, in the city. */
  add_time?: Numeric
  /** In the villages, as it is shown. */
  create_time?: string
  /** The author's picture. */
  image?: string | null
  /** In the list of a class the author stands apart. */
  user?: Author | null
}

export interface ForumClass {
  id?: number
  name?: string
  img?: string
}

declare module '@/api/replies' {
  interface Replies {
    'samecity.index': ForumClass[] | null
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
