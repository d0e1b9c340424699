/*
 * Builds the sample data for recruitment: a two-level tree of job types, the companies that hire,
 * and their job postings. The three are linked only by numbers: a posting names its company in
 * `companyId` and its job type in `position_id`, and nothing here checks that the targets exist.
 * Job type IDs follow from list positions, whereas the IDs of companies and postings are written
 * out. The factory functions spread `details` last, so a sample states only what differs from the
 * defaults, and an override wins over a derived value.
 */
import type { Company, JobPosting, JobType } from '../../src/areas/jobs/recruitment/jobPostings.ts'
import { JobPostingState, JobPostingStatus } from '../../src/areas/jobs/recruitment/recruitmentCodes.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'

/**
 * The order of both levels determines the IDs, so append new entries at the end. 送货员 is the second
 * job type of the third category and gets ID 302, which postings 7202 and 7213 and a sample résumé
 * use. Inserting a category before 仓储物流 would silently turn their job into another one.
 */
const jobTypeNames: [category: string, jobTypes: string[]][] = [
  ['门店', ['店长', '营业员', '收银员', '理货员']],
  ['餐饮', ['厨师', '早点师傅', '服务员']],
  ['仓储物流', ['仓库管理员', '送货员', '货车司机']],
  ['工厂', ['木工', '油漆工', '质检员']],
  ['农牧', ['养殖员', '兽医助理']],
  ['办公', ['会计', '文员', '人事专员']],
]

/** Creates a category of job types. The job types in category 2, for example, get the IDs 201, 202 and so on. */
function createJobTypeCategory(name: string, childNames: string[], categoryId: number): JobType {
  // The IDs stay unique only while a category has fewer than 100 job types. In category 2, the
  // 101st would get 2 * 100 + 100 + 1 = 301, which is already the first job type of category 3.
  const children = childNames.map((childName, index) => ({ id: categoryId * 100 + index + 1, name: childName }))
  return { id: categoryId, name, children }
}

/**
 * Category IDs start at 1, not 0, so that 门店 gets 1 and its job types start at 101.
 */
export const jobTypeCategories = jobTypeNames.map(([category, jobTypes], index) =>
  createJobTypeCategory(category, jobTypes, index + 1),
)

/**
 * Finds a job type on the lower level only: 302 gives 送货员, but the category ID 3 gives undefined.
 * Callers must handle undefined, as the sample résumés do by storing null instead.
 */
export function findJobTypeById(id: unknown) {
  // `children` is optional in `JobType`, so the fallback is needed for the types, although
  // `createJobTypeCategory` sets it for each category.
  const jobTypes = jobTypeCategories.flatMap(({ children }) => children ?? [])
  // The conversion lets an ID that arrives as text match, so '302' works like 302. Text that isn't
  // a number becomes NaN, which equals nothing, so the result is undefined.
  return jobTypes.find((jobType) => jobType.id === Number(id))
}

/** Values of `reviewStatus` in a company profile. */
export const underReview = 1
/**
 * Default for sample companies. A sample that should have another status must set it in `details`.
 */
export const approved = 2
export const rejected = 3

export interface StoredCompany extends Company {
  /**
   * Referenced by `companyId` in job postings, so changing it here means changing it there too.
   */
  id: number
  /** ID of the user who recruits for the company, or 0 if the recruiter doesn't use the app. */
  recruiterId: number
  /**
   * One of `underReview`, `approved` and `rejected`.
   */
  reviewStatus: number
  /** Changes that are waiting for the operator's review. Until the review, other users see the previous profile. */
  pendingChanges?: Company
}

