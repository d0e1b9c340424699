import type { DatingMember } from '@/records/dating'
import { push } from '@/runtime'
import { formatMemberAddress, getAgeFromBirthYear, getMaritalStatusLabel, getSexLabel } from '../memberLabels'

/** Opens the page that edits one profile field. `flag` is the index of the field in `profileFields`. */
const openProfileField = (flag: number) => push('pages/userModule/dating/informationDetail', { flag })

/** Returns menu rows with the user's profile. A tap on a row lets the user edit the value. */
export function getProfileRows(profile: DatingMember) {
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
  return rows.map(([title, value, flag]) => ({ title, value, onClick: () => openProfileField(flag) }))
}
