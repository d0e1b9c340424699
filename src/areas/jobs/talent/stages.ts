import type { TalentApplication } from './records'

const [underReview, passed, refused] = [1, 2, 3]
const unrated = 4

const codesOf = ({ status, last_status, handle_status, last_handle_status }: TalentApplication) => ({
  accepted: Number(status),
  reviewed: Number(last_status),
  handled: Number(handle_status),
  ended: Number(last_handle_status),
})

/** How an application stands, in a word with its colour; nothing while no word fits. */
export function stateOf(application: TalentApplication): [text: string, tag: 'ok' | 'wait' | 'bad'] | undefined {
  const { accepted, reviewed, ended } = codesOf(application)
  if (reviewed !== passed && accepted === underReview) return ['受理:审核中', 'wait']
  if (reviewed !== passed && accepted === refused) return ['受理:不通过', 'bad']
  if (accepted !== passed) return undefined
  if (reviewed === underReview) return ['复审:审核中', 'wait']
  if (reviewed === refused) return ['复审:不通过', 'bad']
  if (reviewed !== passed) return undefined
  if (ended === underReview) return ['办理中', 'wait']
  return ended === passed ? ['办结', 'ok'] : undefined
}

/** The steps of every application, and which opinion belongs to each. */
export const steps: readonly { title: string; opinion?: number }[] = [
  { title: '受理中' },
  { title: '受理结果', opinion: 1 },
  { title: '复审中' },
  { title: '复审结果', opinion: 2 },
  { title: '办理中', opinion: 3 },
  { title: '办结', opinion: 4 },
]
export const opinionNames: Record<number, string> = { 1: '受理意见', 2: '复审意见', 3: '办理意见', 4: '最终意见' }

/** At which step an application stands, and how the two decisions ended that have been made. */
export function stepOf(application: TalentApplication): { at: number; passed: Record<number, boolean> } {
  const { accepted, reviewed, handled, ended } = codesOf(application)
  if (accepted === underReview) return { at: 0, passed: {} }
  if (accepted === refused) return { at: 1, passed: { 1: false } }
  if (accepted !== passed) return { at: 2, passed: {} }
  if (reviewed === underReview) return { at: 2, passed: { 1: true } }
  if (reviewed === refused) return { at: 3, passed: { 1: true, 3: false } }
  if (reviewed !== passed) return { at: 1, passed: { 1: true } }
  const goesOn = handled === underReview || (handled === passed && ended === underReview)
  const at = goesOn ? 4 : handled === passed && ended === passed ? 5 : 3
  return { at, passed: { 1: true, 3: true } }
}

/** Whoever was refused may correct what he has sent. */
export const isCorrectable = (application: TalentApplication) =>
  [application.status, application.last_status].map(Number).includes(refused)

/** In the list whatever is done can be rated; the application itself asks for it at its last step only. */
export const isUnrated = ({ last_handle_status, comment }: TalentApplication) =>
  Number(last_handle_status) === passed && Number(comment) === unrated

/** Which of a service's applications its page is about: the one it was opened with, or the last that isn't done yet. */
export const chosenOf = (all: TalentApplication[], id?: string) =>
  all.findLast((one) => (id ? String(one.id) === id : Number(one.last_handle_status) !== passed))
