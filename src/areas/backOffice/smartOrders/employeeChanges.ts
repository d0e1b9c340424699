import { createRecentChanges } from '@/api/staleData'
import type { Employee } from './replies'

/**
 * Changes to employees that the server has just saved. Without them, the form could open with stale data. Saving the
 * form would then restore a permission that the merchant has just removed.
 */
export const employeeChanges = createRecentChanges<Employee>()
