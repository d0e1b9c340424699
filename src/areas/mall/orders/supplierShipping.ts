import { nextTick, reactive, watch } from 'vue'
import { api, getErrorMessage, retryOnce } from '@/api'
import type { AddressChoiceState } from '@/areas/customer/addresses/useAddressChoice'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import type { MallCartLine } from '@/records/mall'
import type { AddressRecord } from '@/records/place'
import { onBeforePayment, onBeforeSubmit } from '@/runtime'

/** Whether a supplier ships the product. The platform ships all other products itself. */
export const isShippedBySupplier = ({ type }: MallCartLine) => Number(type) === 1

/** Returns the variant IDs and quantities of the products that suppliers ship. */
export const getSupplierItems = (lines: MallCartLine[]) =>
  lines.filter(isShippedBySupplier).map(({ sku, num }) => ({ sku, number: num }))

/** The suppliers' error code if they can't deliver the products to the address. */
export const notDeliverableCode = 10002

/**
 * Asks the suppliers whether they deliver to an address, and how much they charge. The reply's `data` contains the
 * suppliers' own reply, or nothing if both attempts to reach the suppliers have failed.
 */
export function loadSupplierShippingFees(lines: MallCartLine[], address: AddressRecord) {
  const [province, city, area, street] = toText(address.address).split('/')
  const params = {
    sku: getSupplierItems(lines),
    consignee: address.nickname,
    phone: address.phone,
    province,
    city,
    area,
    street,
    description: address.detailed_address,
  }
  // Despite its name, this method returns shipping fees.
  return retryOnce(
    () => api.third_goods.doGetOrderDetail(params),
    ({ data }) => Boolean(data),
  )
}

/**
 * Loads the suppliers' shipping fee for an order. Reloads the fee whenever the address or a quantity changes. Users
 * can't pay until the fee has loaded.
 *
 *     const address = useAddressChoice({ requireRegion: true })
 *     const shipping = useSupplierShippingFee(lines, address)
 */
export function useSupplierShippingFee(
  lines: MallCartLine[],
  address: Pick<AddressChoiceState, 'chosen' | 'waitUntilLoaded'>,
) {
  const needsSuppliers = lines.some(isShippedBySupplier)
  const shipping = reactive({
    feeInCents: 0,
    isKnown: !needsSuppliers,
    /** Whether the suppliers can't deliver the order, because of the address or because too few units are in stock. */
    isRefused: false,
  })
  let latestRequestNumber = 0
  let latestRequest: Promise<void> = Promise.resolve()

  async function loadFee(): Promise<void> {
    if (!needsSuppliers || !address.chosen) return undefined
    const requestNumber = ++latestRequestNumber
    shipping.isKnown = false
    shipping.isRefused = false
    const reply = await withLoading(loadSupplierShippingFees(lines, address.chosen))
    // If the address or a quantity has changed in the meantime, ignore this reply and wait for the newer request.
    if (requestNumber !== latestRequestNumber) return latestRequest

    const supplierReply = reply.data
    if (!supplierReply) {
      // Keep the previous fee. A different total would remove the chosen pickup card from the order.
      toast(getErrorMessage(reply))
      return undefined
    }
    shipping.isKnown = true
    shipping.isRefused = Number(supplierReply.code) !== 1
    shipping.feeInCents = arrayOrEmpty(supplierReply.data).reduce((sum, { freight }) => sum + (Number(freight) || 0), 0)
    if (shipping.isRefused) toast(getErrorMessage(supplierReply))
    return undefined
  }

  function reloadFee() {
    latestRequest = loadFee()
    return latestRequest
  }

  /** Waits until the shipping fee has loaded. If the latest request has failed, sends a new one. */
  async function waitUntilLoaded() {
    await address.waitUntilLoaded()
    // As soon as the address is known, the watcher below requests the fee.
    await nextTick()
    await latestRequest.catch(() => {})
    if (!shipping.isKnown) await reloadFee()
  }

  watch(() => [address.chosen, ...lines.map(({ num }) => num)], reloadFee)
  onBeforeSubmit(waitUntilLoaded)
  onBeforePayment(reloadFee)
  return shipping
}
