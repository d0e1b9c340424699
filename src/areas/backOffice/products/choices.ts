import { ignoreCode, api, withErrorToast } from '@/api'
import { getOwnShopParams } from '@/actions/user'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Choice } from '@/components/form/choices'
import { push } from '@/runtime'

/** What is kept by its place in a list, counted from 1. */
export const numbered = (texts: string[]): Choice[] => texts.map((text, at) => ({ text, value: at + 1 }))

/** In which the merchant's own shop shows its goods. */
export async function ownClasses(): Promise<Choice[] | false> {
  const reply = await withErrorToast(ignoreCode(api.merchant.ClassifyList({ page: 1, ...(await getOwnShopParams()) })))
  return reply && arrayOrEmpty(reply.data).map(({ id = '', name }) => ({ text: toText(name), value: id }))
}

/** The form stays open below the page where the shop's classes are made. */
export const addClass = { text: '去分类管理添加', open: () => push('pages/appmerchant/index/index_sort') }

export async function brands(): Promise<Choice[] | false> {
  const reply = await withErrorToast(ignoreCode(api.user.getBrand({})))
  return reply && numbered(arrayOrEmpty(reply.data).map(({ brand_name }) => toText(brand_name)))
}
