import { reactive } from 'vue'

/**
 * IDs of the cases that the vet has treated since the app's start. For a few seconds after a treatment, the server may
 * still return the case as open.
 */
export const treatedCaseIds = reactive(new Set<number>())
