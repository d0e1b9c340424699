import type { Numeric } from '@/common/same'
import { reactive, shallowRef } from 'vue'
import { api } from '@/api'
import { listOf } from '@/common/given'
import type { PagePath } from '@/runtime/pages'
import { $navTo } from '@/actions/navigate'
import type { ShopRecord } from '@/records/merchant'
import { pageUrl } from '@/runtime'
import type { MerchantGoodsRecord, ShopClassRecord } from '@/records/merchantGoods'

/** A merchant's shop as his customers see it: his record, and the classes of his goods in their order. */
export function useShop(id: Numeric) {
  const record = shallowRef<ShopRecord>({})
  const classes = shallowRef<ShopClassRecord[]>([])

  /** Asks for what isn't there yet. */
  async function load() {
    await Promise.all([record.value.id || loadRecord(), classes.value.length || loadClasses()])
  }
  async function loadRecord() {
    const { code, msg } = await api.merchant.getMerchantOne<null, ShopRecord | null>({ merchant_id: id })
    if (code === 1 && msg) record.value = msg
  }
  async function loadClasses() {
    const reply = await api.user.index_getClassify({ merchant_message_id: id })
    if (reply.code === 1) classes.value = listOf(reply.msg)
  }

  return reactive({ id, record, classes, load })
}

export type Shop = ReturnType<typeof useShop>

export const nameOf = ({ shop_name, merchant_name }: ShopRecord) => shop_name || merchant_name || ''
/** Where customers call; the shop's own number where it has none for them. */
export const phoneOf = ({ customer_phone, merchant_phone }: ShopRecord) =>
  String(customer_phone || merchant_phone || '')

/** Opens a goods on its page; people who aren't signed in sign in first. */
const opener = (path: PagePath) => (goods: MerchantGoodsRecord) => $navTo(pageUrl(path, { id: goods.id }), true)
export const openGoods = opener('pages/merchant/commodity/commodity')
/** The same with the operator's fixed explanations. */
export const openExplained = opener('pages/merchant/commodity/commodity2')
export const openFestive = opener('pages/merchant/necessities/commodity')
