import { discardIfUserChanged } from '@/actions/user'
import { api } from '@/api'
import { formatTime } from '@/common/time'
import { store } from '@/store'

/** Loads the user's platform membership and saves it in the store. Returns the server's reply. */
export async function loadMembershipIntoStore() {
  const request = api.third_goods.handleGetMemberStatus({})
  const reply = await discardIfUserChanged(request)
  const membership = reply?.data
  // The server returns an empty string or object for users who have never been members.
  if (membership && Object.keys(membership).length) {
    store.setTmember({ ...membership, end: formatTime(membership.end_time, 'YYYY-M-D') })
  }
  return request
}
