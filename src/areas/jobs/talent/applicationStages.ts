import type { TalentApplication } from './records'

/** Status codes that all stages of an application use. */
const inProgress = 1
const passed = 2
const rejected = 3

/** Value of `comment` for applications that haven't been rated yet. */
const unrated = 4

/** Returns the status codes of all stages under clearer names than those of the server. */
const getStageStatuses = ({ status, last_status, handle_status, last_handle_status }: TalentApplication) => ({
  acceptance: Number(status),
  review: Number(last_status),
  processing: Number(handle_status),
  completion: Number(last_handle_status),
})

/**
 * Returns the label for an application's status and the CSS class for its tag. Returns undefined if the application is
 * between two stages.
 */
export function findApplicationStatusTag(
  application: TalentApplication,
): { label: string; className: 'ok' | 'wait' | 'bad' } | undefined {
  const { acceptance, review, completion } = getStageStatuses(application)
  if (review !== passed && acceptance === inProgress) return { label: '受理:审核中', className: 'wait' }
  if (review !== passed && acceptance === rejected) return { label: '受理:不通过', className: 'bad' }
  if (acceptance !== passed) return undefined

  if (review === inProgress) return { label: '复审:审核中', className: 'wait' }
  if (review === rejected) return { label: '复审:不通过', className: 'bad' }
  if (review !== passed) return undefined

  if (completion === inProgress) return { label: '办理中', className: 'wait' }
  if (completion === passed) return { label: '办结', className: 'ok' }
  return undefined
}

/** The steps of an application. `commentType` identifies the talent bureau's comments on a step. */
export const applicationSteps: readonly { title: string; commentType?: number }[] = [
  { title: '受理中' },
  { title: '受理结果', commentType: 1 },
  { title: '复审中' },
  { title: '复审结果', commentType: 2 },
  { title: '办理中', commentType: 3 },
  { title: '办结', commentType: 4 },
]
/** Indexes in `applicationSteps`. */
const steps = { acceptance: 0, acceptanceResult: 1, review: 2, reviewResult: 3, processing: 4, completion: 5 }

export const commentTypeLabels: Record<number, string> = { 1: '受理意见', 2: '复审意见', 3: '办理意见', 4: '最终意见' }

interface ApplicationProgress {
  /** Index in `applicationSteps`. */
  currentStep: number
  /** Whether the application has passed a step, keyed by the step's index. Only steps with a decision are included. */
  results: Record<number, boolean>
}

/** Returns the current step of an application, and the results of the decisions so far. */
export function getApplicationProgress(application: TalentApplication): ApplicationProgress {
  const { acceptance, review, processing, completion } = getStageStatuses(application)
  if (acceptance === inProgress) return { currentStep: steps.acceptance, results: {} }
  if (acceptance === rejected) {
    return { currentStep: steps.acceptanceResult, results: { [steps.acceptanceResult]: false } }
  }
  if (acceptance !== passed) return { currentStep: steps.review, results: {} }

  const accepted = { [steps.acceptanceResult]: true }
  if (review === inProgress) return { currentStep: steps.review, results: accepted }
  if (review === rejected) {
    return { currentStep: steps.reviewResult, results: { ...accepted, [steps.reviewResult]: false } }
  }
  if (review !== passed) return { currentStep: steps.acceptanceResult, results: accepted }

  const results = { ...accepted, [steps.reviewResult]: true }
  if (processing === inProgress) return { currentStep: steps.processing, results }
  if (processing === passed && completion === inProgress) return { currentStep: steps.processing, results }
  if (processing === passed && completion === passed) return { currentStep: steps.completion, results }
  return { currentStep: steps.reviewResult, results }
}

/** Whether the applicant can correct an application and send it again. */
export const canCorrectApplication = ({ status, last_status }: TalentApplication) =>
  Number(status) === rejected || Number(last_status) === rejected

/** Whether an application is completed, but the applicant hasn't rated the service yet. */
export const isAwaitingRating = ({ last_handle_status, comment }: TalentApplication) =>
  Number(last_handle_status) === passed && Number(comment) === unrated

/**
 * Finds the application that a service page shows: the one with the given ID or, without an ID, the last one that isn't
 * completed.
 */
export function findShownApplication(applications: TalentApplication[], id?: string) {
  if (id) return applications.findLast((application) => String(application.id) === id)
  return applications.findLast(({ last_handle_status }) => Number(last_handle_status) !== passed)
}
