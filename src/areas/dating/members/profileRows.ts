/*
 * Turns a profile into menu rows that show a value and open its editor on a tap. The last item of
 * each row matches a position in `editors`, such as 22 for the weight, so both must change
 * together.
 */
import type { DatingMember } from '@/records/dating'
import { push } from '@/runtime'
import { ageOf, marriageLabel, placeOf, sexLabel } from '../members'

/**
 * Only the number is passed on, not the row's value.
 */
const openEditor = (flag: number) => push('pages/userModule/dating/informationDetail', { flag })

/** What the user has said about himself, each row leading to where he changes it. */
export const profileRows = (me: DatingMember) =>
  (
    [
      ['姓名', me.love_name, 17],
      ['性别', sexLabel(me), 2],
      ['年龄', ageOf(me.love_age), 0],
      ['婚姻状况', marriageLabel(me), 11],
      ['身高', me.love_height, 7],
      ['体重', me.love_weight, 22],
      ['学历', me.love_study, 8],
      ['地区', placeOf(me), 1],
      ['电话', me.love_phone, 3],
      ['职业', me.love_occupation, 4],
      ['生肖', me.love_zodiac, 5],
      ['星座', me.love_constellation, 6],
    ] as const
  ).map(([title, value, flag]) => ({ title, value, onClick: () => openEditor(flag) }))
