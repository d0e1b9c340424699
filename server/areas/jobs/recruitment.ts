/*
 * Runs the job market between recruiters, who submit a company profile and publish job postings,
 * and job seekers, who fill in a résumé and apply. A company must be approved before it can
 * publish: `submitCompanyInfo` stores the profile and `decideCompanyProfile` settles it.
 * `releasePosition` then publishes a posting at once if it is free, or stores it unpublished until
 * the order handler's `onPaid` sets its dates. Handlers change the shared tables in place, while
 * the `to...` functions build the records for replies, so internal fields stay out of them.
 */
import {
  ApplicationStatus,
  companyDecisions,
  ReadStatus,
  type ReceivedApplication,
  type SentApplication,
} from '../../../src/areas/jobs/recruitment/jobApplications.ts'
import type { Company, JobPosting } from '../../../src/areas/jobs/recruitment/jobPostings.ts'
import {
  JobPostingState,
  JobPostingStatus,
  missingCompanyProfileCode,
  paymentRequiredCode,
} from '../../../src/areas/jobs/recruitment/recruitmentCodes.ts'
import type { Applicant, ResumeEntry, ResumeListName } from '../../../src/areas/jobs/recruitment/resume.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatRelativeDate } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import {
  ok,
  paginate,
  refuse,
  requireLogin,
  pickTrimmedStrings,
  type Area,
  type Fields,
  type Reply,
} from '../../area.ts'
import { notifyUser, notifyApplicantOfDecision } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'
import {
  approved,
  companies,
  findJobTypeById,
  jobPostings,
  jobTypeCategories,
  rejected,
  underReview,
  type StoredCompany,
  type StoredJobPosting,
} from '../../data/recruiters.ts'
import { jobApplications, resumes, type StoredJobApplication, type StoredResume } from '../../data/resumes.ts'
import { registerOrderKind } from '../../pay.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/**
 * Finds the company in any review state. `submitCompanyInfo` reuses the company found here, so
 * that a recruiter doesn't get a second one.
 */
const findCompanyByRecruiter = (recruiter: Person) => companies.find(({ recruiterId }) => recruiterId === recruiter.id)

/**
 * A company whose changes are under review still counts, because its `reviewStatus` stays approved
 * in the meantime.
 */
const findApprovedCompanyByRecruiter = (recruiter: Person) =>
  companies.find(({ recruiterId, reviewStatus }) => recruiterId === recruiter.id && reviewStatus === approved)

/** Converts a stored company to the profile that job seekers may see, without the business licence. */
function toPublicCompanyProfile(company: StoredCompany): Company {
  // The fields named here are the ones held back. A field added to `StoredCompany` reaches job
  // seekers unless it is named here too.
  const { recruiterId, reviewStatus, pendingChanges, business_license_img, ...publicProfile } = company
  return publicProfile
}

/** Converts a stored company to the profile that its recruiter sees, including changes that are still under review. */
function toRecruiterCompanyProfile(company: StoredCompany): Company {
  // The licence stays in this profile, since the recruiter uploaded it.
  const { recruiterId, reviewStatus, pendingChanges, ...profile } = company
  // Pending values are spread last, so they replace the approved ones. Without pending changes,
  // spreading undefined adds nothing.
  return { ...profile, ...pendingChanges }
}

/** Whether a job posting has expired. Free job postings have no expiry time, so they never expire. */
function isJobPostingExpired({ expiresAt }: StoredJobPosting) {
  // Also covers postings that still wait for payment, as `onPaid` is what sets `expiresAt`.
  if (!expiresAt) return false
  return expiresAt < nowInSeconds()
}

/** Whether job seekers can apply for a job. */
function isJobPostingOpen(posting: StoredJobPosting) {
  // `publishedAt` is 0 while a posting waits for payment.
  const isPublished = posting.publishedAt > 0
  const isRecruiting = posting.state === JobPostingState.recruiting
  const hasOpenStatus = posting.status === JobPostingStatus.open
  return isPublished && isRecruiting && hasOpenStatus && !isJobPostingExpired(posting)
}

