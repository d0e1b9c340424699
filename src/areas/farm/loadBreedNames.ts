import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'

/** Loads the names of all cattle breeds for a form. Returns false after a failure, so that the form offers a retry. */
export async function loadBreedNames() {
  const reply = await withErrorToast(api.cattel.addNiuType())
  if (!reply) return false
  return arrayOrEmpty(reply.data).map(({ title }) => toText(title))
}
