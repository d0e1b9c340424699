import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import type { MerchantGoodsRecord, NamedCategory } from '@/records/merchantGoods'

const isOne = (value: unknown) => Number(value) === 1

/** A class comes with its name where one goods is asked for. */
export const classId = (given: Numeric | NamedCategory | null | undefined) =>
  toText(given && typeof given === 'object' ? given.id : given)

/** A goods as its form holds it: every value as the server takes it, but for the times of a flash sale. */
export function formOf(goods?: MerchantGoodsRecord) {
  const had = (name: keyof MerchantGoodsRecord) => toText(goods?.[name])
  const first = classId(goods?.classify_one)
  return {
    good_name: had('good_name'),
    goods_type: had('goods_type') || '1',
    good_img_thumbnail: had('good_img_thumbnail'),
    good_img: had('good_img'),
    good_price: had('good_price'),
    good_price_unit: had('good_price_unit'),
    activity_price: had('activity_price'),
    kill_price: had('kill_price'),
    advance_price: had('advance_price'),
    start_time: formatTime(goods?.start_time),
    end_time: formatTime(goods?.end_time),
    good_stock: had('good_stock'),
    sort: had('sort'),
    jingxuan_sort: had('jingxuan_sort'),
    good_introduce: had('good_introduce'),
    goods_video: had('goods_video'),
    classify_one: first,
    // A class without parts has a blank one.
    classify_two: classId(goods?.classify_two) || (first && ' '),
    classify_id: classId(goods?.classify),
    is_goods: !goods || isOne(goods.is_goods) ? '1' : '2',
    brand: had('brand'),
    is_share: isOne(goods?.is_share) ? '1' : '0',
    share_scale: had('share_scale'),
    specs_status: isOne(goods?.specs_status) ? '1' : '2',
    net_content: had('net_content'),
    quality_time: had('quality_time'),
    production_license: had('production_license'),
    product_number: had('product_number'),
    category: had('category'),
    packing: had('packing'),
    specs: had('specs'),
    good_shelves_status: !goods || isOne(goods.good_shelves_status) ? '1' : '2',
  }
}
export type ProductForm = ReturnType<typeof formOf>

/** What the server gets. Fields that the kind of goods doesn't show go along as they stand. */
export function requestOf(form: ProductForm, goods?: MerchantGoodsRecord) {
  function seconds(name: 'start_time' | 'end_time') {
    // The wheels know no seconds, so a time that nobody touched goes back as it came.
    if (form[name] === formatTime(goods?.[name])) return goods?.[name] ?? ''
    return new Date(form[name].replace(/-/g, '/')).getTime() / 1000
  }
  return {
    ...form,
    start_time: seconds('start_time'),
    end_time: seconds('end_time'),
    share_scale: Number(form.share_scale) > 10 ? '10' : form.share_scale,
  }
}
