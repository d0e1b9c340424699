import type { Reply } from '@/api/request'

/** One coupon or voucher that somebody holds; the server calls it a list. */
export async function loadHeld<Held>(call: Promise<Reply<{ list?: Held | null } | null>>) {
  const reply = await call
  return { ...reply, data: reply.data?.list }
}
