/*
 * Edits the records behind a merchant's back office: the shop's profile, location and document
 * pictures, and the logged-in user's invoice details. Handlers copy fields through fixed lists of
 * names, so a request can't overwrite other parts of a record, such as the shop's `user_id`. Bank
 * card changes take a separate path through `saveBankCard`.
 */
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import type { Shop } from '../../data/shops.ts'
import { storePictureFromDataUrl } from '../../files.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { saveBankCard } from './withdrawals.ts'

/**
 * The picture, address and coordinates are missing here because `MerchantEditor` handles them
 * separately.
 */
const profileFields = [
  'merchant_name',
  'merchant_introduce',
  'merchant_sketch',
  'merchant_imgs',
  'customer_phone',
  'merchant_good_discount',
  'merchant_us_card_issuing',
  'collect_status',
  'automatic_cash',
]
const documentFields = ['id_card_img', 'business_license_img', 'store_interior_img', 'door_first_img', 'checkstand_img']
const invoiceFields = [
  'bill_type',
  'bill_content',
  'bill_taitou',
  'bill_company_name',
  'bill_company_num',
  'bill_company_bankname',
  'bill_company_bank',
  'bill_company_tel',
  'bill_company_add',
  'bill_company_email',
]

/** Picks the fields in `names` from a request. Skips those that the request doesn't contain. */
function pickSentFields(fields: Fields, names: string[]) {
  // Compares with `undefined`, so a field sent as '' or 0 is still copied and can clear the old
  // value.
  const sentNames = names.filter((name) => fields[name] !== undefined)
  return Object.fromEntries(sentNames.map((name) => [name, fields[name]]))
}

/** Saves a shop's new address and coordinates, if the request contains them. */
function saveShopLocation({ merchant_address = '', latitude, longitude }: Fields, shop: Shop) {
  if (merchant_address) Object.assign(shop, { merchant_address })
  // A shop's coordinates are stored in two pairs of fields, so update both.
  if (latitude) Object.assign(shop, { latitude, longitude, lat: latitude, lng: longitude })
}

/** API methods for a merchant's shop profile, business documents and invoice details. */
export const merchantProfileArea: Area = {
  merchant: {
    MerchantEditor: requireMerchant((fields, shop) => {
      // Returns early, so other profile fields in a bank card request are ignored.
      if (fields.is_bank) return saveBankCard(fields, shop)
      // A request without a name passes, which allows partial edits.
      if (fields.merchant_name === '') return refuse('店铺名称不能为空')
      const merchant_img = fields.merchant_img && storePictureFromDataUrl(fields.merchant_img, 'shops')
      // Comes before the first change to `shop`, so a failed picture leaves the whole profile as
      // it was.
      if (fields.merchant_img && !merchant_img) return refuse('图片无法保存，请换一张')
      Object.assign(shop, pickSentFields(fields, profileFields))
      if (merchant_img) shop.merchant_img = merchant_img
      shop.shop_name = shop.merchant_name
      saveShopLocation(fields, shop)
      return ok(null, '修改成功')
    }),
    intoEdit: requireMerchant((fields, shop) => {
      // Merges into the earlier documents, so pictures can be sent one at a time.
      shop.intoa = { ...(shop.intoa as object), ...pickSentFields(fields, documentFields) }
      return ok(null, '修改成功')
    }),
  },
  user: {
    upMeraddress: requireMerchant((fields, shop) => {
      if (!fields.merchant_address) return refuse('请选择地址')
      saveShopLocation(fields, shop)
      return ok(null, '修改成功')
    }),
  },
  door: {
    upBill: requireLogin((fields, { me }) => {
      if (!fields.bill_company_name) return refuse('请输入发票抬头')
      Object.assign(me.record, pickSentFields(fields, invoiceFields))
      return ok(null, '保存成功')
    }),
  },
}
