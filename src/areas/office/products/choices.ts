import { anyCode, api, ask } from '@/api'
import { forOwnShop } from '@/actions/user'
import { listOf, textOf } from '@/common/given'
import type { Choice } from '@/components/form/choices'
import { push } from '@/runtime'

/** What is kept by its place in a list, counted from 1. */
export const numbered = (texts: string[]): Choice[] => texts.map((text, at) => ({ text, value: at + 1 }))

/** In which the merchant's own shop shows its goods. */
export async function ownClasses(): Promise<Choice[] | false> {
  const reply = await ask(anyCode(api.merchant.ClassifyList({ page: 1, ...(await forOwnShop()) })))
  return reply && listOf(reply.data).map(({ id = '', name }) => ({ text: textOf(name), value: id }))
}

/** The form stays open below the page where the shop's classes are made. */
export const addClass = { text: '去分类管理添加', open: () => push('pages/appmerchant/index/index_sort') }

export async function brands(): Promise<Choice[] | false> {
  const reply = await ask(anyCode(api.user.getBrand({})))
  return reply && numbered(listOf(reply.data).map(({ brand_name }) => textOf(brand_name)))
}
