import { splitImagePaths } from '@/actions/images'
import { moderatePicture } from '@/actions/moderatePicture'
import { api, withErrorToast } from '@/api'
import { toText } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { toChoices } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import type SingleFieldForm from '@/components/form/SingleFieldForm.vue'
import type { DatingMember } from '@/records/dating'
import {
  educationLevels,
  getAgeFromBirthYear,
  maritalStatusLabels,
  convertEmptyCodeToZero,
  sexLabels,
  starSigns,
  zodiacAnimals,
} from '../memberLabels'

export interface ProfileField {
  /** Title of the page for editing the field. */
  title: string
  name: keyof DatingMember
  /** The form field, in the format that `useFormFields` expects. */
  field: InstanceType<typeof SingleFieldForm>['$props']['field']
  /** Converts the stored value to the value that the user edits. Only needed if they differ. */
  toInputValue?: (profile: DatingMember) => Numeric
  /** Converts the user's input to the value that the profile stores. Only needed if they differ. */
  toStoredValue?: (input: string, profile: DatingMember) => Numeric | undefined
  /**
   * Returns an error message, or an empty string if the input is valid. Not used while the profile is still a draft.
   */
  getError?: (input: string) => string
  /** Help text below the field. */
  tip?: string
}

/** Uploads a picture and returns its path on the server. If the upload fails, returns false to reject the picture. */
async function uploadProfilePicture(dataUrl: string) {
  const reply = await withErrorToast(() => api.love.upImage({ base: dataUrl }), { loading: true })
  if (!reply) return false
  toast(reply.msg)
  return reply.data
}

function createLongTextField(title: string, name: keyof DatingMember, placeholder?: string): ProfileField {
  return { title, name, field: { label: title, kind: 'textarea', placeholder } }
}

/** Creates a choice field that stores the chosen text itself, such as a star sign. */
function createTextChoiceField(title: string, name: keyof DatingMember, choices: string[]): ProfileField {
  return { title, name, field: { label: title, kind: 'choice', choices } }
}

/** Creates a choice field that stores a numeric code. `labels` contains the text for each code. */
function createCodeChoiceField(
  title: string,
  name: 'love_sex' | 'love_marry',
  labels: Record<number, string>,
): ProfileField {
  return {
    title,
    name,
    field: { label: title, kind: 'choice', choices: toChoices(labels) },
    toInputValue: (profile) => convertEmptyCodeToZero(profile[name]) ?? '',
    // If the member hasn't chosen anything, store no value. An empty string would count as 0, which is one of the
    // choices.
    toStoredValue: (code) => (code === '' ? undefined : Number(code)),
    getError: (code) => (code === '' ? `请选择${title}` : ''),
  }
}

/** Creates a field for a photo of one side of the ID card. `love_ids` contains both photos, separated by "|". */
function createIdCardPhotoField(title: string, label: string, sideIndex: 0 | 1): ProfileField {
  return {
    title,
    name: 'love_ids',
    field: { label, kind: 'picture', asDataUrl: true, beforeAdd: uploadProfilePicture },
    toInputValue: ({ love_ids }) => toText(love_ids).split('|')[sideIndex] ?? '',
    toStoredValue(picturePath, { love_ids }) {
      const sides = toText(love_ids).split('|').slice(0, 2)
      sides[sideIndex] = picturePath
      return sides.join('|')
    },
  }
}

function getAgeError(age: string) {
  if (Number(age) > 80) return '请输入正确的年龄'
  if (Number(age) < 18) return '18岁后再来'
  return ''
}

/** The editable fields of a dating profile. Page URLs contain a field's index in this list, so keep the order. */
export const profileFields: readonly ProfileField[] = [
  {
    title: '年龄',
    name: 'love_age',
    field: { label: '年龄', kind: 'number', placeholder: '18~80' },
    // The user edits the age, but the profile stores the birth year.
    toInputValue: ({ love_age }) => getAgeFromBirthYear(love_age),
    toStoredValue: (age) => (age ? new Date().getFullYear() - Number(age) : ''),
    getError: getAgeError,
  },
  { title: '地区', name: 'love_address', field: { label: '地区', kind: 'region', separator: ' ' } },
  createCodeChoiceField('性别', 'love_sex', sexLabels),
  { title: '联系方式', name: 'love_phone', field: { label: '联系方式', kind: 'phone' } },
  { title: '职业', name: 'love_occupation', field: { label: '职业' } },
  createTextChoiceField('生肖', 'love_zodiac', zodiacAnimals),
  createTextChoiceField('星座', 'love_constellation', starSigns),
  { title: '身高', name: 'love_height', field: { label: '身高', kind: 'number', unit: 'cm' } },
  createTextChoiceField('学历', 'love_study', educationLevels),
  createLongTextField('我的优点', 'love_merit', '你的优点:'),
  createLongTextField('我的缺点', 'love_defect', '你的缺点:'),
  createCodeChoiceField('婚姻状况', 'love_marry', maritalStatusLabels),
  createLongTextField('择偶标准', 'love_standard', '择偶标准:'),
  createLongTextField('最喜欢的书', 'love_books'),
  createLongTextField('最喜欢的电影', 'love_movie'),
  createLongTextField('最喜欢的运动', 'love_sport'),
  { title: '业余爱好', name: 'love_hobby', field: { label: '业余爱好', kind: 'textarea', maxLength: 140 } },
  { title: '真实姓名', name: 'love_name', field: { label: '姓名', placeholder: '请填写(不多于6个字)', maxLength: 6 } },
  { title: '身份证号码', name: 'love_numbers', field: { label: '身份证号码', kind: 'idCard' } },
  createIdCardPhotoField('身份证人面像', '身份证正面', 0),
  createIdCardPhotoField('身份证国徽像', '身份证反面', 1),
  {
    title: '生活照',
    name: 'love_img',
    field: { kind: 'pictures', maxCount: 9, asDataUrl: true, beforeAdd: uploadProfilePicture },
    getError: (paths) => (splitImagePaths(paths).length < 3 ? '最少3张照片' : ''),
    tip: '*请上传3张以上真实生活照（可修改）',
  },
  { title: '体重', name: 'love_weight', field: { label: '体重', kind: 'number', unit: 'kg' } },
  { title: '头像', name: 'love_topimg', field: { label: '头像', kind: 'picture', beforeAdd: moderatePicture } },
]
