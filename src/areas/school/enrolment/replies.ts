import type { Numeric } from '@/common/numeric'
import type { SchoolApplication } from './application'

declare module '@/api/replies' {
  interface Replies {
    'school.StudentStatus': SchoolApplication | null
    'school.studentApply': null
    /** The registration number. */
    'school.changSchoole': Numeric
    /** `x` is the registration number, `y` the place where the parent must bring the child's documents. */
    'school.changSchooleTwo': { x?: Numeric; y?: string } | null
  }
}
