import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'

/** Loads the names of all cattle breeds. Returns false if the request fails, so that the form can offer a retry. */
export async function loadBreedNames() {
  const reply = await withErrorToast(api.cattel.addNiuType())
  if (!reply) return false
  return arrayOrEmpty(reply.data).map(({ title }) => toText(title))
}