/** Creates a sample company with an approved profile. `details` overrides the default values. */
const createSampleCompany = (
  id: number,
  recruiterId: number,
  name: string,
  [scale, industry, contacts, phone]: [sizeCode: number, industry: string, contactPerson: string, phone: string],
  img: string,
  introduce: string,
  details: Partial<StoredCompany> = {},
): StoredCompany => ({
  id,
  recruiterId,
  name,
  scale,
  industry,
  contacts,
  phone,
  introduce,
  img,
  url: '',
  legal_person: contacts,
  establish_time: '2016年5月',
  registered_capital: '50万元',
  business_license_img: getPicturePath('scroll', 'amber'),
  reviewStatus: approved,
  ...details,
})
/**
 * `img` can hold several pictures as one comma-separated string, as in company 701, which has
 * three. The legal representative defaults to the contact person; company 703 overrides this
 * because the two differ. Company 702 is the one sample still under review, and it has no job
 * postings below.
 */
export const companies = table('recruitCompanies', (): StoredCompany[] => [
  createSampleCompany(
    701,
    102,
    '老槐树粮油铺',
    [1, '粮油零售', '周德海', '13800000002'],
    [
      getPicturePath('ear-of-corn', 'amber'),
      getPicturePath('convenience-store', 'sand'),
      getPicturePath('cooked-rice', 'red'),
    ].join(','),
    '三代人卖米，现碾现装。店里八个人，包一顿午饭，逢年过节发米发油。',
    { establish_time: '1998年', registered_capital: '30万元', url: 'https://example.com/laohuaishu' },
  ),
  createSampleCompany(
    702,
    110,
    '万家大超市',
    [3, '商超', '万国兴', '13800000010'],
    getPicturePath('convenience-store', 'blue'),
    '两层楼，米面油肉一趟买齐。',
    { reviewStatus: underReview },
  ),
  createSampleCompany(
    703,
    0,
    '桑溪木门厂',
    [4, '木门制造', '沈主任', '13900000071'],
    getPicturePath('factory', 'blue'),
    '做了十八年实木门，车间有中央除尘，老师傅带徒弟。',
    { legal_person: '沈国梁', establish_time: '2008年3月12日', registered_capital: '800万元' },
  ),
  createSampleCompany(
    704,
    0,
    '青禾县物流园',
    [5, '仓储物流', '梁经理', '13900000072'],
    getPicturePath('articulated-lorry', 'teal'),
    '全县的快递和货运都从这里发，一天两班车。',
    { url: 'https://example.com/wuliuyuan' },
  ),
  createSampleCompany(
    705,
    0,
    '石桥孟家牛场',
    [2, '养殖', '孟场长', '13900000073'],
    getPicturePath('ox', 'green'),
    '三百头牛，自家养自家车送。',
    { registered_capital: '200万元' },
  ),
])

export interface StoredJobPosting extends JobPosting {
  id: number
  /**
   * ID of an entry in `companies`.
   */
  companyId: number
  /** ID of the job type. */
  position_id: number
  /** Unix time when the job posting was published, or 0 until the company has paid. */
  publishedAt: number
  /** Unix time when the job posting expires. Free job postings never expire, so they don't have this field. */
  expiresAt?: number
}

/** Creates a sample job posting that job seekers can apply for. `details` overrides the default values. */
const createSampleJobPosting = (
  id: number,
  companyId: number,
  position_id: number,
  [salary_one, salary_two]: [minSalary: number, maxSalary: number],
  [experience, education]: [experienceCode: number, educationCode: number],
  ageInHours: number,
  detail: string,
  details: Partial<StoredJobPosting> = {},
): StoredJobPosting => ({
  id,
  companyId,
  position_id,
  salary_one,
  salary_two,
  experience,
  education,
  detail,
  welfare: '包午饭#节日福利',
  number: 1,
  state: JobPostingState.recruiting,
  status: JobPostingStatus.open,
  address: '重庆市青禾县桑溪镇槐树街-12号',
  longitude: '106.5566',
  latitude: '29.5487',
  publishedAt: hoursAgo(ageInHours),
  ...details,
})
/**
 * Ages count backwards from now, so a larger number is earlier: posting 7203 was published 2000
 * hours ago and expired 1300 hours ago, after 700 hours online. In 7211, the salary range 0 to 0
 * goes with a text saying that pay is agreed in person. `welfare` joins its items with '#', and an
 * empty string means none.
 */
