import { toText } from '@/common/coerce'
import { formatAddress } from '@/common/formatAddress'
import { getCodeLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import type { DatingMember } from '@/records/dating'

export const sexLabels = { 0: '男', 1: '女' }
export const maritalStatusLabels = { 0: '未婚', 1: '离异', 2: '丧偶' }
export const educationLevels = ['高中以下', '大专', '本科', '硕士', '博士']
export const zodiacAnimals = ['鼠', '牛', '虎', '兔', '蛇', '龙', '马', '羊', '猴', '鸡', '狗', '猪']
export const starSigns = [
  '水瓶座',
  '双鱼座',
  '白羊座',
  '金牛座',
  '双子座',
  '巨蟹座',
  '狮子座',
  '处女座',
  '天枰座',
  '天蝎座',
  '射手座',
  '摩羯座',
]

/** Placeholder for members without a photo. */
export const defaultMemberPhoto = '/static/image/userModule/dating/default.png'

/** Restores the code 0, which the server sometimes sends as an empty string. */
export const convertEmptyCodeToZero = (code: Numeric | undefined) => (code === '' ? 0 : code)

export const getSexLabel = ({ love_sex }: DatingMember) => getCodeLabel(sexLabels, convertEmptyCodeToZero(love_sex))

export const getMaritalStatusLabel = ({ love_marry }: DatingMember) =>
  getCodeLabel(maritalStatusLabels, convertEmptyCodeToZero(love_marry))

/** Returns the age that a person reaches this year, or an empty string if the birth year is unknown. */
export function getAgeFromBirthYear(birthYear: Numeric | undefined) {
  const year = Number(birthYear)
  return year ? new Date().getFullYear() - year : ''
}

/** Formats a member's address for display. The server separates province, city and district with spaces. */
export function formatMemberAddress({ love_address }: DatingMember) {
  const regions = toText(love_address).split(' ')
  return formatAddress(...regions)
}
