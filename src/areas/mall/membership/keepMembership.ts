import { discardIfUserChanged } from '@/actions/user'
import { api } from '@/api'
import { formatTime } from '@/common/time'
import { store } from '@/store'

/** Brings the platform membership into the store, with the day it ends in words. */
export async function keepMembership() {
  const answer = api.third_goods.handleGetMemberStatus({})
  const data = (await discardIfUserChanged(answer))?.data
  if (data && Object.keys(data).length) store.setTmember({ ...data, end: formatTime(data.end_time, 'YYYY-M-D') })
  return answer
}
