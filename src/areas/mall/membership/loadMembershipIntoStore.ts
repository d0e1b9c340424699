import { discardIfUserChanged } from '@/actions/user'
import { api } from '@/api'
import { formatTime } from '@/common/time'
import { store } from '@/store'

/** Loads the user's platform membership into the store. Also returns the server's reply. */
export async function loadMembershipIntoStore() {
  const request = api.third_goods.handleGetMemberStatus({})
  const replyForSameUser = await discardIfUserChanged(request)
  const membership = replyForSameUser?.data
  // For users who have never been members, the server returns an empty string or object.
  const hasMembership = membership && Object.keys(membership).length > 0
  if (hasMembership) {
    store.setTmember({ ...membership, end: formatTime(membership.end_time, 'YYYY-M-D') })
  }
  return request
}
