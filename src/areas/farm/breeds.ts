import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'

/** What a form about cattle offers: an animal is kept with the name of its breed. */
export const breeds = () =>
  withErrorToast(api.cattel.addNiuType()).then(
    (reply) => reply && arrayOrEmpty(reply.data).map(({ title }) => toText(title)),
  )
