import { reactive } from 'vue'

/**
 * IDs of the cases that the vet has treated on this phone. The server may still return them as open for a few seconds,
 * so the list of open cases leaves them out.
 */
export const treatedCaseIds = reactive(new Set<number | undefined>())
