import type { Numeric } from '@/common/numeric'
import type { CompanyDelivery, OwnDelivery } from './deliveries'
import type { Company, JobClass, Position, PositionPackage } from './recruitment'
import type { Applicant, Resume, ResumeRecord, ResumeSeen } from './resume'

declare module '@/api/replies' {
  interface Replies {
    'Recruit.positionList': JobClass[] | null

    /** For who looks for work. */
    'Recruit.enterprisePositionList': { list?: Position[] | null } | null
    'Recruit.enterprisePositionDetail': Position | null
    'Recruit.companyDetail': { companyInfo?: Company | null; positionList?: Position[] | null } | null
    'Recruit.DeliveryResume': null
    'Recruit.getRelationshipRecord': OwnDelivery[] | null
    'Recruit.userMine': Resume | null
    'Recruit.getInfoDetail': Applicant | ResumeRecord | null
    'Recruit.submitPersonalData': null
    'Recruit.submitPersonalIntention': null
    'Recruit.submitWorkExperience': null
    'Recruit.submitProjectExperience': null
    'Recruit.submitEducationExperience': null
    'Recruit.submitTrainExperience': null
    'Recruit.submitCertificate': null
    'Recruit.delInfo': null

    /** For companies. */
    'Recruit.chargeCompany': null
    'Recruit.enterpriseMine': {
      interviewCount?: Numeric
      positionCount?: Numeric
      RecruitCompany?: Company | null
    } | null
    'Recruit.ownCompanyDetail': Company | null
    'Recruit.submitCompanyInfo': null
    'Recruit.submitFeedback': null
    'Recruit.getPositionList': Position[] | null
    /** The position that has to be paid first, where that is so. */
    'Recruit.releasePosition': Numeric | null
    'Recruit.SetStopRecruiting': null
    'Recruit.getPrice': PositionPackage[] | null
    'Recruit.getResumeBy': CompanyDelivery[] | null
    'Recruit.getAllResumeByCompanyIdStatus': CompanyDelivery[] | null
    'Recruit.refuseResume': null
    'Recruit.getAllInfoDetail': ResumeSeen | null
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
  }
}
