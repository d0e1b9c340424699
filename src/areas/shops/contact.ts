/*
 * Calls a shop or shows it on the map, and supplies the words for missing contact details.
 */
import { openPlace } from '@/platform/location'
import { callPhone } from '@/platform/phone'
import type { ShopRecord } from '@/records/merchant'
import { nameOf, phoneOf } from './shop'

export const callShop = (shop: ShopRecord) => callPhone(phoneOf(shop), '商家未预留电话')

/**
 * The record is spread first, so the chosen name and address win.
 */
export const placeOf = (shop: ShopRecord) => ({ ...shop, name: nameOf(shop), address: shop.merchant_address })

/** Shows the shop on the phone's map. */
export const showShop = (shop: ShopRecord) => openPlace(placeOf(shop), '商家没有预留位置信息')
