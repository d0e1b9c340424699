import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'

interface CartPlace {
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
}

/** Tells the server how many of a line are wanted: one more, one less, or the number that was typed. */
export function changeCount({ id, good_id, norm_id }: CartPlace, from: number, to: number, typed: boolean) {
  const line = { id, good_id, norm_id }
  const change = typed ? { type: 3, good_num: to } : { type: to > from ? 1 : 2 }
  return submit({ call: () => api.door.changeNum({ ...line, ...change }), loading: true, successMessage: true })
}
