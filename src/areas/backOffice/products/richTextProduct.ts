import { toText } from '@/common/coerce'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { useFormFields } from '@/components/form/useFormFields'
import type { MerchantProductVariant, MerchantProduct } from '@/records/merchantProduct'
import { getDirtyFields } from '@/runtime/persist'
import { addCategoryButton, loadShopCategories } from './productChoices'
import { joinCategoryNames } from '../joinCategoryNames'
import { getCategoryId } from './productFormValues'

/** Returns the initial values of the product form with the rich text description. They are empty for a new product. */
export function toRichTextFormValues(product?: MerchantProduct) {
  const getText = (name: keyof MerchantProduct) => toText(product?.[name])
  return {
    good_img: getText('good_img'),
    good_img_thumbnail: getText('good_img_thumbnail'),
    goods_video: getText('goods_video'),
    good_name: getText('good_name'),
    good_price: getText('good_price'),
    good_stock: getText('good_stock'),
    good_price_unit: getText('good_price_unit'),
    classify_id: getCategoryId(product?.classify),
    classify_one: getCategoryId(product?.classify_one),
    classify_two: getCategoryId(product?.classify_two),
    goods_product_url: getText('goods_product_url'),
    good_introduce: getText('good_introduce'),
    good_service: getText('good_service'),
    good_details: getText('good_details'),
  }
}
type RichTextFormValues = ReturnType<typeof toRichTextFormValues>

const priceUnits = ['元', '平方米', '分钟', '小时']

/** Describes the fields above the rich text description. Pass the saved product if the merchant edits one. */
export function useRichTextProductFields(form: RichTextFormValues, product?: MerchantProduct) {
  const isNew = !product
  /** Makes a field mandatory for a new product. When editing one, an empty field keeps its saved value. */
  const requireForNewProduct = (message: string) => (isNew ? message : undefined)
  const isSaved = (name: keyof MerchantProduct) => Boolean(product?.[name])
  const fields = useFormFields(form, [
    '产品缩略图\n请上传一张质量好的缩略图',
    {
      name: 'good_img',
      label: '产品缩略图',
      kind: 'picture',
      asDataUrl: true,
      noRemoval: isSaved('good_img'),
      required: requireForNewProduct('请选择商品缩略图'),
    },
    {
      name: 'good_img_thumbnail',
      label: '商品图片',
      kind: 'picture',
      asDataUrl: true,
      noRemoval: isSaved('good_img_thumbnail'),
      required: requireForNewProduct('请选择商品图片'),
    },
    '产品短视频\n请上传产品介绍短视频',
    { name: 'goods_video', label: '产品短视频', kind: 'video', noRemoval: isSaved('goods_video') },
    '产品',
    {
      name: 'good_name',
      label: '产品名称',
      placeholder: '请输入产品名称(必填)',
      required: requireForNewProduct('请输入商品名'),
    },
    {
      name: 'good_price',
      label: '产品价格',
      kind: 'money',
      placeholder: '请输入',
      required: requireForNewProduct('请输入商品价格'),
    },
    {
      name: 'good_stock',
      label: isNew ? '产品库存' : '库存',
      kind: 'number',
      placeholder: '请输入',
    },
    {
      name: 'good_price_unit',
      label: '价格单位',
      kind: 'choice',
      choices: isNew ? [...priceUnits, '份', '次'] : priceUnits,
      required: requireForNewProduct('请选择价格单位'),
    },
    {
      name: 'classify_id',
      label: '产品分类',
      kind: 'choice',
      choices: loadShopCategories,
      addButton: addCategoryButton,
      fallbackLabel: joinCategoryNames(product?.classify),
      placeholder: isNew ? '请选择(可选)' : '请选择',
    },
    {
      name: ['classify_one', 'classify_two'],
      label: '默认分类',
      kind: 'choice',
      choices: () => loadBusinessCategories({ currentEditionOnly: isNew }),
      fallbackLabel: joinCategoryNames(product?.classify_one, product?.classify_two),
      required: requireForNewProduct('请选择默认分类'),
    },
    { name: 'goods_product_url', label: '产地追溯', placeholder: '请输入链接地址(选填)' },
    {
      name: 'good_introduce',
      label: '商品简介',
      kind: 'textarea',
      placeholder: '请输入商品简介...',
      required: requireForNewProduct('请填写产品描述'),
    },
    {
      name: 'good_service',
      label: '产品/服务类型',
      kind: 'multiple',
      choices: ['邮寄', '到店', '上门'],
      required: requireForNewProduct('请选择服务类型'),
    },
  ])
  const mandatoryFields = [
    'good_img',
    'good_name',
    'good_img_thumbnail',
    'good_price',
    'good_price_unit',
    'classify_two',
    'good_introduce',
    'good_service',
  ] as const
  return { ...fields, check: () => fields.check(...mandatoryFields) }
}

/** Returns the request params for publishing a new product with its variants. An empty stock means unlimited. */
export const toPublishProductRequest = (form: RichTextFormValues, variants: MerchantProductVariant[]) => ({
  ...form,
  good_shelves_status: 1,
  good_stock: form.good_stock || '无限大',
  norm: variants.map((variant) => ({
    ...variant,
    inventory: variant.inventory || '无限大',
    start_num: variant.start_num || 1,
  })),
})

/** Returns a picture only if the merchant has just chosen it. Such pictures are data URLs, stored ones are paths. */
const getNewPicture = (picture: string) => (picture.startsWith('data:') ? picture : '')

/** Returns the request params for updating a product. Leaves out empty fields, which keep their saved values. */
export function toUpdateProductRequest(form: RichTextFormValues) {
  const { goods_product_url, good_img, good_img_thumbnail, classify_one, classify_two, ...otherFields } = form
  // Send these fields only if the merchant has changed them. The stock may have shrunk since the form was opened.
  const { good_stock, classify_id } = getDirtyFields(form)
  const fields = {
    ...otherFields,
    good_stock,
    classify_id,
    good_img: getNewPicture(good_img),
    good_img_thumbnail: getNewPicture(good_img_thumbnail),
    ...(classify_two && { classify_one, classify_two }),
  }
  const filledFields = Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
  // Always send the link to the product's origin, even if it is empty. Merchants can remove it.
  return { goods_product_url, ...filledFields }
}
