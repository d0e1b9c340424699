import { toText } from '@/common/coerce'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { useFormFields } from '@/components/form/useFormFields'
import type { MerchantProductVariant, MerchantProduct } from '@/records/merchantProduct'
import { getDirtyFields } from '@/runtime/persist'
import { joinCategoryNames } from '../joinCategoryNames'
import { addCategoryButton, loadShopCategoryChoices } from './productChoices'
import { getCategoryId } from './productFormValues'

/** Returns the initial values of the form with the rich text description. For a new product, all values are empty. */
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

/** Creates the form fields above the rich text description. When editing a product, pass the saved `product`. */
export function useRichTextProductFields(form: RichTextFormValues, product?: MerchantProduct) {
  const isNew = !product
  /** Makes a field mandatory for a new product. When editing a product, an empty field keeps its saved value. */
  const requireForNewProduct = (errorMessage: string) => (isNew ? errorMessage : undefined)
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
      choices: loadShopCategoryChoices,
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

/**
 * Returns the request params for publishing a new product with its variants. If the merchant leaves the stock empty, it
 * is unlimited (无限大).
 */
export const toNewProductRequest = (form: RichTextFormValues, variants: MerchantProductVariant[]) => ({
  ...form,
  // Put the product on sale.
  good_shelves_status: 1,
  good_stock: form.good_stock || '无限大',
  norm: variants.map((variant) => ({
    ...variant,
    inventory: variant.inventory || '无限大',
    start_num: variant.start_num || 1,
  })),
})

/** Returns a picture if the merchant has just chosen it, or an empty string if the server has already stored it. */
function getPictureIfNew(dataUrlOrStoredPath: string) {
  const isNew = dataUrlOrStoredPath.startsWith('data:')
  return isNew ? dataUrlOrStoredPath : ''
}

/**
 * Returns the request params for updating a product. Only includes what the merchant has changed. Since the form was
 * opened, customers may have bought some of the stock, and somebody else may have changed the price.
 */
export function toProductUpdateRequest(form: RichTextFormValues) {
  const { good_img = '', good_img_thumbnail = '', classify_one, classify_two, ...otherFields } = getDirtyFields(form)
  const fields = {
    ...otherFields,
    good_img: getPictureIfNew(good_img),
    good_img_thumbnail: getPictureIfNew(good_img_thumbnail),
    ...(classify_two && { classify_one, classify_two }),
  }
  const filledEntries = Object.entries(fields).filter(([, value]) => value)
  const filledFields = Object.fromEntries(filledEntries) as Partial<typeof fields>
  // Always send the link to the page about the product's origin. If it's empty, the merchant has removed the link.
  return { ...filledFields, goods_product_url: form.goods_product_url }
}
