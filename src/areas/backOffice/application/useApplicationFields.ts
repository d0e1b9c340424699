/*
 * Describes the fields of the merchant application form and decides which of them must be filled
 * in. The entries are passed to `useFormFields`, and the returned object is the same except for
 * `check`, which supplies the required names itself. Visibility depends only on the applicant
 * type, while the required fields also depend on whether the user is reapplying. Create the fields
 * only after the form has been filled from the previous application, because the submitted
 * documents are determined once, from the values at that time.
 */
import { banks } from '@/common/banks'
import type { FormEntry } from '@/components/form/fieldTypes'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { useFormFields } from '@/components/form/useFormFields'
import type { MerchantStatusRecord } from '@/records/merchant'
import { joinCategoryNames } from '../joinCategoryNames'
import type { ApplicationForm } from './merchantApplication'

/** Type of applicant. The form doesn't ask a person for business documents or a bank account. */
export type ApplicantType = 'shop' | 'person' | 'enterprise'
type FieldName = Extract<keyof ApplicationForm, string>

interface ApplicationFieldOptions {
  /** The user's previous application. */
  record?: MerchantStatusRecord
  /** Whether the user is applying again after a rejection. */
  isReapplying: boolean
  /** Whether the whole form is read-only. */
  isLocked: () => boolean
}

/**
 * `front` and `back` are the two sides of the ID card, which the form keeps apart although a
 * previous application stores them in one string.
 */
const documentFields: FieldName[] = ['business_license_img', 'business_license_image', 'front', 'back']
const bankAccountFields: FieldName[] = ['opening_bank', 'bank_card_number', 'cardholder']

/**
 * Only compares the number of characters, so `createMinLengthCheck(16)` returns false for 15
 * characters and true for 16 or more.
 */
const createMinLengthCheck = (minLength: number) => (text: string) => text.length >= minLength

/**
 * Creates the fields of the merchant application form. A new application and a corrected one require different fields.
 */
export function useApplicationFields(
  form: ApplicationForm,
  applicantType: ApplicantType,
  { record, isReapplying, isLocked }: ApplicationFieldOptions,
) {
  const isShop = applicantType === 'shop'
  // Shared by all picture entries. `as const` keeps `kind` as the literal type 'picture'; as a
  // plain string it wouldn't identify the kind of entry to TypeScript.
  const pictureField = { kind: 'picture', permissionReason: isShop ? undefined : '上传商户资料' } as const
  // Also true for shops, not just for the type 'enterprise'. Entries without `showIf`, such as the
  // ID card, are shown to a person too.
  const isBusiness = () => applicantType !== 'person'

  // Strings are texts between the fields. The bank list is reversed with `toReversed`, which
  // returns a copy, because `reverse` would change the imported array for all its users and flip
  // it back on the next call.
  const entries: FormEntry<ApplicationForm>[] = [
    '上传营业执照照片、上传营业许可证\n需年检章齐全，提交时间在有效期内',
    {
      ...pictureField,
      name: 'business_license_img',
      label: '营业执照照片',
      required: '请上传营业执照照片',
      showIf: isBusiness,
    },
    {
      ...pictureField,
      name: 'business_license_image',
      label: '营业许可证照片',
      required: '请上传营业许可证',
      showIf: isBusiness,
    },
    '上传店铺照片\n需上传真实照片',
    { ...pictureField, name: 'store_interior_img', label: '店铺内景照片', showIf: isBusiness },
    { ...pictureField, name: 'door_first_img', label: '店铺门头照片', showIf: isBusiness },
    { ...pictureField, name: 'checkstand_img', label: '收银台照片', showIf: isBusiness },
    '上传经营者身份证照片\n需上传真实的照片，时间有效期内',
    { ...pictureField, name: 'front', label: '人像面照片', required: '请上传身份证人像面' },
    { ...pictureField, name: 'back', label: '国徽面照片', required: '请上传身份证国徽面' },
    '商户信息',
    { name: 'merchant_name', label: '商户名称', placeholder: '请填写', required: '请填写商户名称' },
    {
      name: 'customer_phone',
      label: isShop ? '客服电话' : '手机号码',
      placeholder: '请填写',
      required: isShop || isReapplying ? '请填写正确的客服电话' : '请填写正确的手机号码',
      check: createMinLengthCheck(10),
    },
    {
      name: ['classify_one', 'classify_two'],
      label: '选择行业',
      kind: 'choice',
      choices: loadBusinessCategories,
      fallbackLabel: joinCategoryNames(record?.classify_one, record?.classify_two),
      required: '请选择经营类目',
    },
    '银行卡信息',
    {
      name: 'bank_card_type',
      label: '账户类型',
      kind: 'choice',
      choices: ['个人', '企业'],
      markRequired: true,
      showIf: isBusiness,
    },
    {
      name: 'opening_bank',
      label: '开户银行',
      kind: 'choice',
      choices: banks.toReversed(),
      required: '请选择开户行',
      markRequired: false,
      showIf: isBusiness,
    },
    {
      name: 'bank_card_number',
      label: '账号',
      placeholder: '请填写',
      required: '请填写正确的银行卡号',
      check: createMinLengthCheck(16),
      showIf: isBusiness,
    },
    { name: 'cardholder', label: '账户名称', placeholder: '请填写', required: '请输入持卡人姓名', showIf: isBusiness },
  ]
  const fields = useFormFields(form, entries, { locked: isLocked })

  // After a rejection, the user can replace the documents of the first application, but not remove them.
  const submittedDocuments = documentFields.filter((name) => form[name])

  // Names only what `check` must look at. The error messages and length checks come from the
  // entries above, so a name added here also needs an entry with a `required` text.
  function getRequiredFields(): FieldName[] {
    // For a person, this includes bank account fields that `showIf` hides. The check skips hidden
    // fields, so they don't block the form. The submitted documents keep their place in this list
    // even after the user clears one: with both sides of the ID card submitted, an empty `back` is
    // reported, while a licence that was never submitted is not.
    if (isReapplying) return [...submittedDocuments, 'customer_phone', 'classify_two', ...bankAccountFields]
    if (isShop) return [...documentFields, 'merchant_name', 'customer_phone', 'classify_two', ...bankAccountFields]
    // Applies to persons and enterprises. An enterprise sees the business documents and bank
    // account in a first application, but can leave them empty; the bank account becomes required
    // when it reapplies.
    return ['front', 'back', 'merchant_name', 'customer_phone', 'classify_two']
  }
  // Must come after the spread, which would otherwise put the original `check` back. Callers pass
  // no names.
  return { ...fields, check: () => fields.check(...getRequiredFields()) }
}
