import { api, type Reply } from '@/api'
import { createLengthCheck, isIdCardNumber, isMobileNumber } from '@/common/checks'
import { askYesNo } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import type { FormEntry, FormField } from '@/components/form/fieldTypes'
import { back, createPageCheck } from '@/runtime'
import {
  autumnTransferGrades,
  createHouseholdRegistrationYearChoices,
  districtOffices,
  isOldEnoughForSchoolRegistration,
  monthChoices,
  springTransferGrades,
  urbanReviewPlaces,
  urbanSubdistricts,
} from './district'
import type { RegistrationParams } from './replies'

/** Registration form values, keyed by server field name. `age` only displays the child's birthday. */
export type RegistrationValues = RegistrationParams & { age?: string }
type RegistrationField = keyof RegistrationValues
type FormRows = FormEntry<RegistrationValues>[]

/** Configuration of a form for registering a child who changes schools or starts primary school. */
export interface RegistrationFormConfig {
  welcomeMessage: string
  /** Returns the rows of both form steps. Some rows depend on values that the parent has entered in `form`. */
  createSteps: (form: RegistrationValues) => [FormRows, FormRows]
  initialValues?: RegistrationValues
  /** Verify the parent's phone number with an SMS code. */
  verifyPhone?: true
  /** Tells the result page which form was submitted. */
  resultType: 0 | 1 | 2 | 3
  /** Sends the form. In the reply, `x` is the registration number and `y` is the place for the document review. */
  send: (values: RegistrationParams) => Promise<Reply<{ x?: Numeric; y?: string } | null>>
}

type ChoiceField = Extract<FormField<RegistrationValues>, { kind: 'choice' }>

const createTextField = (name: RegistrationField, label: string, required?: string): FormField<RegistrationValues> => ({
  name,
  label,
  required,
})

const createChoiceField = (
  name: RegistrationField,
  label: string,
  choices: ChoiceField['choices'],
  required?: string,
) => ({ name, label, kind: 'choice', choices, required }) as const

const createPhoneField = (name: RegistrationField, label: string, required: string) =>
  ({ name, label, kind: 'phone', required, check: isMobileNumber }) as const

const invalidIdCardMessage = '你的身份证号码错误，请重新输入'

/**
 * Shows an error message and lets the user correct the field or leave the form. Returns true if the user wants to
 * correct the field. If `onBlur` returns this result, the focus moves back to the field.
 */
async function askToCorrectOrLeave(message: string) {
  const isStillHere = createPageCheck()
  const answer = await askYesNo({ title: '提示', content: message, confirmText: '重填', cancelText: '退出' })
  // The answer is undefined if the user closes the dialog without choosing. The form then stays open.
  const wantsToLeave = answer === false
  if (wantsToLeave && isStillHere()) await back()
  return answer
}

/** Creates a field for an ID card number that must be valid before the user can submit the form. */
const createValidatedIdCardField = (
  name: RegistrationField,
  label: string,
  required: string,
): FormField<RegistrationValues> => ({
  name,
  label,
  kind: 'idCard',
  required,
  check: isIdCardNumber,
  onBlur: (idCard) => !isIdCardNumber(idCard) && askToCorrectOrLeave(invalidIdCardMessage),
})

/**
 * Creates the field for a guardian's ID card number. Guardians from Hong Kong or abroad have another document, so the
 * user can submit the form with any number. The app only asks once whether the number is right.
 */
function createGuardianIdCardField(
  name: RegistrationField,
  label: string,
  required: string,
): FormField<RegistrationValues> {
  const questionedNumbers = new Set<string>()
  return {
    name,
    label,
    kind: 'idCard',
    required,
    async onBlur(idCard) {
      if (isIdCardNumber(idCard) || questionedNumbers.has(idCard)) return false
      questionedNumbers.add(idCard)
      return askToCorrectOrLeave(invalidIdCardMessage)
    },
  }
}

const tooYoungMessage = '您的孩子未达到入学年龄，不能申请入学。本次信息录入失败，系统不予保存。'

/** Returns the birthday that an ID card number contains, such as "20150831". */
const getBirthdayFromIdCard = (idCard: string) => idCard.slice(6, 14)

