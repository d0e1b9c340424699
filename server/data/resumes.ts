/*
 * Provides sample résumés and the applications that send them to companies. An application stores
 * no résumé, only the applicant's ID, which has to match a `personId` here, and the ID of a job
 * posting from the recruiters' data. Résumés are built from a few positional values; contact
 * details and the salary text are derived from these unless `details` replaces them. The desired
 * job is looked up when a résumé is created and embedded as an object, so it depends on the
 * numbering of the job types.
 */
import { ApplicationStatus } from '../../src/areas/jobs/recruitment/jobApplications.ts'
import type { Applicant, ResumeEntry, ResumeLists } from '../../src/areas/jobs/recruitment/resume.ts'
import { getAvatarPath } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'
import { findJobTypeById } from './recruiters.ts'

/**
 * Joins the applicant's personal data and the lists of jobs, schools, projects, training and
 * certificates in one record. There is no separate résumé ID: `personId` identifies the record, so
 * each person should have one résumé at most.
 */
export interface StoredResume extends Applicant, ResumeLists {
  /** ID of the applicant. Applicants with an ID above 9000 don't use the app. */
  personId: number
}

/** Gives the entries of a sample résumé the IDs 1, 2 and so on. */
const createSampleResumeEntries = (...entries: ResumeEntry[]) =>
  entries.map((entry, index) => ({ id: index + 1, ...entry }))

/** Creates a sample résumé without previous jobs or schools. Pass these lists in `details`. */
const createSampleResume = (
  personId: number,
  name: string,
  img: string,
  [age, sex, education, working_time]: [age: number, sexCode: number, educationCode: number, yearsOfWork: string],
  [salary_one, salary_two]: [minSalary: number, maxSalary: number],
  jobTypeId: number,
  details: Partial<StoredResume> = {},
): StoredResume => ({
  personId,
  name,
  img,
  age,
  sex,
  education,
  working_time,
  salary_one,
  salary_two,
  address: '青禾县',
  phone: `139000${String(personId).padStart(5, '0')}`,
  email: `jianli${personId}@example.com`,
  city: '青禾县',
  industry: '',
  position: findJobTypeById(jobTypeId) ?? null,
  salary: `${salary_one}-${salary_two}`,
  ...details,
})
export const resumes = table('resumes', (): StoredResume[] => [
  createSampleResume(101, '林小满', getAvatarPath('woman-light', 'pink'), [27, 2, 3, '4'], [5000, 7000], 101, {
    phone: '13800000001',
    email: 'lin.xiaoman@example.com',
    industry: '零售',
    workExperience: createSampleResumeEntries(
      {
        company_name: '春芽水果店',
        position: '副店长',
        start_time: '2024-03',
        end_time: '2026-10',
        industry: '零售',
        salary: '4800',
        content: '管三个人的班，进货、盘点都做。\n店里的损耗从一成降到百分之六。',
      },
      {
        company_name: '万家大超市',
        position: '收银员',
        start_time: '2022-07',
        end_time: '2024-02',
        industry: '商超',
        salary: '3200',
        content: '收银、理货，逢年过节带新人。',
      },
    ),
    educationExperience: createSampleResumeEntries({
      name: '重庆工商大学',
      education: 3,
      major: '市场营销',
      start_time: '2018-09',
      end_time: '2022-06',
      content: '大三在学校超市做过一年店长。',
    }),
    projectExperience: createSampleResumeEntries({
      name: '水果店线上接龙',
      position: '负责人',
      start_time: '2025-05',
      end_time: '2025-09',
      content: '带着两个小区的邻居接龙订水果，一天六十单。',
    }),
    trainExperience: createSampleResumeEntries({
      name: '青禾县就业中心',
      start_time: '2025-11',
      end_time: '2025-12',
      content: '门店管理',
    }),
    certificate: createSampleResumeEntries({ name: '食品安全管理员', time: '2025年12月' }),
  }),
  createSampleResume(104, '赵大勇', getAvatarPath('man-light', 'blue'), [38, 1, 2, '15'], [6000, 8000], 302, {
    phone: '13800000004',
    workExperience: createSampleResumeEntries({
      company_name: '青禾县物流园',
      position: '货车司机',
      start_time: '2011-04',
      end_time: '2026-09',
      industry: '物流',
      salary: '7500',
      content: '跑县城到各镇，没出过事故。',
    }),
    educationExperience: createSampleResumeEntries({
      name: '青禾职业技术学院',
      education: 2,
      major: '汽车维修',
      start_time: '2007-09',
      end_time: '2010-06',
      content: '学校运输队的修车工，边修边学开车。',
    }),
    certificate: createSampleResumeEntries({ name: '道路货运从业资格证', time: '2012年5月' }),
  }),
  createSampleResume(9001, '秦素芬', getAvatarPath('woman-cook-light', 'amber'), [45, 2, 1, '20'], [5500, 6500], 201, {
    workExperience: createSampleResumeEntries({
      company_name: '桑溪镇中学食堂',
      position: '厨师',
      start_time: '2006-02',
      end_time: '2026-07',
      industry: '餐饮',
      salary: '5200',
      content: '一顿饭做六百人的。',
    }),
  }),
  createSampleResume(9002, '许春禾', getAvatarPath('student-light', 'violet'), [22, 1, 2, '应届'], [3500, 4500], 103, {
    educationExperience: createSampleResumeEntries({
      name: '重庆商务职业学院',
      education: 2,
      major: '会计',
      start_time: '2023-09',
      end_time: '2026-06',
      content: '拿过两次奖学金。',
    }),
  }),
  createSampleResume(
    119,
    '阿卜杜拉·买买提',
    getAvatarPath('man-cook-light', 'amber'),
    [33, 1, 3, '9.5'],
    [6500, 8500],
    101,
  ),
  createSampleResume(
    9004,
    '邱月华',
    getAvatarPath('woman-office-worker-light', 'teal'),
    [29, 2, 2, '6'],
    [4500, 5500],
    102,
  ),
])

