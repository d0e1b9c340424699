/*
 * Builds the partner application form and sends it. The three values live in one reactive object,
 * which the fields edit, `fields.check` validates and `send` copies into the request.
 */
import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { useFormFields } from '@/components/form/useFormFields'
import { replace } from '@/runtime'

/**
 * Needs eleven digits: 13800000008 passes, but 16800000008 fails on its second digit.
 */
const isPhone = (text: string) => /^1[345789]\d{9}$/.test(text)

/** The application to become a partner, for whoever was recommended; some may leave out by whom. */
export function useApplication(title: string, { alone = false } = {}) {
  const form = reactive({ name: '', mobile: '', mobileb: '' })
  // An empty number and a malformed one share this message. With `alone`, the referrer field goes
  // without both `check` and `required`.
  const phone = { kind: 'phone', check: isPhone, required: '手机号格式错误' } as const
  const fields = useFormFields(form, [
    title,
    { name: 'name', label: '合作伙伴', placeholder: '请输入姓名', required: '请输入姓名' },
    { ...phone, name: 'mobile', label: '联系方式', placeholder: '请输入手机号' },
    {
      ...(alone ? { kind: 'phone', markRequired: true } : phone),
      name: 'mobileb',
      label: '推荐人手机号码',
      placeholder: '请输入推荐人手机号',
    },
  ])
  const send = () =>
    submit({
      check: fields.check,
      call: () => api.Service.serviceInformation({ ...form, address: 1 }),
      loading: true,
      successMessage: true,
      next: () => replace('pages/appmerchant/cooperation/succWait'),
    })
  return { fields, send }
}
