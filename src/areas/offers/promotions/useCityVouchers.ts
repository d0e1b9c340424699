import { ref } from 'vue'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { submit } from '@/actions/submit'
import { discardIfUserChanged } from '@/actions/user'
import { api, withErrorToast } from '@/api'
import { createStaleDataRefresher } from '@/api/staleData'
import { loadVoucherCampaign } from '@/app/initialData'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { getLocationWithAddress } from '@/platform/location'
import { ensureLoaded } from '@/runtime'
import { store } from '@/store'

/** Only users in this city can take part in the campaign. */
const campaignCity = '重庆市'

/**
 * Asks the server whether the user has reserved a voucher in the current campaign. Loads the campaign first, because
 * the store may still contain the default campaign.
 */
async function requestReservationStatus() {
  await loadVoucherCampaign()
  return api.coupon.getUserStatusEnd({ batch: store.batch })
}

interface CityVoucherOptions {
  /** Message to show if the phone can't determine the user's city. By default, no message appears. */
  locationErrorMessage?: string
  /** Show the loading indicator while the reservation status loads. */
  loading?: boolean
  /** Called each time the page is shown, for example to load more data. */
  onShow?: () => unknown
  /** Called each time the reservation status has loaded. */
  onStatusLoaded?: () => unknown
}

/**
 * Shared logic of the city voucher pages. Each time the page is shown, requires a login, determines the user's city and
 * loads the reservation status. `action` says what users do on the page: reserve a voucher (`预约`) or claim one
 * (`领取`).
 *
 *     const { validateUserIsInCity, reserveVoucher } = useCityVouchers('预约')
 *     if (validateUserIsInCity()) await reserveVoucher(categoryId)
 */
export function useCityVouchers(action: '预约' | '领取', options: CityVoucherOptions = {}) {
  const city = ref('')
  /** 1: the user has reserved a voucher, 0: no reservation. Undefined until the status has loaded. */
  const reservationStatus = ref<number>()
  /** Whether the reservation status is unknown because it failed to load. */
  const statusLoadFailed = ref(false)

  async function findCity() {
    // A lookup during the pause can block an Android phone for a minute, so only risk this until the city is known.
    const location = await getLocationWithAddress({ ignorePause: !city.value })
    const currentCity = location?.address?.city
    // If the phone can't determine the city this time, keep the city from an earlier visit to the page.
    if (currentCity) city.value = currentCity
    else if (options.locationErrorMessage && !location?.isLookupPaused) toast(options.locationErrorMessage)
  }

  async function loadStatus({ isInBackground = false } = {}) {
    const requestTime = performance.now()
    const requestOptions = isInBackground ? { errorMessage: false as const } : { loading: options.loading }
    const reply = await discardIfUserChanged(withErrorToast(requestReservationStatus(), requestOptions))
    void refreshStatusIfStale(requestTime)
    statusLoadFailed.value = !reply && reservationStatus.value === undefined
    if (!reply) return
    reservationStatus.value = Number(reply.data)
    await options.onStatusLoaded?.()
  }
  const refreshStatusIfStale = createStaleDataRefresher(() => loadStatus({ isInBackground: true }))

  function reload() {
    void findCity()
    void options.onShow?.()
    return loadStatus()
  }
  requireLoginOnShow(reload)

  /** Returns whether the user is in the campaign's city. If not, shows a message. */
  function validateUserIsInCity() {
    if (!city.value) {
      toast(`请检查定位设置,重新${action}!`)
      return false
    }
    const isInCity = city.value === campaignCity
    if (!isInCity) toast(`请在重庆市内${action}消费券`)
    return isInCity
  }

  /** Reserves a voucher in a category. Returns whether the request succeeded. */
  async function reserveVoucher(categoryId?: Numeric) {
    // The request contains the id of the current campaign, which may not have loaded yet.
    if (!(await ensureLoaded(loadVoucherCampaign()))) return false
    const params = { consume_typeid: categoryId, batch: store.batch }
    const reply = await submit({ call: () => api.coupon.upSubscribeEnd(params), loading: true })
    // If the request succeeded, don't reload the status, because the server may still return the old one. If there
    // was no response, reload the status to find out whether the server has saved the reservation.
    if (reply) reservationStatus.value = 1
    else await loadStatus()
    return Boolean(reply)
  }

  return { reservationStatus, statusLoadFailed, reload, validateUserIsInCity, reserveVoucher }
}
