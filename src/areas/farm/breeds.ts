import { api, ask } from '@/api'
import { listOf, textOf } from '@/common/given'

/** What a form about cattle offers: an animal is kept with the name of its breed. */
export const breeds = () =>
  ask(api.cattel.addNiuType()).then((reply) => reply && listOf(reply.data).map(({ title }) => textOf(title)))
