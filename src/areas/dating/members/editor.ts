/*
 * Describes how each entry of a dating profile is edited: its form field, the conversions between
 * record and field, and the check of the input. `read` fills the field from the record, and
 * `write` turns the input into what is kept. Where either is absent, the value is the same on both
 * sides. Entries are looked up by their position in `editors`, so inserting or moving one shifts
 * the numbers that the checklist and the profile rows rely on.
 */
import { splitImages } from '@/actions/images'
import { moderatePicture } from '@/actions/moderatePicture'
import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { toChoices } from '@/common/labels'
import type SingleFieldForm from '@/components/form/SingleFieldForm.vue'
import type { DatingMember } from '@/records/dating'
import { ageOf, constellations, educations, marriages, sexes, zodiacSigns } from '../members'

export interface Editor {
  title: string
  name: keyof DatingMember
  field: InstanceType<typeof SingleFieldForm>['$props']['field']
  /** What stands in the field, and what is kept of it, where that isn't the same. */
  read?: (me: DatingMember) => Numeric
  /**
   * Gets the current record too, because an entry may fill just a part of a stored value, as each
   * side of the identity card does.
   */
  write?: (value: string, me: DatingMember) => Numeric
  /** What is wrong with it; only asked once the profile has been sent. */
  fault?: (value: string) => string
  tip?: string
}

/**
 * A function rather than a constant, so that the year is read anew at each conversion, even if the
 * app stays open over New Year.
 */
const year = () => new Date().getFullYear()
/**
 * Runs as `beforeAdd` of the picture fields. The result is the `data` of the server's reply, or
 * the falsy reply itself if there is none.
 */
async function storePicture(base: string) {
  const reply = await withErrorToast(() => api.love.upImage({ base }), { loading: true })
  if (reply) toast(reply.msg)
  return reply && reply.data
}

const words = (title: string, name: keyof DatingMember, hint?: string): Editor => ({
  title,
  name,
  field: { label: title, kind: 'textarea', placeholder: hint },
})
/**
 * The record holds the chosen text itself, so no conversion is needed, unlike in `code`.
 */
const choice = (title: string, name: keyof DatingMember, choices: string[]): Editor => ({
  title,
  name,
  field: { label: title, kind: 'choice', choices },
})
const code = (title: string, name: 'love_sex' | 'love_marry', table: Record<number, string>): Editor => ({
  title,
  name,
  field: { label: title, kind: 'choice', choices: toChoices(table) },
  // An empty text reads as code 0, but a value that is absent reads as ''. `??` keeps a stored 0,
  // which `||` would turn into ''.
  read: (me) => (me[name] === '' ? 0 : (me[name] ?? '')),
  write: Number,
})
/** Both sides of the identity card lie in one field. */
const cardSide = (title: string, label: string, side: 0 | 1): Editor => ({
  title,
  name: 'love_ids',
  field: { label, kind: 'picture', asDataUrl: true, beforeAdd: storePicture },
  read: ({ love_ids }) => toText(love_ids).split('|')[side] ?? '',
  // Replaces one side and keeps the other. With '/front|/old' stored, writing '/back' as side 1
  // gives '/front|/back'; with nothing stored it gives '|/back', so the back never slips into the
  // place of the front.
  write(path, { love_ids }) {
    const sides = toText(love_ids).split('|').slice(0, 2)
    sides[side] = path
    return Array.from(sides, (one) => one ?? '').join('|')
  },
})

/** One's profile, field by field, by the numbers under which pages open them. */
export const editors: readonly Editor[] = [
  {
    title: '年龄',
    name: 'love_age',
    field: { label: '年龄', kind: 'number', placeholder: '18~80' },
    read: (me) => ageOf(me.love_age),
    // The record holds the year of birth: 30 typed in 2026 is kept as 1996. An empty input must
    // stay empty, since `Number('')` is 0 and would be kept as the current year.
    write: (age) => (age ? year() - Number(age) : ''),
    // 18 and 80 themselves are accepted. An empty input counts as 0 and so gets the message for
    // being too young.
    fault: (age) => (Number(age) > 80 ? '请输入正确的年龄' : Number(age) < 18 ? '18岁后再来' : ''),
  },
  { title: '地区', name: 'love_address', field: { label: '地区', kind: 'region', separator: ' ' } },
  code('性别', 'love_sex', sexes),
  { title: '联系方式', name: 'love_phone', field: { label: '联系方式', kind: 'phone' } },
  { title: '职业', name: 'love_occupation', field: { label: '职业' } },
  choice('生肖', 'love_zodiac', zodiacSigns),
  choice('星座', 'love_constellation', constellations),
  { title: '身高', name: 'love_height', field: { label: '身高', kind: 'number', unit: 'cm' } },
  choice('学历', 'love_study', educations),
  words('我的优点', 'love_merit', '你的优点:'),
  words('我的缺点', 'love_defect', '你的缺点:'),
  code('婚姻状况', 'love_marry', marriages),
  words('择偶标准', 'love_standard', '择偶标准:'),
  words('最喜欢的书', 'love_books'),
  words('最喜欢的电影', 'love_movie'),
  words('最喜欢的运动', 'love_sport'),
  { title: '业余爱好', name: 'love_hobby', field: { label: '业余爱好', kind: 'textarea', maxLength: 140 } },
  { title: '真实姓名', name: 'love_name', field: { label: '姓名', placeholder: '请填写(不多于6个字)', maxLength: 6 } },
  { title: '身份证号码', name: 'love_numbers', field: { label: '身份证号码' } },
  cardSide('身份证人面像', '身份证正面', 0),
  cardSide('身份证国徽像', '身份证反面', 1),
  {
    title: '生活照',
    name: 'love_img',
    field: { kind: 'pictures', maxCount: 9, asDataUrl: true, beforeAdd: storePicture },
    // The same minimum stands in the checklist's `faultOf` for this entry, so change both
    // together.
    fault: (paths) => (splitImages(paths).length < 3 ? '最少3张照片' : ''),
    tip: '*请上传3张以上真实生活照（可修改）',
  },
  { title: '体重', name: 'love_weight', field: { label: '体重', kind: 'number', unit: 'kg' } },
  { title: '头像', name: 'love_topimg', field: { label: '头像', kind: 'picture', beforeAdd: moderatePicture } },
]