/** Creates the field for the child's ID card number, which also fills in and checks the child's birthday. */
const createStudentIdCardField = (form: RegistrationValues): FormField<RegistrationValues> => ({
  name: 'student_cardnum',
  label: '身份证号',
  kind: 'idCard',
  required: '请正确填写学生身份证号码',
  check(idCard) {
    if (!isIdCardNumber(idCard)) return false
    return isOldEnoughForSchoolRegistration(getBirthdayFromIdCard(idCard)) || tooYoungMessage
  },
  onBlur(idCard) {
    if (!isIdCardNumber(idCard)) return askToCorrectOrLeave(invalidIdCardMessage)
    const birthday = getBirthdayFromIdCard(idCard)
    // The form shows the birthday in the field `age`.
    form.age = birthday
    if (isOldEnoughForSchoolRegistration(birthday)) return false
    return askToCorrectOrLeave(tooYoungMessage)
  },
})

const relatives = ['父亲', '母亲', '父母', '祖父母', '外祖父母', '其他']
const studentOrRelatives = ['本人', ...relatives]
const housingTypes = ['自购房', '公共租赁性住房', '一般性租房']
const specialCategories = [
  '无',
  '军人子女',
  '公安英模子女',
  '援藏干部子女',
  '国家综合性消防救援队伍人员子女',
  '政府引进高层次人才子女',
  'Ilvaro区征地拆迁安置对象子女',
  '公共租赁住房人员子女',
]
const specialCategoryRows = [
  '其他补充信息',
  createChoiceField('supplementInfo', '其他补充信息', specialCategories, '请选择补充信息'),
] as const

const studentNumberField: FormField<RegistrationValues> = {
  name: 'student_school_num',
  label: '学籍号',
  required: '你的学籍号码不足19位，请重新输入',
  check: createLengthCheck(19),
}
const idCardRequired = '你的身份证号码输入错误，请重新输入'

export const springTransferForm: RegistrationFormConfig = {
  welcomeMessage:
    '家长朋友，欢迎你使用Ilvaro城区中小学2021年春季转学信息采集系统。请你根据户口本、房产证、学生学籍卡如实填写和选择相关内容，本系统将自动为你保存申报信息，谢谢！',
  verifyPhone: true,
  resultType: 0,
  async send(values) {
    const reply = await api.school.changSchoole({ data: values, batch_id: 1 })
    return { ...reply, data: { x: reply.data } }
  },
  createSteps: () => [
    [
      '学生户籍信息',
      createTextField('student_name', '姓名', '请填写学生姓名'),
      { name: 'student_cardnum', label: '身份证号', kind: 'idCard', required: idCardRequired, check: isIdCardNumber },
      createTextField('student_province', '省市', '请填写学生户籍省市'),
      createTextField('student_city', '区县', '请填写学生户籍区县'),
      createTextField('student_street', '街道', '请填写学生户籍街道'),
      createTextField('student_road', '路段/村社', '请填写学生户籍路段/村社'),
      createTextField('student_house_number', '门牌号', '请填写学生户籍门牌号'),
      '居住房产信息',
      createTextField('house_name', '房产持有人姓名', '请填写居住房产信息房产持有人姓名'),
      createChoiceField('house_relation', '与学生关系', relatives, '请选择居住房产信息房产持有人与学生关系'),
      createChoiceField('house_street', '街道', urbanSubdistricts, '请选择居住房产信息房产街道'),
      createTextField('house_road', '路段/村社', '请填写居住房产信息房产路段'),
      createTextField('house_house_number', '门牌号', '请填写居住房产信息房产门牌号'),
    ],
    [
      '转出学校信息',
      createTextField('chang_school_name', '学校名称', '请填写转出学校名称'),
      createTextField('chang_school_province', '所在省市', '请填写转出学校所在省市'),
      createTextField('chang_school_city', '所在区县', '请填写转出学校所在区县'),
      '学生学籍信息',
      studentNumberField,
      createChoiceField('student_school_grade', '就读年级', springTransferGrades, '请选择学生学籍信息就读年级'),
      '家长信息',
      createTextField('parent_name', '家长姓名', '请填写家长信息家长姓名'),
      createPhoneField('parent_phone', '联系电话', '请输入正确的手机号'),
      { name: 'code', label: '验证码', kind: 'smsCode', required: '请填写验证码' },
      '',
      createChoiceField('form_add', '申报地点', districtOffices, '请选择申报地点'),
    ],
  ],
}

/** Sends one of the three registration forms for autumn. `formId` tells the server which one. */
const sendAutumnRegistration = (formId: 1 | 2 | 3, values: RegistrationParams) =>
  api.school.changSchooleTwo({ data: values, batch_id: formId })

