import { reactive } from 'vue'
import { formFields } from '@/components/form/fields'
import type { ChipLink } from './chipLink'

/** What makes a sale or a delivery good: up to three photos, and the code that a phone gets by SMS. */
export function proofForm(link?: ChipLink, ask = '请输入验证码') {
  const form = reactive({ photos: '', code: '' })
  async function before() {
    link?.hold()
    return true
  }
  const photos = formFields(form, [{ name: 'photos', kind: 'pictures', most: 3, before }])
  const code = formFields(form, [{ name: 'code', label: '验证码', kind: 'digits', hint: '请输入验证码', ask }])
  return { form, photos, code, link }
}
export type ProofForm = ReturnType<typeof proofForm>
