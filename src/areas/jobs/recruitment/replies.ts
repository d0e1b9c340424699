import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'
import type { ReceivedApplication, SentApplication } from './jobApplications'
import type { Company, JobPosting, JobPostingPackage, JobType } from './jobPostings'
import type { Applicant, OwnResume, ReceivedResume, ResumeEntry } from './resume'

/** Values of a résumé entry. Each kind of entry uses only some of them, because all kinds share one form. */
export type ResumeEntryParams = { [Field in keyof ResumeEntry]?: string }

declare module '@/api/replies' {
  interface Replies {
    'Recruit.positionList': JobType[] | null

    // API methods for job seekers
    'Recruit.enterprisePositionList': { list?: JobPosting[] | null } | null
    'Recruit.enterprisePositionDetail': JobPosting | null
    'Recruit.companyDetail': { companyInfo?: Company | null; positionList?: JobPosting[] | null } | null
    'Recruit.DeliveryResume': null
    'Recruit.getRelationshipRecord': SentApplication[] | null
    'Recruit.userMine': OwnResume | null
    'Recruit.getInfoDetail': Applicant | ResumeEntry | null
    'Recruit.submitPersonalData': null
    'Recruit.submitPersonalIntention': null
    'Recruit.submitWorkExperience': null
    'Recruit.submitProjectExperience': null
    'Recruit.submitEducationExperience': null
    'Recruit.submitTrainExperience': null
    'Recruit.submitCertificate': null
    'Recruit.delInfo': null

    // API methods for recruiters
    'Recruit.chargeCompany': null
    'Recruit.enterpriseMine': {
      interviewCount?: Numeric
      positionCount?: Numeric
      RecruitCompany?: Company | null
    } | null
    'Recruit.ownCompanyDetail': Company | null
    'Recruit.submitCompanyInfo': null
    'Recruit.submitFeedback': null
    'Recruit.getPositionList': JobPosting[] | null
    /** ID of the new job posting, if the company has to pay before it is published. */
    'Recruit.releasePosition': Numeric | null
    'Recruit.SetStopRecruiting': null
    'Recruit.getPrice': JobPostingPackage[] | null
    'Recruit.getResumeBy': ReceivedApplication[] | null
    'Recruit.getAllResumeByCompanyIdStatus': ReceivedApplication[] | null
    'Recruit.refuseResume': null
    'Recruit.getAllInfoDetail': ReceivedResume | null
  }

  interface RequestParams {
    'Recruit.enterprisePositionList': { position_id: Numeric; page: Numeric; number: Numeric }
    'Recruit.enterprisePositionDetail': { id: Numeric }
    'Recruit.companyDetail': { id: Numeric; state: Numeric }
    'Recruit.DeliveryResume': { position_id: Numeric }
    'Recruit.getRelationshipRecord': { number: Numeric; page: Numeric }
    'Recruit.getInfoDetail': { type: Numeric; id?: Numeric }
    'Recruit.submitPersonalIntention': {
      city: string
      industry: string
      position_id: Numeric
      salary_one: string
      salary_two: string
    }
    'Recruit.delInfo': { type: Numeric; id: Numeric }
    'Recruit.submitFeedback': { type: string; content: string; img: string }
    /** `state` is 1 to load only open job postings, or 0 to load all. */
    'Recruit.getPositionList': { state: Numeric; page?: Numeric; number?: Numeric }
    'Recruit.releasePosition': {
      id: Numeric
      position_id: Numeric
      detail: string
      experience: string
      education: string
      salary_one: string
      salary_two: string
      address: string
      longitude: Numeric
      latitude: Numeric
      welfare: string
      number: string
    }
    'Recruit.SetStopRecruiting': { id: Numeric }
    'Recruit.getResumeBy': { position_id: Numeric; page: Numeric; number: Numeric }
    'Recruit.getAllResumeByCompanyIdStatus': { number: Numeric; page: Numeric; status: Numeric }
    'Recruit.refuseResume': { relationship_id: Numeric; status: Numeric }
    'Recruit.getAllInfoDetail': { relationship_id: Numeric }
    'Recruit.submitPersonalData': {
      img: string
      name: string
      age: string
      sex: string
      education: string
      working_time: string
      address: string
      phone: string
      email: string
    }
    'Recruit.submitWorkExperience': ResumeEntryParams
    'Recruit.submitProjectExperience': ResumeEntryParams
    'Recruit.submitEducationExperience': ResumeEntryParams
    'Recruit.submitTrainExperience': ResumeEntryParams
    'Recruit.submitCertificate': ResumeEntryParams
    'Recruit.submitCompanyInfo': {
      name: string
      scale: Numeric
      industry: string
      contacts: string
      phone: string
      legal_person: string
      establish_time: string
      registered_capital: string
      url: string
      introduce: string
      business_license_img: string
      img: string
    }
  }

  interface PaymentParams {
    jobPosting: { order_type: typeof OrderKind.jobOffer; position_id: Numeric; price_id: Numeric; money: Numeric }
  }
}
