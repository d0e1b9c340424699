import type { Numeric } from '@/common/numeric'
import type { SchoolApplication } from './application'

/** Values of the forms for children who change schools or start primary school. Each form has only some of them. */
export interface RegistrationParams {
  student_name?: string
  student_cardnum?: string
  student_province?: string
  student_city?: string
  student_street?: string
  student_road?: string
  student_house_number?: string
  student_relation?: string
  student_year?: string
  student_month?: string
  student_school_num?: string
  student_school_grade?: string
  house_street?: string
  house_road?: string
  house_house_number?: string
  house_category?: string
  house_name?: string
  house_cardnum?: string
  house_relation?: string
  chang_school_name?: string
  chang_school_province?: string
  chang_school_city?: string
  category_guardians?: string
  father_name?: string
  father_cardnum?: string
  father_phone?: string
  mother_name?: string
  mother_cardnum?: string
  mother_phone?: string
  other_name?: string
  other_cardnum?: string
  other_phone?: string
  other_relation?: string
  parent_name?: string
  parent_phone?: string
  /** SMS code. */
  code?: string
  supplementInfo?: string
  form_add?: string
  /** ID of the registration place, from the QR code that opened the form. */
  place_id?: string
}

declare module '@/api/replies' {
  interface Replies {
    'school.StudentStatus': SchoolApplication | null
    'school.studentApply': null
    /** The registration number. */
    'school.changSchoole': Numeric
    /** `x` is the registration number, `y` the place where the parent must bring the child's documents. */
    'school.changSchooleTwo': { x?: Numeric; y?: string } | null
  }

  interface RequestParams {
    'school.changSchoole': { data: RegistrationParams; batch_id: Numeric }
    'school.changSchooleTwo': { data: RegistrationParams; batch_id: Numeric }
    'school.studentApply': {
      school_name: string
      name: string
      sex: string
      nation: string
      birthday: string
      idcard: string
      with_fm: string
      province: string
      county: string
      town: string
      road: string
      house_number: string
      fa_name: string
      fa_idcard: string
      fa_mobile: string
      img_index: string
      img_student: string
      img_fa: string
      img_add: string
      img_old_: string
      img_bir: string
      live_province: string
      live_county: string
      live_town: string
      live_road: string
      live_house_number: string
      live_be: string
      live_name: string
      live_idcard: string
      live_with: string
      prove: string
      /** Labels of the special categories that the child belongs to, separated by "|". */
      other: string
      /** A picture for each of these categories. */
      other_img: string[]
    }
  }
}
