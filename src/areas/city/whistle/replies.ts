import type { Numeric } from '@/common/numeric'

/** Through it a community's party organisation reports what it can't settle itself. It has no part in the app's own sign-in. */
export interface WhistleAccount {
  id?: Numeric
  user_name?: string
  mobile?: string
}

export interface AppealStep {
  /** 0: said by the service itself. */
  department_id?: Numeric
  /** 1 leads, 2 assists, 3 replies. */
  type?: Numeric
  department_name?: string
  department_peple?: string
  time?: string
  content?: string
  /** The path of an attachment. */
  files?: string
}

export interface AppealRecord {
  id?: Numeric
  appeal_title?: string
  appeal_content?: string
  /** Unix seconds. */
  create_time?: Numeric
  /** 0 waiting, 1 under way, 2 closed. */
  status?: Numeric
  end_time?: Numeric
  /** Empty until it is rated. */
  evaluate?: string
  /** Oldest first; with one appeal alone. */
  detail?: AppealStep[] | null
}

/** A place where people of the district find the party and its services. */
export interface InstitutionRecord {
  id?: Numeric
  title?: string
  title_img?: string
  content?: string
  address?: string
  latitude?: Numeric
  longitude?: Numeric
  /** Paths joined with ",". */
  carousel_img?: string
  partyPersonnel?: { img?: string; name?: string; phone?: string; duty?: string; oath?: string }[] | null
}

declare module '@/api/replies' {
  interface Replies {
    'SmallAreaAppeal.appealLogin': WhistleAccount | null
    'SmallAreaAppeal.changeMobile': null
    'SmallAreaAppeal.changePassword': null
    'SmallAreaAppeal.forgetPassword': null
    'SmallAreaAppeal.appealType': { id?: Numeric; title?: string }[] | null
    'SmallAreaAppeal.addAppeal': null
    'SmallAreaAppeal.myAppeal': AppealRecord[] | null
    'SmallAreaAppeal.appealDetail': AppealRecord | null
    'SmallAreaAppeal.evalue': null
    'owner.getClassifyList': { id?: Numeric; name?: string }[] | null
    'owner.getPartyInfo': { count?: Numeric; partyInfo?: InstitutionRecord[] | null } | null
    'owner.getPartyInfoDetail': InstitutionRecord | null
    /** One page of departments or communities, and how many pages there are. */
    'user.departmentList': { department?: { id?: Numeric; name?: string }[] | null; ye?: Numeric } | null
    'user.departmentSign': null
  }

  interface RequestParams {
    'SmallAreaAppeal.appealLogin': { user_name: string; password: string }
    'SmallAreaAppeal.changeMobile': { appeal_manager_id: Numeric; code: string; mobile: string }
    'SmallAreaAppeal.changePassword': {
      appeal_manager_id: Numeric
      old_password: string
      new_password: string
      new_passwordb: string
    }
    'SmallAreaAppeal.forgetPassword': { mobile: string; code: string; new_password: string }
    'SmallAreaAppeal.addAppeal': {
      appeal_manager_id: Numeric
      appeal_opinion: string
      appeal_title: string
      liaison_man: string
      liaison_phone: string
      appeal_type: string
      appeal_content: string
      appeal_files: string
    }
    'SmallAreaAppeal.myAppeal': { type: Numeric; appeal_manager_id: Numeric; page: Numeric }
    'SmallAreaAppeal.appealDetail': { appeal_manager_id: Numeric; appeal_id: Numeric }
    'SmallAreaAppeal.evalue': {
      appeal_manager_id: Numeric
      appeal_id: Numeric
      evalue: string
      evaluate_content: string
    }
    'owner.getPartyInfo': { page: Numeric; keyword: string; id: Numeric }
    'owner.getPartyInfoDetail': { id: Numeric }
    'user.departmentList': { keywords: string; page: Numeric; type: Numeric }
    'user.departmentSign': { id: Numeric; type: Numeric }
  }
}