/** Whether a company can still edit a job posting, which is possible for 24 hours after publication. */
function isJobPostingEditable({ publishedAt }: StoredJobPosting) {
  // A posting published at second 1,000,000 is editable at 1,086,399, but no longer at 1,086,400,
  // when `oneDayAgo` equals `publishedAt`. An unpaid posting, with `publishedAt` 0, isn't editable
  // by this test, so `releasePosition` checks for publication first.
  const oneDayAgo = nowInSeconds() - 24 * 3600
  return publishedAt > oneDayAgo
}

/**
 * 8000 and 12000 become "8000-12000".
 */
const formatSalary = ({ salary_one, salary_two }: JobPosting) => `${salary_one}-${salary_two}`

/** Converts a stored job posting to the record that the API returns, with the company's contact details. */
function toJobPosting(storedPosting: StoredJobPosting): JobPosting {
  // Takes the internal fields out of the record. The two times only reach the client in converted
  // form, as `create_time`, `is_expire` and `is_edit`.
  const { companyId, publishedAt, expiresAt, ...posting } = storedPosting
  // Each posting needs an existing company, or this destructuring throws. Contact details are read
  // from the company each time, so approved profile changes also show in older postings.
  const { name, contacts, phone, img, scale, industry } = companies.find(({ id }) => id === companyId)!
  const jobTypeName = findJobTypeById(posting.position_id)?.name
  return {
    ...posting,
    position_name: jobTypeName,
    position: { name: jobTypeName },
    salary: posting.salary_two ? formatSalary(posting) : '',
    company_id: companyId,
    company_name: name,
    contacts,
    phone,
    img,
    scale,
    industry,
    create_time: formatRelativeDate(publishedAt),
    // "Yes" is 2 in `is_expire`, but 1 in `is_edit`.
    is_expire: isJobPostingExpired(storedPosting) ? 2 : 1,
    is_edit: isJobPostingEditable(storedPosting) ? 1 : 2,
  }
}

/**
 * Request IDs can be strings, so "12" finds posting 12. A missing ID becomes NaN, which equals no
 * ID, and the result is undefined.
 */
const findJobPostingById = (id: unknown) => jobPostings.find((posting) => posting.id === Number(id))

/**
 * `toSorted` returns a new array and leaves the order of the given one unchanged.
 */
const sortJobPostingsNewestFirst = (postings: StoredJobPosting[]) =>
  postings.toSorted((a, b) => b.publishedAt - a.publishedAt)

const sortJobApplicationsNewestFirst = (applications: StoredJobApplication[]) =>
  applications.toSorted((a, b) => b.submittedAt - a.submittedAt)

/**
 * Returns undefined for people who haven't saved any part of a résumé yet.
 */
const findResumeByPersonId = (personId: number) => resumes.find((resume) => resume.personId === personId)

/** The résumé lists, keyed by the API's `type` codes. */
const resumeListNames: Record<number, ResumeListName> = {
  1: 'workExperience',
  2: 'projectExperience',
  3: 'educationExperience',
  4: 'trainExperience',
  5: 'certificate',
}

/** Returns one list of a résumé, for example all previous jobs, by the API's `type` code. */
function getResumeEntriesByType(resume: StoredResume | undefined, type: unknown): ResumeEntry[] {
  // Code 6, the personal details, has no entry in `resumeListNames` and ends up with an empty
  // list, like an unknown code.
  const listName = resumeListNames[Number(type)]
  if (!resume || !listName) return []
  // Returns the stored array itself, not a copy. `delInfo` relies on this when it removes an entry
  // with `splice`.
  return resume[listName] ?? []
}

/** Returns all job applications that a recruiter's company has received, newest first. */
function getReceivedJobApplications(recruiter: Person) {
  const company = findCompanyByRecruiter(recruiter)
  if (!company) return []
  // An application only stores its posting, so the company has to be looked up through it.
  // Applications whose posting can't be found are left out.
  const receivedApplications = jobApplications.filter(({ jobPostingId }) => {
    const posting = findJobPostingById(jobPostingId)
    return posting?.companyId === company.id
  })
  return sortJobApplicationsNewestFirst(receivedApplications)
}

