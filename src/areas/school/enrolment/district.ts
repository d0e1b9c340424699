/*
 * Schools, places, years and age limits that the school district has set for the year 2021.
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

/** Places where the documents of new students at urban schools are reviewed. The fifth school has a second campus. */
export const urbanReviewPlaces = [
  ...urbanPrimarySchools.slice(0, 5),
  '城西小学（新校区）',
  ...urbanPrimarySchools.slice(5),
]

/** Offices of the school district, where the documents for all other registrations are reviewed. */
export const districtOffices = ['Ilvaro泉教管中心', 'Ilvaro城教管中心']

export const urbanSubdistricts = ['Ilvaro泉街道', 'Ilvaro城街道']

const createNumberRange = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** Returns grade names such as "小学2015级", which is the grade that started primary school (小学) in 2015. */
const createGradeNames = (schoolKind: string, firstYear: number, lastYear: number) =>
  createNumberRange(firstYear, lastYear).map((year) => `${schoolKind}${year}级`)

/** Grades whose students can change schools in spring. */
export const springTransferGrades = [...createGradeNames('小学', 2015, 2020), ...createGradeNames('初中', 2018, 2020)]

/** Grades whose students can change schools in autumn. */
export const autumnTransferGrades = [...createGradeNames('小学', 2015, 2020), ...createGradeNames('初中', 2019, 2021)]

/** Returns one choice for each number. A choice shows the number with its unit, such as "5月", but stores only "5". */
const createNumberChoices = (numbers: number[], unit: string) =>
  numbers.map((number) => ({ text: `${number}${unit}`, value: String(number) }))

export const createRegistrationYearChoices = (firstYear: number) =>
  createNumberChoices(createNumberRange(firstYear, 2021), '年')
export const monthChoices = createNumberChoices(createNumberRange(1, 12), '月')

/** Children born after this day are too young to apply for a primary school. */
export const latestBirthdayToApply = new Date(2014, 8, 1)

/** Whether a child is old enough to apply for a primary school. `birthday` is a date such as "2014-08-15", or empty. */
export function isOldEnoughToApply(birthday: string) {
  const isTooYoung = new Date(birthday.replaceAll('-', '/')) > latestBirthdayToApply
  return !isTooYoung
}

/**
 * Whether a child is old enough for the district's registration forms. Their age limit differs from the one for school
 * applications. `birthday` is a date such as "20150831".
 */
export const isOldEnoughToRegister = (birthday: string) => Number(birthday) < 20150901