export const autumnTransferForm: RegistrationFormConfig = {
  welcomeMessage:
    '家长朋友，欢迎你使用Ilvaro区2021年秋季中小学转学信息采集系统。请你根据户口本、房产证、学生学籍卡如实填写和选择相关内容，本系统将自动为你保存申报信息，谢谢！',
  resultType: 3,
  send: (values) => sendAutumnRegistration(3, values),
  createSteps: () => [
    [
      '学生户籍信息',
      createTextField('student_name', '姓名', '请填写学生姓名'),
      createValidatedIdCardField('student_cardnum', '身份证号', idCardRequired),
      createTextField('student_province', '省市', '请填写学生户籍省市'),
      createTextField('student_city', '区县', '请填写学生户籍区县'),
      createTextField('student_street', '街镇', '请填写学生户籍街镇'),
      createTextField('student_road', '路段/村社', '请填写学生户籍路段/村社'),
      createTextField('student_house_number', '门牌号', '请填写学生户籍门牌号'),
      '学生居住地信息',
      createTextField('house_street', '街镇', '请选择居住房产信息房产街镇'),
      createTextField('house_road', '路段/村社', '请填写居住房产信息房产路段'),
      createTextField('house_house_number', '门牌号', '请填写居住房产信息房产门牌号'),
      createChoiceField('house_category', '居住房屋类别', housingTypes),
      createTextField('house_name', '房产持有人姓名', '请填写居住房产信息房产持有人姓名'),
      createValidatedIdCardField('house_cardnum', '房产持有人或租赁人身份证号', idCardRequired),
      createChoiceField('house_relation', '与学生关系', studentOrRelatives, '请选择居住房产信息房产持有人与学生关系'),
    ],
    [
      '学生学籍信息',
      createTextField('chang_school_province', '转出学校所在省市', '请填写转出学校所在省市'),
      createTextField('chang_school_city', '转出学校所在区县', '请填写转出学校所在区县'),
      createTextField('chang_school_name', '转出学校名称', '请填写转出学校名称'),
      createChoiceField('student_school_grade', '就读年级', autumnTransferGrades, '请选择学生学籍信息就读年级'),
      studentNumberField,
      '家长信息',
      createTextField('parent_name', '家长姓名', '请填写家长信息家长姓名'),
      createPhoneField('parent_phone', '联系电话', '请输入正确的手机号'),
      ...specialCategoryRows,
      '',
      createChoiceField('form_add', '申报复核地点', districtOffices, '请选择申报地点'),
    ],
  ],
}

/** Options that differ between the two forms for children who start primary school. */
interface PrimarySchoolFormOptions {
  /** Fields for the province, district and town of the child's household registration. */
  registeredPlaceFields: FormRows
  /** Earliest year that the parent can choose for the child's household registration. */
  firstHouseholdYear: number
  /** Fields for a guardian who isn't a parent. */
  otherGuardianFields: FormField<RegistrationValues>[]
  /** Places where the parent can bring the child's documents for the review. */
  reviewPlaces: string[]
}

