import { reactive } from 'vue'
import { useFormFields } from '@/components/form/useFormFields'
import type { ChipReaderLinks } from './useChipReaderLinks'

/**
 * Creates the form for confirming a sale or a delivery with up to three photos and an SMS code. Pass `chipReaderLinks`
 * to block links from the chip reader app as soon as the user adds a photo. Such a link would open another page on top
 * of the form.
 */
export function usePhotoAndCodeForm(chipReaderLinks?: ChipReaderLinks, missingCodeMessage = '请输入验证码') {
  const form = reactive({ photos: '', code: '' })
  async function pauseChipReaderLinks() {
    chipReaderLinks?.pause()
    // Returning `false` would prevent the user from choosing a photo.
    return true
  }
  const photoFields = useFormFields(form, [
    { name: 'photos', kind: 'pictures', maxCount: 3, beforeChoose: pauseChipReaderLinks },
  ])
  const codeFields = useFormFields(form, [
    { name: 'code', label: '验证码', kind: 'smsCode', placeholder: '请输入验证码', required: missingCodeMessage },
  ])
  return { form, photoFields, codeFields, chipReaderLinks }
}
export type PhotoAndCodeForm = ReturnType<typeof usePhotoAndCodeForm>
