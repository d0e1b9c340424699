/*
 * Turns a goods record into a flat form of text values, describes the rows that edit it, and
 * builds the body to send from the same form. A new goods and a published one share the form and
 * the rows. The presence of the record decides which prompts, units and labels apply. Sending
 * splits in two: a new goods goes whole with its norms and defaults, while a published one sends
 * little more than what is filled in or changed.
 */
import { toText } from '@/common/coerce'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { useFormFields } from '@/components/form/useFormFields'
import type { GoodsNorm, MerchantGoodsRecord } from '@/records/merchantGoods'
import { getDirtyFields } from '@/runtime/persist'
import { addClass, ownClasses } from './choices'
import { classNames } from '../classNames'
import { classId } from './product'

/** A goods with its article, as the form holds it. */
export function formOf(goods?: MerchantGoodsRecord) {
  // Without a goods the lookup hands undefined to `toText`, so a blank form has the same keys as a
  // filled one.
  const had = (name: keyof MerchantGoodsRecord) => toText(goods?.[name])
  return {
    good_img: had('good_img'),
    good_img_thumbnail: had('good_img_thumbnail'),
    goods_video: had('goods_video'),
    good_name: had('good_name'),
    good_price: had('good_price'),
    good_stock: had('good_stock'),
    good_price_unit: had('good_price_unit'),
    classify_id: classId(goods?.classify),
    classify_one: classId(goods?.classify_one),
    classify_two: classId(goods?.classify_two),
    goods_product_url: had('goods_product_url'),
    good_introduce: had('good_introduce'),
    good_service: had('good_service'),
    good_details: had('good_details'),
  }
}
/**
 * Derived from `formOf`, so a key added there also reaches both request builders through their
 * spreads.
 */
type DescribedForm = ReturnType<typeof formOf>

const units = ['元', '平方米', '分钟', '小时']

export function describedFields(form: DescribedForm, goods?: MerchantGoodsRecord) {
  // The record alone sets the mode: passing one drops the required messages and the two extra
  // units.
  const published = Boolean(goods)
  /** What a published goods has can be left out: it stays. */
  const ask = (words: string) => (published ? undefined : words)
  const stays = (name: keyof MerchantGoodsRecord) => Boolean(goods?.[name])
  const fields = useFormFields(form, [
    '产品缩略图\n请上传一张质量好的缩略图',
    {
      name: 'good_img',
      label: '产品缩略图',
      kind: 'picture',
      asDataUrl: true,
      noRemoval: stays('good_img'),
      required: ask('请选择商品缩略图'),
    },
    {
      name: 'good_img_thumbnail',
      label: '商品图片',
      kind: 'picture',
      asDataUrl: true,
      noRemoval: stays('good_img_thumbnail'),
      required: ask('请选择商品图片'),
    },
    '产品短视频\n请上传产品介绍短视频',
    { name: 'goods_video', label: '产品短视频', kind: 'video', noRemoval: stays('goods_video') },
    '产品',
    { name: 'good_name', label: '产品名称', placeholder: '请输入产品名称(必填)', required: ask('请输入商品名') },
    { name: 'good_price', label: '产品价格', kind: 'money', placeholder: '请输入', required: ask('请输入商品价格') },
    {
      name: 'good_stock',
      label: published ? '库存' : '产品库存',
      kind: 'number',
      placeholder: '请输入',
    },
    {
      name: 'good_price_unit',
      label: '价格单位',
      kind: 'choice',
      choices: published ? units : [...units, '份', '次'],
      required: ask('请选择价格单位'),
    },
    {
      name: 'classify_id',
      label: '产品分类',
      kind: 'choice',
      choices: ownClasses,
      add: addClass,
      fallbackLabel: classNames(goods?.classify),
      placeholder: published ? '请选择' : '请选择(可选)',
    },
    {
      name: ['classify_one', 'classify_two'],
      label: '默认分类',
      kind: 'choice',
      // Only a new goods asks for the categories `ofEdition`.
      choices: () => loadBusinessCategories({ ofEdition: !published }),
      fallbackLabel: classNames(goods?.classify_one, goods?.classify_two),
      required: ask('请选择默认分类'),
    },
    { name: 'goods_product_url', label: '产地追溯', placeholder: '请输入链接地址(选填)' },
    {
      name: 'good_introduce',
      label: '商品简介',
      kind: 'textarea',
      placeholder: '请输入商品简介...',
      required: ask('请填写产品描述'),
    },
    {
      name: 'good_service',
      label: '产品/服务类型',
      kind: 'multiple',
      choices: ['邮寄', '到店', '上门'],
      required: ask('请选择服务类型'),
    },
  ])
  // Checks run in this order, not in that of the rows: the name comes before the second picture.
  // `as const` keeps the literal names, which a plain array would widen to `string`.
  const order = ['good_img', 'good_name', 'good_img_thumbnail', 'good_price', 'good_price_unit'] as const
  // `check` must follow the spread, or the general one from `fields` would replace it.
  return { ...fields, check: () => fields.check(...order, 'classify_two', 'good_introduce', 'good_service') }
}

/** All of a new goods. */
export const publishing = (form: DescribedForm, norms: GoodsNorm[]) => ({
  ...form,
  good_shelves_status: 1,
  good_stock: form.good_stock || '无限大',
  norm: norms.map((one) => ({ ...one, inventory: one.inventory || '无限大', start_num: one.start_num || 1 })),
})

/**
 * Of a goods that is there, what holds something. Pictures go only when they are new, the shop's own class and the stock when
 * their merchant has changed them: meanwhile some may have been sold.
 */
export function changing(form: DescribedForm) {
  // The link and the class pair are taken out of `rest` because each follows its own rule below.
  const { goods_product_url, good_img, good_img_thumbnail, classify_one, classify_two, ...rest } = form
  // Both names are also in `rest`. The values from here overwrite those, so an untouched stock of
  // '5' becomes undefined and is filtered out at the end.
  const { good_stock, classify_id } = getDirtyFields(form)
  // Newly chosen pictures are data URLs, as the picture rows set `asDataUrl`. A stored path such
  // as 'a/b.png' becomes '' and is dropped.
  const fresh = (picture: string) => (picture.startsWith('data:') ? picture : '')
  const filled = {
    ...rest,
    good_stock,
    classify_id,
    good_img: fresh(good_img),
    good_img_thumbnail: fresh(good_img_thumbnail),
    ...(classify_two && { classify_one, classify_two }),
  }
  // Blank values are left out, so emptying the name changes nothing, while a stock of '0' is a
  // non-empty string and stays. The link skips the filter, so it can be cleared.
  return { goods_product_url, ...Object.fromEntries(Object.entries(filled).filter(([, value]) => value)) }
}
