import type { Numeric } from '@/common/numeric'
import type { SchoolApplication } from './application'

declare module '@/api/replies' {
  interface Replies {
    'school.StudentStatus': SchoolApplication | null
    'school.studentApply': null
    /** Registration number. */
    'school.changSchoole': Numeric
    /** `x` is the registration number, and `y` is the place where the child's documents are reviewed. */
    'school.changSchooleTwo': { x?: Numeric; y?: string } | null
  }
}
