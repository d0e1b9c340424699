import type { DatingMember } from '@/records/dating'

/** What the profile is asked for, one thing at a time. */
export const steps: readonly { title: string; name?: keyof DatingMember; ask?: string }[] = [
  { title: '完善资料' },
  { title: '你的姓名', name: 'love_name', ask: '请填写姓名' },
  { title: '你的工作地区', name: 'love_address', ask: '请选择地区' },
  { title: '你是哪一年出生的', name: 'love_age', ask: '请选择年龄' },
  { title: '你的身高', name: 'love_height', ask: '请填写身高' },
  { title: '你的学历', name: 'love_study', ask: '请选择学历' },
  { title: '你的婚姻状况', name: 'love_marry', ask: '请选择婚姻状况' },
  { title: '身份认证' },
]

/** Years in which people of 18 to 80 were born, ten in a row; the row is called after the decade in which most of it lies. */
export function birthYears(year = new Date().getFullYear()) {
  const [first, last] = [year - 80, year - 18]
  return Array.from({ length: 7 }, (_, row) => {
    const from = first + 10 * row
    const years = Array.from({ length: Math.min(10, last - from + 1) }, (_year, at) => from + at)
    const named = row < 6 ? from + 8 : from
    return { title: `${String(named)[2]}0后`, years }
  })
}
