import { ref } from 'vue'
import { discardIfUserChanged } from '@/actions/user'
import { submit } from '@/actions/submit'
import { api, withErrorToast } from '@/api'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { getLocationWithAddress } from '@/platform/location'
import { store } from '@/store'

const cityOfVouchers = '重庆市'

/**
 * What the pages of the city's vouchers share: they are for somebody signed in who stands in the city, and ask at
 * each show whether he has reserved.
 *
 *     const campaign = useCityVouchers('预约', { lost: '获取定位失败,无法预约' })
 *     if (campaign.inCity()) …
 */
export function useCityVouchers(
  deed: '预约' | '领取',
  options: {
    /** Said when the phone can't tell where it is; the city that it told before holds. */
    lost?: string
    loading?: boolean
    /** What else is asked for at each show. */
    show?: () => unknown
    /** Once it is known whether he has reserved. */
    known?: () => unknown
  } = {},
) {
  const city = ref('')
  /** 1 reserved, 0 not; nothing as long as the server hasn't said. */
  const reserved = ref<number>()
  /** It didn't say when asked. */
  const unknown = ref(false)

  async function find() {
    const found = (await getLocationWithAddress({ ignorePause: true }))?.address?.city
    if (found) city.value = found
    else if (options.lost) toast(options.lost)
  }

  async function load() {
    const reply = await discardIfUserChanged(
      withErrorToast(api.coupon.getUserStatusEnd({ batch: store.batch }), { loading: options.loading }),
    )
    unknown.value = !reply && reserved.value === undefined
    if (!reply) return
    reserved.value = Number(reply.data)
    await options.known?.()
  }

  function refresh() {
    void find()
    void options.show?.()
    return load()
  }
  requireLoginOnShow(refresh)

  /** Whether the phone is in the city; where it isn't, the user is told. */
  function inCity() {
    if (!city.value) toast(`请检查定位设置,重新${deed}!`)
    else if (city.value !== cityOfVouchers) toast(`请在重庆市内${deed}消费券`)
    return city.value === cityOfVouchers
  }

  /** Reserves in a category; tells whether the server agreed. */
  async function reserve(category?: Numeric) {
    const params = { consume_typeid: category, batch: store.batch }
    const reply = await submit({ call: () => api.coupon.upSubscribeEnd(params), loading: true })
    // A reservation whose answer was lost may have been made all the same.
    await load()
    return Boolean(reply)
  }

  return { reserved, unknown, refresh, inCity, reserve }
}
