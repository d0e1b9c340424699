import { formatChinaTime, parseChinaTimeToSeconds } from '@/common/chinaTime'
import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { MerchantProduct, NamedCategory } from '@/records/merchantProduct'

/** Converts a yes/no field from the server to a form value. "Yes" is always 1. "No" is 2, or 0 for a few fields. */
const toYesNoFormValue = (serverValue: unknown, noValue: '0' | '2') => (Number(serverValue) === 1 ? '1' : noValue)

/** Returns the ID of a category as a string. Some replies contain only the ID, others the whole category. */
export function getCategoryId(idOrCategory: Numeric | NamedCategory | null | undefined) {
  const isCategory = typeof idOrCategory === 'object' && idOrCategory !== null
  return toText(isCategory ? idOrCategory.id : idOrCategory)
}

/**
 * Returns the initial values of the product form: the values of `product`, or default values for a new product. Except
 * for the start and end of a flash sale, the values already have the format that the server expects.
 */
export function toProductFormValues(product?: MerchantProduct) {
  const getText = (name: keyof MerchantProduct) => toText(product?.[name])
  const mainCategoryId = getCategoryId(product?.classify_one)
  // If a main category has no subcategories, the server expects a space as the subcategory.
  const missingSubcategory = mainCategoryId ? ' ' : ''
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
    start_time: formatChinaTime(product?.start_time),
    end_time: formatChinaTime(product?.end_time),
    good_stock: getText('good_stock'),
    sort: getText('sort'),
    jingxuan_sort: getText('jingxuan_sort'),
    good_introduce: getText('good_introduce'),
    goods_video: getText('goods_video'),
    classify_one: mainCategoryId,
    classify_two: getCategoryId(product?.classify_two) || missingSubcategory,
    classify_id: getCategoryId(product?.classify),
    is_goods: product ? toYesNoFormValue(product.is_goods, '2') : '1',
    brand: getText('brand'),
    is_share: toYesNoFormValue(product?.is_share, '0'),
    share_scale: getText('share_scale'),
    specs_status: toYesNoFormValue(product?.specs_status, '2'),
    net_content: getText('net_content'),
    quality_time: getText('quality_time'),
    production_license: getText('production_license'),
    product_number: getText('product_number'),
    category: getText('category'),
    packing: getText('packing'),
    specs: getText('specs'),
    good_shelves_status: product ? toYesNoFormValue(product.good_shelves_status, '2') : '1',
  }
}
export type ProductFormValues = ReturnType<typeof toProductFormValues>

/**
 * Returns the request params for publishing a product. To update a product, pass the saved `product`. Includes all form
 * fields, even those that are hidden for the chosen product type.
 */
export function toProductRequest(form: ProductFormValues, product?: MerchantProduct) {
  /** Converts a time in the form to Unix seconds. */
  function getUnixTime(name: 'start_time' | 'end_time') {
    const savedTime = product?.[name]
    // The form shows times without seconds. Send the saved time if it's unchanged, so that it keeps its seconds.
    if (form[name] === formatChinaTime(savedTime)) return savedTime ?? ''
    return parseChinaTimeToSeconds(form[name])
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
