import type { Numeric } from '@/common/numeric'

/**
 * A party branch's account for sending appeals to government departments on behalf of a residential community. It is
 * separate from the app's user accounts.
 */
export interface WhistleAccount {
  id?: Numeric
  user_name?: string
  mobile?: string
}

/** A step that a department has taken to handle an appeal. */
export interface AppealStep {
  /** 0 for the joint office, which coordinates the departments. */
  department_id?: Numeric
  /** The department's role. 1: leading department, 2: assisting department, 3: replying department. */
  type?: Numeric
  department_name?: string
  /** Name of the person in charge. */
  department_peple?: string
  time?: string
  content?: string
  /** Path of an attachment. */
  files?: string
}

/** A residential community's request to government departments. */
export interface AppealRecord {
  id?: Numeric
  appeal_title?: string
  appeal_content?: string
  /** In Unix seconds. */
  create_time?: Numeric
  /** 0: waiting, 1: in progress, 2: closed. */
  status?: Numeric
  end_time?: Numeric
  /** The community's rating of the closed appeal. Empty if the community hasn't rated it yet. */
  evaluate?: string
  /** The steps that departments have taken, oldest first. Missing in lists of appeals. */
  detail?: AppealStep[] | null
}

/** A public service run by the party, such as a service centre or volunteer station. */
export interface InstitutionRecord {
  id?: Numeric
  title?: string
  title_img?: string
  content?: string
  address?: string
  latitude?: Numeric
  longitude?: Numeric
  /** Picture paths, separated by commas. */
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
    /** One page of departments or communities. `ye` is the total number of pages. */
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