export const jobPostings = table('recruitPositions', (): StoredJobPosting[] => {
  // Address and coordinates belong together, so they are overridden as a group. Spreading this
  // object replaces all three defaults, which would otherwise place the job in 槐树街.
  const logisticsPark = { address: '重庆市青禾县物流园-2号楼一层', longitude: '106.5628', latitude: '29.5301' }
  const factory = { address: '重庆市青禾县石桥镇工业路-8号', longitude: '106.5701', latitude: '29.5312' }
  return [
    createSampleJobPosting(
      7201,
      701,
      101,
      [5000, 7000],
      [2, 2],
      5,
      '管一间店的进货、排班和对账。\n早上七点开门，晚上七点关门，每周休一天。\n会用电子秤和收银机，镇上的人认得你更好。',
      { welfare: '五险一金#包午饭#节日福利', number: 1 },
    ),
    createSampleJobPosting(7202, 701, 302, [4500, 6000], [1, 1], 400, '骑三轮送米送油，一天二十来单。', {
      state: JobPostingState.stopped,
    }),
    createSampleJobPosting(7203, 701, 103, [3000, 3800], [1, 1], 2000, '收银，下午班。', { expiresAt: hoursAgo(1300) }),
    createSampleJobPosting(7204, 701, 601, [4000, 5500], [3, 2], 1200, '记账报税，一周来两天。', {
      status: JobPostingStatus.closed,
    }),
    createSampleJobPosting(7205, 703, 401, [6500, 9500], [3, 1], 20, '做门套和门扇，按件算钱，多劳多得。', {
      ...factory,
      welfare: '五险一金#包吃住#多劳多得',
      number: 6,
    }),
    createSampleJobPosting(7206, 703, 402, [6000, 8000], [2, 1], 30, '木门喷漆，有中央除尘和防护。', {
      ...factory,
      welfare: '五险一金#年度体检',
      number: 2,
    }),
    createSampleJobPosting(7207, 703, 403, [4500, 5500], [1, 2], 52, '出厂前一樘一樘地量尺寸、看漆面。', factory),
    createSampleJobPosting(7208, 704, 301, [4500, 6000], [2, 2], 26, '管两千平米的仓，会用扫码枪。', {
      ...logisticsPark,
      welfare: '五险一金#双休',
      number: 2,
    }),
    createSampleJobPosting(7209, 704, 303, [8000, 11000], [3, 1], 28, '跑县城到各镇，当天来回。需要 B2 驾照。', {
      ...logisticsPark,
      welfare: '五险一金#包午饭#油费报销',
      number: 4,
    }),
    createSampleJobPosting(7210, 704, 602, [3500, 4500], [1, 2], 75, '接电话、录单子，坐办公室。', {
      ...logisticsPark,
      welfare: '双休',
    }),
    createSampleJobPosting(7211, 705, 501, [0, 0], [1, 1], 90, '喂料、清圈、看牛，工钱见面谈。', {
      address: '重庆市青禾县石桥镇五里坡-7组',
      longitude: '106.5742',
      latitude: '29.5274',
      welfare: '包吃住',
      number: 2,
    }),
    createSampleJobPosting(7212, 705, 502, [4000, 5000], [1, 2], 96, '跟着兽医打针、记台账，学得会就行。', {
      address: '重庆市青禾县石桥镇五里坡-7组',
      longitude: '106.5742',
      latitude: '29.5274',
      welfare: '',
    }),
    createSampleJobPosting(7213, 704, 302, [5000, 7500], [1, 1], 110, '送快递，一件一块二，自带三轮车加三百。', {
      ...logisticsPark,
      number: 8,
    }),
  ]
})