/** Creates both steps of a registration form for children who start primary school. */
function createPrimarySchoolFormSteps(
  form: RegistrationValues,
  { registeredPlaceFields, firstHouseholdYear, otherGuardianFields, reviewPlaces }: PrimarySchoolFormOptions,
): [FormRows, FormRows] {
  const showForGuardians = (guardians: string[], fields: FormField<RegistrationValues>[]) =>
    fields.map((field) => ({ ...field, showIf: () => guardians.includes(form.category_guardians ?? '') }))
  const createParentFields = (namePrefix: 'father' | 'mother', label: string) => [
    createTextField(`${namePrefix}_name`, `${label}姓名`, `请填写${label}姓名`),
    createGuardianIdCardField(`${namePrefix}_cardnum`, `${label}身份证号`, `请填写${label}身份证号`),
    createPhoneField(`${namePrefix}_phone`, `${label}联系电话`, `请正确填写${label}电话`),
  ]
  return [
    [
      '学生户籍信息',
      createTextField('student_name', '姓名', '请填写学生姓名'),
      createStudentIdCardField(form),
      { name: 'age', label: '出生日期', locked: true },
      ...registeredPlaceFields,
      createTextField('student_road', '路段/村社', '请填写学生户籍路段/村社'),
      createTextField('student_house_number', '门牌号', '请填写学生户籍门牌号'),
      createChoiceField('student_relation', '户主与学生关系', studentOrRelatives, '请选择户主与学生关系'),
      [
        createChoiceField(
          'student_year',
          '户籍登记时间',
          createHouseholdRegistrationYearChoices(firstHouseholdYear),
          '请选择户籍登记时间',
        ),
        { name: 'student_month', kind: 'choice', choices: monthChoices, required: '请选择户籍登记时间' },
      ],
      '学生居住地信息',
      createChoiceField('house_street', '街镇', urbanSubdistricts, '请选择居住房产信息房产街镇'),
      createTextField('house_road', '路段/村社', '请填写居住房产信息房产路段'),
      createTextField('house_house_number', '门牌号', '请填写居住房产信息房产门牌号'),
      createChoiceField('house_category', '居住房屋类别', housingTypes, '请选择居住房屋类别'),
      createTextField('house_name', '房产持有人或租赁人姓名', '请填写房产持有人或租赁人姓名'),
      createValidatedIdCardField('house_cardnum', '房产持有人或租赁人身份证号', '请正确填写房产持有人或租赁人身份证号'),
      createChoiceField(
        'house_relation',
        '房产持有人或租赁人与学生关系',
        studentOrRelatives,
        '请选择房产持有人或租赁人与学生关系',
      ),
    ],
    [
      '学生监护人信息',
      createChoiceField('category_guardians', '监护人类别', ['父母', '父亲', '母亲', '其他'], '请选择监护人类别'),
      ...showForGuardians(['父母', '父亲'], createParentFields('father', '父亲')),
      ...showForGuardians(['父母', '母亲'], createParentFields('mother', '母亲')),
      ...showForGuardians(['其他'], otherGuardianFields),
      ...specialCategoryRows,
      '',
      createChoiceField('form_add', '申报复核地点', reviewPlaces, '请选择申报地点'),
    ],
  ]
}

const guardianNameField = createTextField('other_name', '其他监护人姓名', '请填写监护人姓名')
const guardianPhoneField = createPhoneField('other_phone', '其他监护人联系电话', '请正确填写监护人电话')

/** Registration form for children who start primary school in the urban part of the district. */
export const urbanPrimarySchoolForm: RegistrationFormConfig = {
  welcomeMessage:
    '家长朋友，欢迎你使用Ilvaro区2021年城区小学新生信息采集系统。请你根据户口本、房产证等如实填报相关内容，本系统将自动为你保存申报信息，谢谢！',
  resultType: 1,
  send: (values) => sendAutumnRegistration(1, values),
  initialValues: { student_province: '重庆市', student_city: 'Ilvaro区' },
  createSteps: (form) =>
    createPrimarySchoolFormSteps(form, {
      registeredPlaceFields: [
        { name: 'student_province', label: '省市', locked: true },
        { name: 'student_city', label: '区县', locked: true },
        createChoiceField('student_street', '街镇', urbanSubdistricts, '请选择学生户籍街镇'),
      ],
      firstHouseholdYear: 2013,
      otherGuardianFields: [
        guardianNameField,
        createGuardianIdCardField('other_cardnum', '其他监护人身份证号', '请填写其他身份证身份证号'),
        guardianPhoneField,
      ],
      reviewPlaces: urbanReviewPlaces,
    }),
}

/** Registration form for children who start primary school outside the urban part of the district. */
export const ruralPrimarySchoolForm: RegistrationFormConfig = {
  welcomeMessage:
    '家长朋友，欢迎你使用Ilvaro区2021年小学新生信息采集系统。请你根据户口本、房产证等如实填报相关内容，本系统将自动为你保存申报信息，谢谢！',
  resultType: 2,
  send: (values) => sendAutumnRegistration(2, values),
  createSteps: (form) =>
    createPrimarySchoolFormSteps(form, {
      registeredPlaceFields: [
        createTextField('student_province', '省市'),
        createTextField('student_city', '区县'),
        createTextField('student_street', '街镇', '请选择学生户籍街镇'),
      ],
      firstHouseholdYear: 2015,
      otherGuardianFields: [
        guardianNameField,
        guardianPhoneField,
        createChoiceField('other_relation', '其他监护人与学生关系', ['祖父母', '外祖父母', '其他亲属']),
      ],
      reviewPlaces: districtOffices.toReversed(),
    }),
}
