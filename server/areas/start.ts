/*
 * Gives the app its picture address, built from the origin of the request itself, and a fixed
 * batch value.
 */
import { ok, type Area } from '../area.ts'

export const start: Area = {
  httpImg: {
    GetHttpName: (_fields, { request }) => ok(null, `${new URL(request.url).origin}/img`),
  },
  coupon: { getBatch: () => ok('99') },
}
