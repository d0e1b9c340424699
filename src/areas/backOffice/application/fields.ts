/*
 * Builds the table of fields for the application form, and a check that knows which of them this
 * applicant has to fill in. The table goes to `useFormFields`, and its result is passed on with
 * `check` replaced. Who applies decides what is shown; what is required depends also on whether
 * there was a refusal. The form must already hold the values of the refused application at the
 * call, because the papers sent before are read from it once.
 */
import { banks } from '@/common/banks'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { useFormFields } from '@/components/form/useFormFields'
import type { FormField } from '@/components/form/fieldTypes'
import type { MerchantStatusRecord } from '@/records/merchant'
import { classNames } from '../classNames'
import type { formOf } from './application'

/** Who applies; a person has neither papers of a company nor its account. */
export type Applicant = 'shop' | 'person' | 'enterprise'
type Form = ReturnType<typeof formOf>
type Name = Extract<keyof Form, string>

const inYear = '需年检章齐全，提交时间在有效期内'
/**
 * Counts characters and nothing else: `atLeast(10)` is true for a text of 10 and false for one of
 * 9.
 */
const atLeast = (length: number) => (text: string) => text.length >= length

/** What is asked for, and `check` with what has to be there: less from single applicants, and after a refusal. */
export function applicationFields(
  form: Form,
  applicant: Applicant,
  { record, again, locked }: { record?: MerchantStatusRecord; again: boolean; locked: () => boolean },
) {
  const isShop = applicant === 'shop'
  const when = () => applicant !== 'person'
  // Without `ask` a picture has no message of its own, as with the three photos of the shop. The
  // two sides of the card are given no `only`, so a person is asked for them as well.
  const picture = (name: Name, label: string, ask?: string, only?: () => boolean): FormField<Form> => ({
    name,
    label,
    required: ask,
    kind: 'picture',
    when: only,
    permissionReason: isShop ? undefined : '上传商户资料',
  })
  const phone = isShop || again ? '请填写正确的客服电话' : '请填写正确的手机号码'

  // Plain texts stand between the fields they introduce. `toReversed` makes a copy of `banks`;
  // `reverse` would turn the shared list round for everything that imports it, and again at each
  // call.
  const table: (string | FormField<Form>)[] = [
    `上传营业执照照片、上传营业许可证\n${inYear}`,
    picture('business_license_img', '营业执照照片', '请上传营业执照照片', when),
    picture('business_license_image', '营业许可证照片', '请上传营业许可证', when),
    '上传店铺照片\n需上传真实照片',
    picture('store_interior_img', '店铺内景照片', undefined, when),
    picture('door_first_img', '店铺门头照片', undefined, when),
    picture('checkstand_img', '收银台照片', undefined, when),
    '上传经营者身份证照片\n需上传真实的照片，时间有效期内',
    picture('front', '人像面照片', '请上传身份证人像面'),
    picture('back', '国徽面照片', '请上传身份证国徽面'),
    '商户信息',
    { name: 'merchant_name', label: '商户名称', placeholder: '请填写', required: '请填写商户名称' },
    {
      name: 'customer_phone',
      label: isShop ? '客服电话' : '手机号码',
      placeholder: '请填写',
      required: phone,
      check: atLeast(10),
    },
    {
      name: ['classify_one', 'classify_two'],
      label: '选择行业',
      kind: 'choice',
      choices: loadBusinessCategories,
      fallbackLabel: classNames(record?.classify_one, record?.classify_two),
      required: '请选择经营类目',
    },
    '银行卡信息',
    { name: 'bank_card_type', label: '账户类型', kind: 'choice', choices: ['个人', '企业'], markRequired: true, when },
    {
      name: 'opening_bank',
      label: '开户银行',
      kind: 'choice',
      choices: banks.toReversed(),
      required: '请选择开户行',
      markRequired: false,
      when,
    },
    {
      name: 'bank_card_number',
      label: '账号',
      placeholder: '请填写',
      required: '请填写正确的银行卡号',
      check: atLeast(16),
      when,
    },
    { name: 'cardholder', label: '账户名称', placeholder: '请填写', required: '请输入持卡人姓名', when },
  ]
  const fields = useFormFields(form, table, { locked })

  // Narrowed down once, at the call, and not at each check: a picture that is taken out later
  // would otherwise drop from the list and no longer be missed. A licence that was empty from the
  // start stays optional after a refusal.
  const papers: Name[] = ['business_license_img', 'business_license_image', 'front', 'back']
  /** The operator has these already: one that is taken out has to be replaced. */
  const sentBefore = papers.filter((name) => form[name])
  const account: Name[] = ['opening_bank', 'bank_card_number', 'cardholder']
  const needed = (): Name[] => {
    // The account is named for a person too, but those fields have a `when` that is false then,
    // and the check passes over them. `classify_two` alone covers the category field with its two
    // names.
    if (again) return [...sentBefore, 'customer_phone', 'classify_two', ...account]
    const ofAll: Name[] = ['front', 'back', 'merchant_name', 'customer_phone', 'classify_two']
    // An enterprise gets the short list the first time, though it sees the licences and the
    // account; after a refusal it has to fill in the account.
    return isShop ? ['business_license_img', 'business_license_image', ...ofAll, ...account] : ofAll
  }
  // `check` has to follow the spread to take the place of the one in `fields`, which it still
  // calls.
  return { ...fields, check: () => fields.check(...needed()) }
}
