import { reactive, watch } from 'vue'
import { api, getErrorMessage } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import type { MallCartLine } from '@/records/mall'
import type { AddressRecord } from '@/records/place'
import { onBeforeSubmit } from '@/runtime'

/** Whether a supplier ships the product. The platform ships the others itself. */
export const isFromSupplier = ({ type }: MallCartLine) => Number(type) === 1

/** Returns the variant IDs and quantities of the products that suppliers ship. */
export const getSupplierItems = (lines: MallCartLine[]) =>
  lines.filter(isFromSupplier).map(({ sku, num }) => ({ sku, number: num }))

/** Reply code of the suppliers if they don't ship to the address. */
export const notDeliverableCode = 10002

/**
 * Asks the suppliers whether they ship their products to an address, and how much they charge. The server passes their
 * reply on as `data`. That field is missing if the server couldn't reach the suppliers.
 */
export function loadSupplierShippingFees(lines: MallCartLine[], address: AddressRecord) {
  const [province, city, area, street] = toText(address.address).split('/')
  return api.third_goods.doGetOrderDetail({
    sku: getSupplierItems(lines),
    consignee: address.nickname,
    phone: address.phone,
    province,
    city,
    area,
    street,
    description: address.detailed_address,
  })
}

/**
 * Loads the suppliers' shipping fee for an order, and loads it again whenever the address or a quantity changes. Users
 * can't pay before the fee has loaded.
 *
 *     const shipping = useSupplierShipping(lines, () => address.chosen)
 */
export function useSupplierShipping(lines: MallCartLine[], getAddress: () => AddressRecord | undefined) {
  const needsSuppliers = lines.some(isFromSupplier)
  const shipping = reactive({
    feeInCents: 0,
    isKnown: !needsSuppliers,
    /** The suppliers don't ship to this address, or don't have enough units. */
    isRefused: false,
    waitUntilLoaded,
  })
  let latestRequestNumber = 0
  let latestRequest: Promise<void> = Promise.resolve()

  async function loadFee(): Promise<void> {
    const address = getAddress()
    if (!needsSuppliers || !address) return undefined
    const requestNumber = ++latestRequestNumber
    shipping.isKnown = false
    shipping.isRefused = false
    const reply = await withLoading(loadSupplierShippingFees(lines, address))
    // The address or a quantity has changed in the meantime, so wait for the newer request instead.
    if (requestNumber !== latestRequestNumber) return latestRequest

    const supplierReply = reply.data
    if (!supplierReply) {
      // Keep the previous fee, because a change of the price would remove the chosen pickup card from the order.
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

  /** Waits for the current request, and sends another one if that request has failed. */
  async function waitUntilLoaded() {
    await latestRequest.catch(() => {})
    if (!shipping.isKnown) await reloadFee()
  }

  watch(() => [getAddress(), ...lines.map(({ num }) => num)], reloadFee)
  onBeforeSubmit(waitUntilLoaded)
  return shipping
}
