import { api } from '@/api'
import { listOf, textOf } from '@/common/given'

/** What a form about cattle offers: an animal is kept with the name of its breed. */
export const breeds = async () => listOf((await api.cattel.addNiuType()).data).map(({ title }) => textOf(title))
