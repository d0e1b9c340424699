import type { Numeric } from '@/common/numeric'
import type { SchoolApplication } from './application'

declare module '@/api/replies' {
  interface Replies {
    'school.StudentStatus': SchoolApplication | null
    'school.studentApply': null
    /** Number of the registration. */
    'school.changSchoole': Numeric
    /** `x` is the number of the registration, and `y` is the place where the parent must show the documents. */
    'school.changSchooleTwo': { x?: Numeric; y?: string } | null
  }
}
