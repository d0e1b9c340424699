/*
 * What the district's education offices have laid down for the year 2021: schools, places, years and limits.
 */

/** Primary schools of the town. */
export const primarySchools = [
  '实验小学',
  '城北小学',
  '城南小学',
  '城东小学',
  '城西小学',
  '泉水小学',
  '河边小学',
  '南门小学',
  '文昌小学',
]

/** Where new pupils of the town show their papers; the fifth school has two campuses. */
export const townPlaces = [...primarySchools.slice(0, 5), '城西小学（新校区）', ...primarySchools.slice(5)]

export const centres = ['Ilvaro泉教管中心', 'Ilvaro城教管中心']
export const streets = ['Ilvaro泉街道', 'Ilvaro城街道']

const years = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)
const grades = (school: string, from: number, to: number) => years(from, to).map((year) => `${school}${year}级`)
export const gradesInSpring = [...grades('小学', 2015, 2020), ...grades('初中', 2018, 2020)]
export const gradesInAutumn = [...grades('小学', 2015, 2020), ...grades('初中', 2019, 2021)]

/** The form keeps the bare figure. */
const counted = (figures: number[], unit: string) =>
  figures.map((figure) => ({ text: `${figure}${unit}`, value: String(figure) }))
export const registeredSince = (first: number) => counted(years(first, 2021), '年')
export const months = counted(years(1, 12), '月')

/** Whoever is born later is too young for primary school. */
export const lastBirthday = new Date(2014, 8, 1)
export const bornInTime = (birthday: string) => !(new Date(birthday.replaceAll('-', '/')) > lastBirthday)

/** The forms in `collection.ts` have a limit of their own. They read the birthday from the identity card: 20150831. */
export const isOfSchoolAge = (birthday: string) => Number(birthday) < 20150901