/** An application for a job. It lets the company read the applicant's résumé. */
export interface StoredJobApplication {
  /**
   * Assigned from the row's position in the sample list, starting at 7401.
   */
  id: number
  /**
   * The `personId` of a résumé, which is also the user ID if the applicant uses the app.
   */
  applicantId: number
  /**
   * ID of a job posting, such as 7201. The company follows from the posting's `companyId` and
   * isn't stored here.
   */
  jobPostingId: number
  /** One of the `ApplicationStatus` codes. */
  status: number
  /** Whether the company has read the résumé. */
  isRead: boolean
  /** Unix time when the applicant sent the résumé. */
  submittedAt: number
}

/**
 * Short names keep the rows below readable while the numbers still come from the app's own codes.
 */
const { submitted, unsuitable, invited, interviewed } = ApplicationStatus

/**
 * Each row holds the applicant, the job posting, the status, whether the résumé was read, and the
 * age in hours. The age must be smaller than that of the posting, or the application would precede
 * it: posting 7201 is 5 hours old, and its applications are 2 to 4.5 hours old. Rows with a status
 * other than `submitted` are marked as read. IDs follow the order, from 7401 to 7410, so append
 * new rows at the end.
 */
export const jobApplications = table('resumeDeliveries', (): StoredJobApplication[] =>
  (
    [
      [104, 7201, submitted, false, 2],
      [9002, 7201, submitted, false, 4],
      [9001, 7201, submitted, true, 4.5],
      [9004, 7202, unsuitable, true, 380],
      [119, 7201, invited, true, 3],
      [9004, 7203, interviewed, true, 1700],
      [101, 7207, submitted, false, 6],
      [101, 7208, invited, true, 22],
      [101, 7210, unsuitable, true, 70],
      [101, 7212, interviewed, true, 90],
    ] as const
  ).map(([applicantId, jobPostingId, status, isRead, ageInHours], index) => ({
    id: 7401 + index,
    applicantId,
    jobPostingId,
    status,
    isRead,
    submittedAt: hoursAgo(ageInHours),
  })),
)
