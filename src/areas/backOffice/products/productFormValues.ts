import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import type { MerchantProduct, NamedCategory } from '@/records/merchantProduct'

/** Converts a flag from the server to a value of the form: "1" if the flag is 1, and `offValue` otherwise. */
const toFlagValue = (flag: unknown, offValue: '0' | '2') => (Number(flag) === 1 ? '1' : offValue)

/** Returns the ID of a category as a string. Some replies contain the whole category instead of its ID. */
export const getCategoryId = (category: Numeric | NamedCategory | null | undefined) =>
  toText(category && typeof category === 'object' ? category.id : category)

/**
 * Returns the initial values of the product form. Without a product, these are the defaults for a new one. The values
 * have the format that the server expects, except for the times of a flash sale.
 */
export function toProductFormValues(product?: MerchantProduct) {
  const getText = (name: keyof MerchantProduct) => toText(product?.[name])
  const mainCategoryId = getCategoryId(product?.classify_one)
  // For a main category without subcategories, the server expects a space as the subcategory.
  const noSubcategory = mainCategoryId && ' '
  return {
    good_name: getText('good_name'),
    goods_type: getText('goods_type') || '1',
    good_img_thumbnail: getText('good_img_thumbnail'),
    good_img: getText('good_img'),
    good_price: getText('good_price'),
    good_price_unit: getText('good_price_unit'),
    activity_price: getText('activity_price'),
    kill_price: getText('kill_price'),
    advance_price: getText('advance_price'),
    start_time: formatTime(product?.start_time),
    end_time: formatTime(product?.end_time),
    good_stock: getText('good_stock'),
    sort: getText('sort'),
    jingxuan_sort: getText('jingxuan_sort'),
    good_introduce: getText('good_introduce'),
    goods_video: getText('goods_video'),
    classify_one: mainCategoryId,
    classify_two: getCategoryId(product?.classify_two) || noSubcategory,
    classify_id: getCategoryId(product?.classify),
    is_goods: product ? toFlagValue(product.is_goods, '2') : '1',
    brand: getText('brand'),
    is_share: toFlagValue(product?.is_share, '0'),
    share_scale: getText('share_scale'),
    specs_status: toFlagValue(product?.specs_status, '2'),
    net_content: getText('net_content'),
    quality_time: getText('quality_time'),
    production_license: getText('production_license'),
    product_number: getText('product_number'),
    category: getText('category'),
    packing: getText('packing'),
    specs: getText('specs'),
    good_shelves_status: product ? toFlagValue(product.good_shelves_status, '2') : '1',
  }
}
export type ProductFormValues = ReturnType<typeof toProductFormValues>

/**
 * Returns the request params for saving the form. They also include fields that the form hides for the chosen type of
 * product. When editing, pass the saved product.
 */
export function toProductRequest(form: ProductFormValues, product?: MerchantProduct) {
  function getUnixTime(name: 'start_time' | 'end_time') {
    const savedTime = product?.[name]
    // The form shows times without seconds. If the merchant hasn't changed a time, send it back with its seconds.
    if (form[name] === formatTime(savedTime)) return savedTime ?? ''
    // Some browsers can't parse a date and time with hyphens.
    return new Date(form[name].replace(/-/g, '/')).getTime() / 1000
  }
  const maxSharePercentage = 10
  const isShareTooHigh = Number(form.share_scale) > maxSharePercentage
  return {
    ...form,
    start_time: getUnixTime('start_time'),
    end_time: getUnixTime('end_time'),
    share_scale: isShareTooHigh ? String(maxSharePercentage) : form.share_scale,
  }
}
