import type { DatingMember } from '@/records/dating'
import { push } from '@/runtime'
import { formatMemberAddress, getAgeFromBirthYear, getMaritalStatusLabel, getSexLabel } from '../memberLabels'

/** Opens the page for editing one of the `profileFields`. The page expects the field's index in `flag`. */
const openProfileFieldEditor = (fieldIndex: number) =>
  push('pages/userModule/dating/informationDetail', { flag: fieldIndex })

/** Returns menu rows for the user's profile. A tap on a row opens the page for editing its value. */
export function getProfileRows(profile: DatingMember) {
  // The last item of each row is the field's index in `profileFields`.
  const rows = [
    ['姓名', profile.love_name, 17],
    ['性别', getSexLabel(profile), 2],
    ['年龄', getAgeFromBirthYear(profile.love_age), 0],
    ['婚姻状况', getMaritalStatusLabel(profile), 11],
    ['身高', profile.love_height, 7],
    ['体重', profile.love_weight, 22],
    ['学历', profile.love_study, 8],
    ['地区', formatMemberAddress(profile), 1],
    ['电话', profile.love_phone, 3],
    ['职业', profile.love_occupation, 4],
    ['生肖', profile.love_zodiac, 5],
    ['星座', profile.love_constellation, 6],
  ] as const
  return rows.map(([title, value, fieldIndex]) => ({
    title,
    value,
    onClick: () => openProfileFieldEditor(fieldIndex),
  }))
}
