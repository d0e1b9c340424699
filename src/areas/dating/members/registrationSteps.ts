import { chunk } from '@/common/chunk'
import type { DatingMember } from '@/records/dating'

interface RegistrationStep {
  title: string
  /** Profile field that the user has to fill in before the next step. */
  name?: keyof DatingMember
  /** Shown if the user tries to continue with an empty field. */
  missingMessage?: string
}

/** The steps of the registration form for new dating members. */
export const registrationSteps: readonly RegistrationStep[] = [
  { title: '完善资料' },
  { title: '你的姓名', name: 'love_name', missingMessage: '请填写姓名' },
  { title: '你的工作地区', name: 'love_address', missingMessage: '请选择地区' },
  { title: '你是哪一年出生的', name: 'love_age', missingMessage: '请选择年龄' },
  { title: '你的身高', name: 'love_height', missingMessage: '请填写身高' },
  { title: '你的学历', name: 'love_study', missingMessage: '请选择学历' },
  { title: '你的婚姻状况', name: 'love_marry', missingMessage: '请选择婚姻状况' },
  { title: '身份认证' },
]

/** Returns the birth years of people aged 18 to 80 in groups of ten, with titles such as "90后" (born in the 1990s). */
export function getBirthYearGroups(currentYear = new Date().getFullYear()) {
  const firstYear = currentYear - 80
  const lastYear = currentYear - 18
  const birthYears = Array.from({ length: lastYear - firstYear + 1 }, (_, index) => firstYear + index)
  return chunk(birthYears, 10).map((years) => {
    // Name each group after the decade of its ninth year. The last group has only three years, so use its first year.
    const titleYear = years[8] ?? years[0]
    const decadeDigit = String(titleYear)[2]
    return { title: `${decadeDigit}0后`, years }
  })
}
