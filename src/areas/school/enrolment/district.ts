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

/** Places where parents show their documents if their child starts at an urban school. The fifth school has two campuses. */
export const urbanReviewPlaces = [
  ...urbanPrimarySchools.slice(0, 5),
  '城西小学（新校区）',
  ...urbanPrimarySchools.slice(5),
]

/** Offices of the school district where all other parents show their documents. */
export const districtOffices = ['Ilvaro泉教管中心', 'Ilvaro城教管中心']

export const urbanSubdistricts = ['Ilvaro泉街道', 'Ilvaro城街道']

const createNumberRange = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** Returns the names of grades, which consist of the kind of school and the year in which the students started there. */
const createGradeNames = (schoolKind: string, firstYear: number, lastYear: number) =>
  createNumberRange(firstYear, lastYear).map((year) => `${schoolKind}${year}级`)

/** Grades whose students can change schools in spring. */
export const springTransferGrades = [...createGradeNames('小学', 2015, 2020), ...createGradeNames('初中', 2018, 2020)]

/** Grades whose students can change schools in autumn. */
export const autumnTransferGrades = [...createGradeNames('小学', 2015, 2020), ...createGradeNames('初中', 2019, 2021)]

/** Returns choices that show each number with its unit, such as "5月". The form stores only the number. */
const createNumberChoices = (numbers: number[], unit: string) =>
  numbers.map((number) => ({ text: `${number}${unit}`, value: String(number) }))

export const createYearChoices = (firstYear: number) => createNumberChoices(createNumberRange(firstYear, 2021), '年')
export const monthChoices = createNumberChoices(createNumberRange(1, 12), '月')

/** Children born after this day are too young for an application to a primary school. */
export const latestBirthdayToApply = new Date(2014, 8, 1)

/** Whether a child born on a day such as "2014-08-15" is old enough for an application. True if the day is missing. */
export function isOldEnoughToApply(birthday: string) {
  const isTooYoung = new Date(birthday.replaceAll('-', '/')) > latestBirthdayToApply
  return !isTooYoung
}

/**
 * Whether a child is old enough for the registration forms, whose age limit differs from that for applications. The
 * birthday is written as in the number of an identity card, such as "20150831".
 */
export const isOldEnoughToRegister = (birthday: string) => Number(birthday) < 20150901
