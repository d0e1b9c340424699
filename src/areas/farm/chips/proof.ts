import { reactive } from 'vue'
import { useFormFields } from '@/components/form/useFormFields'
import type { ChipLink } from './chipLink'

/** What makes a sale or a delivery good: up to three photos, and the code that a phone gets by SMS. */
export function proofForm(link?: ChipLink, ask = '请输入验证码') {
  const form = reactive({ photos: '', code: '' })
  async function before() {
    link?.hold()
    return true
  }
  const photos = useFormFields(form, [{ name: 'photos', kind: 'pictures', maxCount: 3, beforeChoose: before }])
  const code = useFormFields(form, [
    { name: 'code', label: '验证码', kind: 'digits', placeholder: '请输入验证码', required: ask },
  ])
  return { form, photos, code, link }
}
export type ProofForm = ReturnType<typeof proofForm>
