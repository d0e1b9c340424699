import { reactive } from 'vue'

/**
 * IDs of the cases that the vet has treated since the app started. The server may still return these cases as open for
 * a few seconds, so the list of open cases hides them.
 */
export const treatedCaseIds = reactive(new Set<number>())