/** Converts a stored job application to the record that the API returns to the company. */
function toReceivedApplication(application: StoredJobApplication): ReceivedApplication {
  const { id, applicantId, jobPostingId, isRead, submittedAt } = application
  // Work experience is sent separately as `experience`, and the other lists stay in `resume`. If
  // the applicant has no résumé, the fallback leaves `resume` empty instead of failing.
  const { personId, workExperience, ...resume } = findResumeByPersonId(applicantId) ?? { personId: applicantId }
  const posting = findJobPostingById(jobPostingId)
  const jobType = findJobTypeById(posting?.position_id)
  return {
    id,
    resume,
    experience: workExperience ?? [],
    position_name: jobType?.name,
    is_see: isRead ? ReadStatus.read : ReadStatus.unread,
    create_time: formatRelativeDate(submittedAt),
  }
}

/** Converts a stored job application to the record that the API returns to the applicant. */
function toSentApplication(application: StoredJobApplication): SentApplication {
  const { jobPostingId, status, isRead, submittedAt } = application
  const posting = findJobPostingById(jobPostingId)
  // If the posting or its company can't be found, `company` is undefined in the reply and the
  // application is still listed.
  const company = companies.find(({ id }) => id === posting?.companyId)
  return {
    position_id: jobPostingId,
    status,
    is_see: isRead ? ReadStatus.read : ReadStatus.unread,
    create_time: formatRelativeDate(submittedAt),
    company: company && { img: company.img, contacts: company.contacts, name: company.name },
  }
}

/** Packages that publish a job posting for a number of days. Prices are in yuan. */
const packages = [
  { id: 1, price: '19.90', days: 15 },
  { id: 2, price: '29.90', days: 30 },
  { id: 3, price: '69.00', days: 90 },
]
/**
 * The package ID comes from the request and may be a string. An unknown ID gives undefined.
 */
const findJobPostingPackageById = (packageId: unknown) => packages.find(({ id }) => id === Number(packageId))

// Handles payment for postings that `releasePosition` stored unpublished. `getPriceOrError`
// returns a price in cents, or a message that says why the posting can't be ordered. `onPaid` then
// publishes the posting.
registerOrderKind(OrderKind.jobOffer, {
  getPriceOrError: ({ price_id, position_id }, me) => {
    const posting = findJobPostingById(position_id)
    // Without an approved company, the right side is undefined and matches no posting. The same
    // message is used for a missing posting and for another company's posting.
    if (!posting || posting.companyId !== findApprovedCompanyByRecruiter(me)?.id) return '没有找到这个职位'
    // Prevents a second payment for a posting that is already published, including a free one.
    if (posting.publishedAt) return '这个职位已经发布了'
    // `||` turns any falsy amount into the request to choose a package, so an order can't have a
    // price of 0.
    return toCents(findJobPostingPackageById(price_id)?.price) || '请选择套餐'
  },
  onPaid: ({ price_id, position_id }) => {
    // The `!` here and in the next line assume the order fields that `getPriceOrError` accepted.
    // An unknown posting or package would throw.
    const posting = findJobPostingById(position_id)!
    const { days } = findJobPostingPackageById(price_id)!
    posting.publishedAt = nowInSeconds()
    // The 15-day package adds 15 × 86,400 = 1,296,000 seconds to the time of payment.
    posting.expiresAt = nowInSeconds() + days * 86_400
    return posting.id
  },
})

