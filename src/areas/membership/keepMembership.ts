import { own } from '@/actions/user'
import { api } from '@/api'
import { formatTime } from '@/common/time'
import type { MembershipRecord } from '@/records/user'
import { store } from '@/store'

/** Brings the platform membership into the store, with the day it ends in words. */
export async function keepMembership() {
  const data = (await own(api.third_goods.handleGetMemberStatus<MembershipRecord | '' | null>({})))?.data
  if (!data || !Object.keys(data).length) return
  const membership = { ...data, end: formatTime(data.end_time, 'YYYY-M-D') }
  store.setTmember(membership)
}
