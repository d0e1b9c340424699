import type { Numeric } from '@/common/numeric'
import type { Enrolment } from './application'

declare module '@/api/replies' {
  interface Replies {
    'school.StudentStatus': Enrolment | null
    'school.studentApply': null
    /** The number under which the form is filed. */
    'school.changSchoole': Numeric
    /** The same, and where the papers are shown. */
    'school.changSchooleTwo': { x?: Numeric; y?: string } | null
  }
}
