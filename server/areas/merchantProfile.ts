/*
 * Saves what merchants and users enter about themselves: shop details, licence photos and invoice
 * data. Request fields pass through `sent` with a fixed list of names, so other fields can't
 * overwrite the record. Shop edits go to the shop, invoice data to the signed-in user's own
 * record.
 */
import { ok, refuse, signedIn, type Area, type Fields } from '../area.ts'
import { byMerchant } from '../byMerchant.ts'
import { storePicture } from '../files.ts'
import { keepCard } from './withdrawals.ts'

/** The fields among them that were sent. */
const sent = (fields: Fields, names: string[]) =>
  Object.fromEntries(names.filter((name) => fields[name] !== undefined).map((name) => [name, fields[name]]))

const profile = [
  ...['merchant_name', 'merchant_introduce', 'merchant_sketch', 'merchant_imgs', 'merchant_address', 'customer_phone'],
  ...[
    'latitude',
    'longitude',
    'merchant_good_discount',
    'merchant_us_card_issuing',
    'collect_status',
    'automatic_cash',
  ],
]
const papers = ['id_card_img', 'business_license_img', 'store_interior_img', 'door_first_img', 'checkstand_img']
const invoice = [
  ...['bill_type', 'bill_content', 'bill_taitou', 'bill_company_name', 'bill_company_num', 'bill_company_bankname'],
  ...['bill_company_bank', 'bill_company_tel', 'bill_company_add', 'bill_company_email'],
]

/** What a merchant says of himself, and customers read. */
export const merchantProfileArea: Area = {
  merchant: {
    MerchantEditor: byMerchant((fields, shop) => {
      // A request with `is_bank` is about the bank card alone, so the profile fields in it are
      // ignored.
      if (fields.is_bank) return keepCard(fields, shop)
      if (fields.merchant_name === '') return refuse('店铺名称不能为空')
      // The name and the coordinates are taken out because the shop holds them under two names,
      // which must stay equal. Distances in the shop lists are measured from `lat` and `lng`.
      const { merchant_name, latitude, longitude, ...others } = sent(fields, profile)
      Object.assign(shop, others)
      if (merchant_name) Object.assign(shop, { merchant_name, shop_name: merchant_name })
      if (latitude) Object.assign(shop, { latitude, longitude, lat: latitude, lng: longitude })
      if (fields.merchant_img) {
        const merchant_img = storePicture(fields.merchant_img, 'shops')
        // The old picture stays if the new one can't be stored.
        if (!merchant_img) return refuse('图片无法保存，请换一张')
        Object.assign(shop, { merchant_img })
      }
      return ok(null, '修改成功')
    }),
    intoEdit: byMerchant((fields, shop) => {
      // Merging keeps photos from earlier requests, so the app can send them one at a time.
      shop.intoa = { ...(shop.intoa as object), ...sent(fields, papers) }
      return ok(null, '修改成功')
    }),
  },
  door: {
    upBill: signedIn((fields, { me }) => {
      if (!fields.bill_company_name) return refuse('请输入发票抬头')
      Object.assign(me.record, sent(fields, invoice))
      return ok(null, '保存成功')
    }),
  },
}
