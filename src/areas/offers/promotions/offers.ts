/*
 * Guards actions on goods by their stock: a sold-out one gets a toast instead of the action, and
 * opening a product goes through the same guard.
 */
import { toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import { openProduct } from '@/actions/products'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'

/** Stock that is empty or "无限大" never ends. */
export const isSoldOut = ({ good_stock }: MerchantGoodsRecord) => toText(good_stock) !== '' && Number(good_stock) <= 0

export const unlessSoldOut = (goods: MerchantGoodsRecord, act: () => unknown) =>
  isSoldOut(goods) ? toast('商品已售罄') : act()

export const openOffer = (goods: MerchantGoodsRecord) => unlessSoldOut(goods, () => openProduct(goods))
