import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { isMobileNumber } from '@/common/checks'
import { useFormFields } from '@/components/form/useFormFields'
import { replace } from '@/runtime'

/**
 * Creates the form for applying as a partner of the platform. `title` is the heading above the fields. The referrer's
 * phone number is required unless `isReferrerOptional` is set.
 */
export function usePartnerApplicationForm(title: string, { isReferrerOptional = false } = {}) {
  const form = reactive({ name: '', mobile: '', mobileb: '' })
  const requiredPhoneField = { kind: 'phone', check: isMobileNumber, required: '手机号格式错误' } as const
  const fields = useFormFields(form, [
    title,
    { name: 'name', label: '合作伙伴', placeholder: '请输入姓名', required: '请输入姓名' },
    { ...requiredPhoneField, name: 'mobile', label: '联系方式', placeholder: '请输入手机号' },
    {
      ...(isReferrerOptional ? { kind: 'phone', markRequired: true } : requiredPhoneField),
      name: 'mobileb',
      label: '推荐人手机号码',
      placeholder: '请输入推荐人手机号',
    },
  ])
  const submitApplication = () =>
    submit({
      check: fields.check,
      // The form has no address field. The app always sends 1 instead.
      call: () => api.Service.serviceInformation({ ...form, address: 1 }),
      loading: true,
      successMessage: true,
      next: () => replace('pages/appmerchant/cooperation/succWait'),
    })
  return { fields, submitApplication }
}
