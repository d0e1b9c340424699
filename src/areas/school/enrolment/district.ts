import { parseLocalTime } from '@/common/time'

/*
 * The school district's rules for school admissions in 2021: schools, review places, grades and age limits.
 */

/** Primary schools in the urban part of the district. */
export const urbanPrimarySchools = [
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

/** Places where urban schools review the documents of new students: each school, and the new campus of 城西小学. */
export const urbanReviewPlaces = [
  ...urbanPrimarySchools.slice(0, 5),
  '城西小学（新校区）',
  ...urbanPrimarySchools.slice(5),
]

/** The school district's offices, which review documents for transfers and for new students at rural schools. */
export const districtOffices = ['Ilvaro泉教管中心', 'Ilvaro城教管中心']

export const urbanSubdistricts = ['Ilvaro泉街道', 'Ilvaro城街道']

const createNumberRange = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** Returns grade names such as "小学2015级", the grade that started primary school (小学) in 2015. */
const createGradeNames = (schoolLevel: string, firstYear: number, lastYear: number) =>
  createNumberRange(firstYear, lastYear).map((year) => `${schoolLevel}${year}级`)

/** Grades whose students can change schools in spring. */
export const springTransferGrades = [...createGradeNames('小学', 2015, 2020), ...createGradeNames('初中', 2018, 2020)]

/** Grades whose students can change schools in autumn. */
export const autumnTransferGrades = [...createGradeNames('小学', 2015, 2020), ...createGradeNames('初中', 2019, 2021)]

/** Returns choices that show a number with its unit, such as "5月", but store only the number. */
const createNumberChoices = (numbers: number[], unit: string) =>
  numbers.map((number) => ({ text: `${number}${unit}`, value: String(number) }))

/** Creates the choices for the year of a child's household registration (户口), from `firstYear` to 2021. */
export const createHouseholdRegistrationYearChoices = (firstYear: number) =>
  createNumberChoices(createNumberRange(firstYear, 2021), '年')
export const monthChoices = createNumberChoices(createNumberRange(1, 12), '月')

/** 1 September 2014. Children born later are too young to start primary school. */
export const latestBirthdayToApply = new Date(2014, 8, 1)

/** Whether a child is old enough to start primary school. `birthday` is a date such as "2014-08-15". */
export function isOldEnoughForSchoolApplication(birthday: string) {
  const birthdayDate = parseLocalTime(birthday)
  // Accept a missing or invalid birthday, because the server checks it.
  if (Number.isNaN(birthdayDate.getTime())) return true
  return birthdayDate <= latestBirthdayToApply
}

/**
 * Whether a child is old enough for the registration forms, which accept younger children than school applications.
 * `birthday` is a date such as "20150831".
 */
export function isOldEnoughForSchoolRegistration(birthday: string) {
  const cutoffDate = 20150901
  return Number(birthday) < cutoffDate
}