/** Simulates the operator's decision about a new company profile, or about changes to an approved profile. */
export function decideCompanyProfile({ id, status }: Fields) {
  const company = companies.find((other) => other.id === Number(id))
  // Two cases can await a decision: a profile with `reviewStatus` under review, or an approved
  // company with `pendingChanges`. The flag is saved before `reviewStatus` changes below.
  const isNewProfile = company?.reviewStatus === underReview
  const needsDecision = isNewProfile || Boolean(company?.pendingChanges)
  if (!company || !needsDecision) return refuse('这家公司的资料不在审核中')

  // Any status other than approved counts as a rejection.
  const isApproved = Number(status) === approved
  // Rejecting a new profile changes its `reviewStatus`. Rejecting changes to an approved profile
  // only drops them, so the company stays approved with its previous details.
  if (isNewProfile) {
    company.reviewStatus = isApproved ? approved : rejected
  } else if (isApproved) {
    Object.assign(company, company.pendingChanges)
  }
  // Cleared after either decision. Otherwise `needsDecision` would stay true and the same changes
  // could be decided again.
  company.pendingChanges = undefined
  notifyApplicantOfDecision(company.recruiterId, '公司资料', isApproved, '/pages/recruitment/enterprise/My')
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

/**
 * The returned object is the one in the `resumes` table, so callers save by changing it. A new
 * résumé holds nothing but `personId`, which is why `DeliveryResume` checks for a name and a
 * position.
 */
function findOrCreateResume(me: Person): StoredResume {
  const existingResume = findResumeByPersonId(me.id)
  if (existingResume) return existingResume
  const newResume = { personId: me.id }
  resumes.push(newResume)
  return newResume
}

/**
 * Creates an API handler that copies the named request fields to the user's résumé. `getConvertedDetails` returns
 * additional details that can't be copied unchanged.
 */
const createSavePersonalDetailsHandler = (
  fieldNames: readonly string[],
  getConvertedDetails: (fields: Fields) => Applicant = () => ({}),
) =>
  requireLogin((fields, { me }) => {
    const resume = findOrCreateResume(me)
    // Converted details come last and win over copied fields. For `submitPersonalIntention` they
    // are the salary text and the job type object, or null if `position_id` matches none. With
    // null, `DeliveryResume` refuses to send the résumé.
    Object.assign(resume, pickTrimmedStrings(fields, fieldNames), getConvertedDetails(fields))
    return ok(null, '保存成功')
  })

/**
 * Creates an API handler that saves an entry in one of the lists of the user's résumé. If the request contains an ID,
 * the handler updates that entry. Otherwise it adds a new one.
 */
const createSaveResumeEntryHandler = (listName: ResumeListName, fieldNames: readonly string[]) =>
  requireLogin((fields, { me }) => {
    const resume = findOrCreateResume(me)
    // Creates the list on first use. This must happen before `entries` is taken from the résumé,
    // so that `push` below adds to the stored list.
    resume[listName] ??= []
    const entries = resume[listName] as (ResumeEntry & { id: number })[]
    const submittedFields = pickTrimmedStrings(fields, fieldNames)
    const existingEntry = entries.find(({ id }) => id === Number(fields.id))
    // An ID without a matching entry means that the entry is gone, for example deleted on another
    // device. Refusing keeps the handler from adding it again as a new entry.
    const wasDeleted = Boolean(fields.id) && !existingEntry
    if (wasDeleted) return refuse('这条记录已经删除了')
    if (existingEntry) Object.assign(existingEntry, submittedFields)
    else entries.push({ id: nextId(), ...submittedFields })
    return ok(null, '保存成功')
  })

/** Wraps an API handler that only recruiters may call, once the operator has approved their company profile. */
const requireApprovedCompany = <Data, Params = Fields>(
  handler: (params: Params, company: StoredCompany) => Reply<Data, string>,
) =>
  requireLogin((params: Params, { me }) => {
    // Passes the company on, so that handlers can limit their search to its own postings.
    const company = findApprovedCompanyByRecruiter(me)
    return company ? handler(params, company) : refuse('公司资料审核通过后才能招人')
  })

/**
 * Only these fields are copied from a request. `position_id` is missing because `releasePosition`
 * checks it and stores it as a number. IDs, publication times and states are set by the server.
 */
const jobPostingFields = [
  'detail',
  'experience',
  'education',
  'salary_one',
  'salary_two',
  'address',
  'longitude',
  'latitude',
  'welfare',
  'number',
] as const
/**
 * Only these fields are copied from a request, so a recruiter can't set `reviewStatus` or
 * `recruiterId` by sending them.
 */
const companyFields = [
  'name',
  'scale',
  'industry',
  'contacts',
  'phone',
  'introduce',
  'img',
  'business_license_img',
  'legal_person',
  'establish_time',
  'registered_capital',
  'url',
] as const

/** The API's `type` code for a résumé's personal details. The other codes are in `resumeListNames`. */
const personalDetailsType = 6

/** API methods for job seekers and recruiters. */
export const recruitmentArea: Area = {
  Recruit: {
    positionList: () => ok(jobTypeCategories),
    // Without `position_id`, open postings of all job types match.
    enterprisePositionList: ({ position_id, page, number }) => {
      const matchingPostings = jobPostings.filter(
        (posting) => isJobPostingOpen(posting) && (!position_id || posting.position_id === Number(position_id)),
      )
      // Sorting comes before paging, so that page 1 holds the newest postings overall. A missing,
      // zero or non-numeric `number` gives 10 postings per page.
      const pageOfPostings = paginate(sortJobPostingsNewestFirst(matchingPostings), page, Number(number) || 10)
      return ok({ list: pageOfPostings.map(toJobPosting) })
    },
    // Closed and expired postings can be opened too, which keeps links from older applications and
    // notices working.
    enterprisePositionDetail: ({ id }, { me }) => {
      const posting = findJobPostingById(id)
      if (!posting) return refuse('这个职位已经不在了')
      // Guests can call this method. Their `me` is undefined and matches no applicant, so
      // `is_delivery` is 2.
      const hasApplied = jobApplications.some(
        ({ applicantId, jobPostingId }) => applicantId === me?.id && jobPostingId === posting.id,
      )
      return ok({ ...toJobPosting(posting), is_delivery: hasApplied ? 1 : 2 })
    },
    companyDetail: ({ id }) => {
      const company = companies.find((other) => other.id === Number(id))
      // Also catches an unknown ID, for which `reviewStatus` is undefined.
      if (company?.reviewStatus !== approved) return refuse('没有找到这家公司')
      const openPostings = jobPostings.filter(
        (posting) => posting.companyId === company.id && isJobPostingOpen(posting),
      )
      return ok({
        companyInfo: toPublicCompanyProfile(company),
        positionList: sortJobPostingsNewestFirst(openPostings).map(toJobPosting),
      })
    },

    DeliveryResume: requireLogin(({ position_id }, { me }) => {
      const posting = findJobPostingById(position_id)
      const resume = findResumeByPersonId(me.id)
      // These two details are the minimum for an application. They come from separate forms,
      // `submitPersonalData` and `submitPersonalIntention`, so one can be filled without the
      // other.
      if (!resume?.name || !resume.position) return refuse('请先完善简历')
      if (!posting || !isJobPostingOpen(posting)) return refuse('这个职位已经停止招聘')
      // Ignores the application's status, so a person can't apply again for the same posting even
      // after being turned down.
      const hasApplied = jobApplications.some(
        ({ applicantId, jobPostingId }) => applicantId === me.id && jobPostingId === posting.id,
      )
      if (hasApplied) return refuse('已经投递过了')
      // Kept in a variable because the recruiter's notice below links to the new application.
      const id = nextId()
      jobApplications.push({
        id,
        applicantId: me.id,
        jobPostingId: posting.id,
        status: ApplicationStatus.submitted,
        isRead: false,
        submittedAt: nowInSeconds(),
      })
      const recruiterId = companies.find((company) => company.id === posting.companyId)?.recruiterId
      notifyUser(recruiterId, '有人投了简历', `/pages/recruitment/enterprise/resume?relationship_id=${id}`)
      return ok(null, '投递成功')
    }),
    getRelationshipRecord: requireLogin(({ page, number }, { me }) => {
      const ownApplications = jobApplications.filter(({ applicantId }) => applicantId === me.id)
      const pageOfApplications = paginate(sortJobApplicationsNewestFirst(ownApplications), page, Number(number) || 10)
      return ok(pageOfApplications.map(toSentApplication))
    }),

    userMine: requireLogin((_fields, { me }) => {
      // The fallback object makes the destructuring work for a user without a résumé, who gets
      // just the empty lists.
      const { personId, ...resume } = findResumeByPersonId(me.id) ?? { personId: me.id }
      // Spread first in the reply, so that stored lists replace the empty ones. The client
      // receives all five lists in any case.
      const emptyLists = Object.fromEntries(Object.values(resumeListNames).map((listName) => [listName, []]))
      return ok({ ...emptyLists, ...resume })
    }),
    getInfoDetail: requireLogin(({ type, id }, { me }) => {
      const resume = findResumeByPersonId(me.id)
      // Type 6 returns the whole résumé and ignores `id`, since the personal details aren't a list
      // entry.
      if (Number(type) === personalDetailsType) return ok(resume ?? null)
      const entry = getResumeEntriesByType(resume, type).find((other) => other.id === Number(id))
      return ok(entry ?? null)
    }),
    submitPersonalData: createSavePersonalDetailsHandler([
      'img',
      'name',
      'age',
      'sex',
      'education',
      'working_time',
      'address',
      'phone',
      'email',
    ]),
    submitPersonalIntention: createSavePersonalDetailsHandler(
      ['city', 'industry', 'salary_one', 'salary_two'],
      (fields) => ({
        position: findJobTypeById(fields.position_id) ?? null,
        salary: formatSalary(fields),
      }),
    ),
    submitWorkExperience: createSaveResumeEntryHandler('workExperience', [
      'company_name',
      'position',
      'start_time',
      'end_time',
      'industry',
      'salary',
      'content',
    ]),
    submitProjectExperience: createSaveResumeEntryHandler('projectExperience', [
      'name',
      'position',
      'start_time',
      'end_time',
      'content',
    ]),
    submitEducationExperience: createSaveResumeEntryHandler('educationExperience', [
      'name',
      'education',
      'major',
      'start_time',
      'end_time',
      'content',
    ]),
    submitTrainExperience: createSaveResumeEntryHandler('trainExperience', [
      'name',
      'start_time',
      'end_time',
      'content',
    ]),
    submitCertificate: createSaveResumeEntryHandler('certificate', ['name', 'time']),
    delInfo: requireLogin(({ type, id }, { me }) => {
      const entries = getResumeEntriesByType(findResumeByPersonId(me.id), type)
      const index = entries.findIndex((entry) => entry.id === Number(id))
      // This check has to come before `splice`: an index of -1 would remove the last entry. It
      // also covers an unknown type and a user without a résumé.
      if (index < 0) return refuse('这条记录已经删除了')
      entries.splice(index, 1)
      return ok(null, '删除成功')
    }),

    chargeCompany: requireLogin((_fields, { me }) => {
      // Tells the client where a recruiter goes next. Both a missing company and a rejected one
      // end at the last reply, whose code stands for a missing profile, so the recruiter can
      // submit again.
      const reviewStatus = findCompanyByRecruiter(me)?.reviewStatus
      if (reviewStatus === approved) return ok()
      if (reviewStatus === underReview) return refuse('公司资料正在审核中')
      return refuse('请先填写公司资料', missingCompanyProfileCode)
    }),
    enterpriseMine: requireLogin((_fields, { me }) => {
      const company = findCompanyByRecruiter(me)
      // Counts open invitations only. Once an application is marked as interviewed, it drops out
      // of this number.
      const invitedApplicants = getReceivedJobApplications(me).filter(
        ({ status }) => status === ApplicationStatus.invited,
      )
      // Includes stopped and expired postings, but not those waiting for payment.
      const publishedPostings = jobPostings.filter(
        (posting) => company && posting.companyId === company.id && posting.publishedAt,
      )
      return ok({
        interviewCount: invitedApplicants.length,
        positionCount: publishedPostings.length,
        RecruitCompany: company ? toRecruiterCompanyProfile(company) : null,
      })
    }),
    ownCompanyDetail: requireLogin((_fields, { me }) => {
      const company = findCompanyByRecruiter(me)
      return ok(company ? toRecruiterCompanyProfile(company) : null)
    }),
    submitCompanyInfo: requireLogin((fields, { me, request }) => {
      const profile = pickTrimmedStrings(fields, companyFields)
      // Runs before anything is stored, so an incomplete form leaves an existing profile as it
      // was.
      if (!profile.name || !profile.business_license_img) return refuse('公司资料不完整')
      const existingCompany = findCompanyByRecruiter(me)
      // A new company isn't in the table yet. It is added below, once its profile is filled in.
      const company = existingCompany ?? { id: nextId(), recruiterId: me.id, reviewStatus: underReview }
      // Changes to an approved profile wait in `pendingChanges`, so the company can go on
      // recruiting with its old details. Submitting again before the decision replaces the earlier
      // changes. A new or rejected profile is overwritten directly and goes under review.
      if (company.reviewStatus === approved) company.pendingChanges = profile
      else Object.assign(company, profile, { reviewStatus: underReview })
      if (!existingCompany) companies.push(company)
      logApprovalLinks(request, `${profile.name} wants to recruit`, `company?id=${company.id}`, approved, rejected)
      return ok(null, '提交成功')
    }),
    submitFeedback: requireLogin(({ content }, { me }) => {
      if (!content) return refuse('反馈内容不能为空')
      console.info(`Feedback about recruitment from ${me.record.user_nickname || me.mobile}: ${content}`)
      return ok(null, '感谢您的反馈')
    }),

    getPrice: () => ok(packages),
    getPositionList: requireLogin(({ state, page, number }, { me }) => {
      // Undefined for a user without a company, which matches no posting and gives an empty list.
      const companyId = findCompanyByRecruiter(me)?.id
      const publishedPostings = jobPostings.filter((posting) => posting.companyId === companyId && posting.publishedAt)
      // Any other `state` returns all published postings, including stopped and expired ones.
      const openPostingsOnly = Number(state) === JobPostingState.recruiting
      const postings = sortJobPostingsNewestFirst(
        openPostingsOnly ? publishedPostings.filter(isJobPostingOpen) : publishedPostings,
      )
      // Without `page`, the client gets the complete list.
      const requestedPostings = page ? paginate(postings, page, Number(number) || 10) : postings
      return ok(requestedPostings.map(toJobPosting))
    }),
    releasePosition: requireApprovedCompany(({ id, position_id, ...fields }, company) => {
      const submittedFields = pickTrimmedStrings(fields, jobPostingFields)
      // Searching by both IDs makes another company's posting look the same as a missing one.
      const existingPosting = jobPostings.find(
        (posting) => posting.id === Number(id) && posting.companyId === company.id,
      )
      if (id && !existingPosting) return refuse('没有找到这个职位')
      // The 24-hour limit only applies after publication. A posting that waits for payment can be
      // changed at any time.
      if (existingPosting?.publishedAt && !isJobPostingEditable(existingPosting)) return refuse('修改时间已过')
      if (!findJobTypeById(position_id) || !submittedFields.detail || !submittedFields.address)
        return refuse('职位信息不完整')
      // Editing a published posting ends here, so its job type and `publishedAt` stay the same.
      // The edit neither restarts the 24 hours nor leads to another payment.
      if (existingPosting?.publishedAt) {
        Object.assign(existingPosting, submittedFields)
        return ok(null, '修改成功')
      }

      // A company can have one open job posting for free, and pays for all others.
      const isFree = !jobPostings.some((posting) => posting.companyId === company.id && isJobPostingOpen(posting))
      // A posting that is already stored but unpaid is reused, so trying again doesn't create a
      // duplicate. The zeros are placeholders that the assignment below replaces.
      const posting = existingPosting ?? {
        id: nextId(),
        companyId: company.id,
        position_id: 0,
        publishedAt: 0,
        state: JobPostingState.recruiting,
        status: JobPostingStatus.open,
      }
      // With no open posting, the company publishes now and without `expiresAt`, so the posting
      // doesn't expire. With one already open, `publishedAt` is 0, which hides this posting until
      // `onPaid` sets it.
      Object.assign(posting, submittedFields, {
        position_id: Number(position_id),
        publishedAt: isFree ? nowInSeconds() : 0,
      })
      // Unpaid postings are stored as well, because the order finds its posting by ID.
      if (!existingPosting) jobPostings.push(posting)
      // The unpaid reply carries the posting's ID, which the client needs as `position_id` in the
      // order.
      return isFree ? ok(null, '发布成功') : { code: paymentRequiredCode, msg: '请购买套餐', data: posting.id }
    }),
    SetStopRecruiting: requireApprovedCompany(({ id }, company) => {
      const posting = jobPostings.find((other) => other.id === Number(id) && other.companyId === company.id)
      if (!posting) return refuse('没有找到这个职位')
      if (posting.state === JobPostingState.stopped) return refuse('这个职位已经下架了')
      // A stopped posting no longer counts as open, so the company's next posting can be free if
      // no other one is open.
      posting.state = JobPostingState.stopped
      return ok(null, '下架成功')
    }),

    getResumeBy: requireLogin(({ position_id, page, number }, { me }) => {
      // Starts from the applications of the recruiter's own company, so the ID of another
      // company's posting gives an empty list.
      const applications = getReceivedJobApplications(me).filter(
        ({ jobPostingId }) => jobPostingId === Number(position_id),
      )
      return ok(paginate(applications, page, Number(number) || 10).map(toReceivedApplication))
    }),
    getAllResumeByCompanyIdStatus: requireLogin(({ status, page, number }, { me }) => {
      const applications = getReceivedJobApplications(me).filter((application) => application.status === Number(status))
      return ok(paginate(applications, page, Number(number) || 10).map(toReceivedApplication))
    }),
    refuseResume: requireLogin(({ relationship_id, status }, { me }) => {
      const { unsuitable, invited, interviewed } = ApplicationStatus
      // Another company's application isn't found here, so a recruiter can only decide on
      // applications to their own postings.
      const application = getReceivedJobApplications(me).find(({ id }) => id === Number(relationship_id))
      const newStatus = Number(status)
      if (!application) return refuse('没有找到这份简历')
      // Accepts only the keys of `companyDecisions`. A missing status becomes NaN, which is not
      // among them.
      if (!(newStatus in companyDecisions)) return refuse('状态不对')
      // An interviewed application is final. For example, submitted, invited, interviewed is a
      // valid path, but going from submitted straight to interviewed is refused below.
      if (application.status === interviewed) return refuse('面试已经完成了')
      if (newStatus === interviewed && application.status !== invited) return refuse('还没有邀请面试')
      // Keeps the applicant from getting a second notice for the same invitation.
      if (newStatus === invited && application.status === invited) return refuse('已经邀请过了')

      // Only a withdrawn invitation is announced. An applicant who is turned down without one gets
      // no notice and sees the result in the list of sent applications.
      if (application.status === invited && newStatus === unsuitable) {
        // Link to the job posting, where the applicant can find the company's phone number.
        const postingPage = `/pages/recruitment/user/recruitmentDetails?id=${application.jobPostingId}`
        notifyUser(application.applicantId, '公司取消了你的面试', postingPage)
      }
      if (newStatus === invited)
        notifyUser(application.applicantId, '有公司请你去面试', '/pages/recruitment/user/message')
      // Assigned after the checks and notices, because they compare the new status with the old
      // one.
      application.status = newStatus
      return ok(null, newStatus === invited ? '已邀请面试' : '设置成功')
    }),
    getAllInfoDetail: requireLogin(({ relationship_id }, { me }) => {
      const application = getReceivedJobApplications(me).find(({ id }) => id === Number(relationship_id))
      // An application holds no copy of the résumé, so the company sees the applicant's current
      // details, including edits made after applying.
      const resume = application && findResumeByPersonId(application.applicantId)
      if (!resume) return refuse('没有找到这份简历')
      // Opening the full résumé is what marks an application as read. The applicant then sees this
      // in `is_see`.
      application.isRead = true
      const { personId, ...personalInformation } = resume
      // Fills lists that the applicant never used with empty arrays, so the reply has all five.
      const entryLists = Object.fromEntries(
        Object.values(resumeListNames).map((listName) => [listName, resume[listName] ?? []]),
      )
      return ok({ ...entryLists, personalInformation })
    }),
  },
}
