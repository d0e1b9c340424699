import type { TalentApplication } from './records'

/** Status codes for each stage of a service application. */
export const StageStatus = { inProgress: 1, passed: 2, rejected: 3 } as const
const { inProgress, passed, rejected } = StageStatus

/** Value of an application's `comment` field until the applicant has rated the service. */
export const unrated = 4

/** Returns the status code of each stage, under clearer names than the server uses. */
const getApplicationStageStatuses = ({
  status,
  last_status,
  handle_status,
  last_handle_status,
}: TalentApplication) => ({
  acceptance: Number(status),
  review: Number(last_status),
  processing: Number(handle_status),
  completion: Number(last_handle_status),
})

/**
 * Returns the text and the CSS class of the tag that shows an application's status. Returns undefined if one stage has
 * ended and the next one hasn't begun.
 */
export function findApplicationStatusTag(
  application: TalentApplication,
): { label: string; className: 'ok' | 'wait' | 'bad' } | undefined {
  const { acceptance, review, completion } = getApplicationStageStatuses(application)
  if (acceptance !== passed) {
    // The review only begins after the acceptance, so these statuses contradict each other.
    if (review === passed) return undefined
    if (acceptance === inProgress) return { label: '受理:审核中', className: 'wait' }
    if (acceptance === rejected) return { label: '受理:不通过', className: 'bad' }
    return undefined
  }

  if (review === inProgress) return { label: '复审:审核中', className: 'wait' }
  if (review === rejected) return { label: '复审:不通过', className: 'bad' }
  if (review !== passed) return undefined

  if (completion === inProgress) return { label: '办理中', className: 'wait' }
  if (completion === passed) return { label: '办结', className: 'ok' }
  return undefined
}

/** The steps shown to the applicant. `commentType` is the `type` of the talent bureau's comments on that step. */
export const applicationSteps: readonly { title: string; commentType?: number }[] = [
  { title: '受理中' },
  { title: '受理结果', commentType: 1 },
  { title: '复审中' },
  { title: '复审结果', commentType: 2 },
  { title: '办理中', commentType: 3 },
  { title: '办结', commentType: 4 },
]
/** The index of each step in `applicationSteps`. */
const steps = { acceptance: 0, acceptanceResult: 1, review: 2, reviewResult: 3, processing: 4, completion: 5 }

export const commentTypeLabels: Record<number, string> = { 1: '受理意见', 2: '复审意见', 3: '办理意见', 4: '最终意见' }

interface ApplicationProgress {
  /** Index of the current step in `applicationSteps`. */
  currentStep: number
  /** True for each passed step and false for a rejected one, keyed by the step's index. Undecided steps are missing. */
  results: Record<number, boolean>
}

/** Returns the current step of an application, and which steps it has passed so far. */
export function getApplicationProgress(application: TalentApplication): ApplicationProgress {
  const { acceptance, review, processing, completion } = getApplicationStageStatuses(application)
  if (acceptance === inProgress) return { currentStep: steps.acceptance, results: {} }
  if (acceptance === rejected) {
    return { currentStep: steps.acceptanceResult, results: { [steps.acceptanceResult]: false } }
  }
  const isUnknownStatus = acceptance !== passed
  if (isUnknownStatus) return { currentStep: steps.review, results: {} }

  const accepted = { [steps.acceptanceResult]: true }
  if (review === inProgress) return { currentStep: steps.review, results: accepted }
  if (review === rejected) {
    return { currentStep: steps.reviewResult, results: { ...accepted, [steps.reviewResult]: false } }
  }
  // The review hasn't begun yet.
  if (review !== passed) return { currentStep: steps.acceptanceResult, results: accepted }

  const results = { ...accepted, [steps.reviewResult]: true }
  if (processing === inProgress) return { currentStep: steps.processing, results }
  if (processing === passed && completion === inProgress) return { currentStep: steps.processing, results }
  if (processing === passed && completion === passed) return { currentStep: steps.completion, results }
  // The processing hasn't begun yet.
  return { currentStep: steps.reviewResult, results }
}

/** Whether the applicant can correct a rejected application and submit it again. */
export function canCorrectApplication(application: TalentApplication) {
  const { acceptance, review } = getApplicationStageStatuses(application)
  return acceptance === rejected || review === rejected
}

/** Whether an application is completed, but the applicant hasn't rated the service yet. */
export function canRateService(application: TalentApplication) {
  const isCompleted = getApplicationStageStatuses(application).completion === passed
  return isCompleted && Number(application.comment) === unrated
}

/** Finds the application with the given ID. If there is no ID, finds the last application that isn't completed. */
export function findApplicationByIdOrLastUnfinished(applications: TalentApplication[], id?: string) {
  if (id) return applications.findLast((application) => String(application.id) === id)
  return applications.findLast((application) => getApplicationStageStatuses(application).completion !== passed)
}
