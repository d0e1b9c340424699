import { resetTables } from '../server/tables.ts'
import { receivedRequests, resetFaultsAndRequests, setFault } from '../server/faults.ts'
import { needsIdempotencyKey } from '../src/api/idempotency.ts'
import type { Stored } from '../src/common/storage.ts'
import { pageUrl, type QueryValues } from '../src/runtime/pageUrl.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import type { Phone } from './phone.ts'

/**
 * One step of a payment flow: the text of a button to tap, a form field with its new value, or a function for
 * everything else.
 */
export type FlowStep = string | readonly [field: string | RegExp, text: string] | ((phone: Phone) => Promise<unknown>)

/** A payment flow: the steps with which a user orders or pays for something. */
export interface PaymentFlow {
  name: string
  /** Nickname or phone number of the user. */
  as: string
  /** The first page. */
  path: PagePath
  query?: QueryValues
  /** Values in the local storage that earlier pages would have saved. */
  storedValues?: Partial<Stored>
  /** The last step sends the order or the payment. */
  steps: FlowStep[]
  /** Button that closes a pop-up, if one opens automatically and covers the page. */
  popupCloseButton?: string
}

/** Ways in which a single reply from the server can fail. */
export const replyFailures = ['lost', 'refused', 'late'] as const
/** A simulated failure: the reply that fails, and how it fails. */
export interface FailureCase {
  /** API path of the request that gets the reply. */
  path: string
  failure: (typeof replyFailures)[number]
}

/** An order or a payment that the app has sent to the server or to another app. */
interface Submission {
  /** API path, or the name of the other app. */
  to: string
  fields: Record<string, unknown>
}

declare global {
  /** The texts of all toasts and dialogs so far. */
  var shownMessages: string[]
  /** How often something on the screen has changed. */
  var changeCount: number
}

/** Records the texts of toasts and dialogs, and counts all changes on the screen. This function runs in the page. */
function observeScreen() {
  globalThis.shownMessages = []
  globalThis.changeCount = 0
  const recordChange = () => {
    globalThis.changeCount++
    for (const element of document.querySelectorAll('.van-toast, .van-dialog')) {
      const message = element.textContent!.trim()
      if (message && globalThis.shownMessages.at(-1) !== message) globalThis.shownMessages.push(message)
    }
  }
  new MutationObserver(recordChange).observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['aria-busy', 'class'],
  })
}

/**
 * Returns whether a request to an API path sends an order or a payment. All of these requests need an idempotency key,
 * but so do a few that only read data.
 */
function isOrderOrPayment(path: string) {
  const onlyReadsData = /\/(get|search)|List/.test(path)
  return needsIdempotencyKey(path) && !onlyReadsData
}

/** Returns what the app has passed to the operator's WeChat mini program, which takes the payments. */
const getMiniProgramCalls = ({ page }: Phone) =>
  page.evaluate(() => {
    const { lumaro } = window as unknown as { lumaro?: { getMockCalls?(service: string): object[] } }
    return lumaro?.getMockCalls?.('miniProgram') ?? []
  })

/** Returns everything that was ordered and paid so far. Leaves out login tokens, because each phone has another one. */
async function getOrdersAndPayments(phone: Phone): Promise<Submission[]> {
  const miniProgramCalls = await getMiniProgramCalls(phone)
  const submissions = [
    ...receivedRequests.filter(({ path }) => isOrderOrPayment(path)).map(({ path, fields }) => ({ to: path, fields })),
    ...miniProgramCalls.map((fields) => ({ to: '微信小程序', fields })),
  ]
  return submissions.map(({ to, fields }) => {
    // The mini program gets most values in the query of its page path.
    const { token: _, path = '', ...otherFields } = fields as Record<string, unknown>
    const queryFields = Object.fromEntries(new URLSearchParams(String(path).split('?')[1]))
    delete queryFields.token
    return { to, fields: { ...otherFields, ...queryFields } }
  })
}

const getStepName = (step: FlowStep) => (typeof step === 'function' ? step.name : String(step))
const quoteStepNames = (steps: FlowStep[]) => steps.map((step) => `"${getStepName(step)}"`).join(', ')

/** Tries to perform a step. Returns false if it isn't possible, for example because the button isn't visible. */
async function tryFlowStep(phone: Phone, step: FlowStep) {
  try {
    if (typeof step === 'function') await step(phone)
    else if (typeof step === 'string') await phone.tap(step)
    else await phone.fillIn(step[0], step[1])
    return true
  } catch {
    return false
  }
}

/**
 * Returns whether the page is still loading or changing. Observes the page for a number of frames instead of a fixed
 * time, because a busy machine renders them late.
 */
async function isStillChanging({ page, pendingRequestCount }: Phone, delayedReplies: number, frameCount: number) {
  if (pendingRequestCount > delayedReplies) return true
  return page.evaluate(async (frameCount) => {
    const previousChangeCount = globalThis.changeCount
    for (let frame = 0; frame < frameCount; frame++) await new Promise(requestAnimationFrame)
    return globalThis.changeCount > previousChangeCount
  }, frameCount)
}

/** How often to repeat a step or tap "重试" (retry) before the payment flow counts as stuck. */
const maxRetries = 4

interface FlowResult {
  submissions: Submission[]
  /** Messages that the app has shown. */
  messages: string[]
  /** Steps that had to be repeated. */
  repeatedSteps: FlowStep[]
  /** Describes which step wasn't possible. Undefined if the payment flow is complete. */
  stuck?: string
}

/**
 * Performs the steps of a payment flow. If a step isn't possible, first waits for the page, and then tries again like
 * an impatient user.
 *
 * Without `expected`, waits before each step until the page has loaded. With `expected`, performs the steps as fast as
 * possible, until the app has sent the last of the expected orders and payments.
 *
 * If one reply is delayed, pass `deliverLateReply`. This function calls it when the page can't continue without the
 * reply.
 */
async function performFlowSteps(
  phone: Phone,
  flow: PaymentFlow,
  expected?: Submission[],
  deliverLateReply?: () => void,
): Promise<FlowResult> {
  const { steps } = flow
  const result: FlowResult = { submissions: [], messages: [], repeatedSteps: [] }
  // A page with a countdown never stops changing, so don't wait forever.
  const deadline = Date.now() + 60_000
  let retryCount = 0
  let popupCloseButton = flow.popupCloseButton
  let submissionsBeforeLastStep = 0

  async function tapIfVisible(text: string) {
    const isVisible = await phone.locateText(text).first().isVisible()
    return isVisible && tryFlowStep(phone, text)
  }
  async function closePopup() {
    if (!popupCloseButton || !(await tapIfVisible(popupCloseButton))) return false
    popupCloseButton = undefined
    return true
  }
  async function hasSentExpectedSubmission() {
    result.submissions = await getOrdersAndPayments(phone)
    return result.submissions.some(({ to }) => to === expected?.at(-1)?.to)
  }
  async function describeStuckStep(step?: FlowStep) {
    const screenText = (await phone.page.locator('body').innerText()).replace(/\s+/g, ' ').slice(0, 300)
    const position = step ? `at the step "${getStepName(step)}"` : 'after the last step'
    return `stuck ${position}. Text on the screen: ${screenText}`
  }

  let stepIndex = 0
  while (stepIndex <= steps.length) {
    /** Undefined after the last step. The loop then only waits for the submission. */
    const step = steps[stepIndex]
    if (!expected) {
      await phone.waitUntilLoaded()
      await phone.waitForContent()
      await closePopup()
      const isLastStep = stepIndex === steps.length - 1
      if (isLastStep) submissionsBeforeLastStep = (await getOrdersAndPayments(phone)).length
    }

    const isDone = step ? await tryFlowStep(phone, step) : await hasSentExpectedSubmission()
    if (isDone) {
      stepIndex++
      continue
    }

    const delayedReplies = deliverLateReply ? 1 : 0
    const framesToObserve = step ? 30 : 90
    if (Date.now() < deadline && (await isStillChanging(phone, delayedReplies, framesToObserve))) {
      await new Promise((resolve) => setTimeout(resolve, 100))
      continue
    }

    if (!expected && !step) {
      const hasSentNothing = result.submissions.length === submissionsBeforeLastStep
      if (hasSentNothing) result.stuck = await describeStuckStep()
      break
    }
    if (await closePopup()) continue
    if (deliverLateReply) {
      deliverLateReply()
      deliverLateReply = undefined
      continue
    }
    if (retryCount++ === maxRetries) {
      result.stuck = await describeStuckStep(step)
      break
    }
    if (await tapIfVisible('重试')) {
      result.messages.push('重试')
      continue
    }
    // If the previous step can't be repeated, it has worked, and the page only needs more time.
    const previousStep = steps[stepIndex - 1]
    if (previousStep && (await tryFlowStep(phone, previousStep))) result.repeatedSteps.push(previousStep)
  }
  result.messages.push(...(await phone.page.evaluate(() => globalThis.shownMessages)))
  return result
}

/** Opens the first page of a payment flow on a new phone, and then calls `performFlowSteps`. */
async function runPaymentFlow(phone: Phone, flow: PaymentFlow, expected?: Submission[], deliverLateReply?: () => void) {
  const { path, query, storedValues = {} } = flow
  phone.timeout = 1500
  phone.page.setDefaultTimeout(1500)
  await phone.blockPictures()
  await phone.page.addInitScript(observeScreen)
  await phone.page.addInitScript((storedValues) => {
    for (const [key, value] of Object.entries(storedValues)) localStorage.setItem(key, JSON.stringify(value))
  }, storedValues)
  await phone.page.goto(`${phone.app}#${pageUrl(path, query)}`)
  return performFlowSteps(phone, flow, expected, deliverLateReply)
}

type OpenPhone = (user: { as: string }) => Promise<Phone>

/** API paths that the app requests at each start, whatever the user does. They have no influence on a payment. */
const pathsOfEachStart = ['/api/index/GetHttpName', '/api/user/setCid', '/api/consume_subscribe/getBatch']

/**
 * Runs a payment flow without any failures. Returns the orders and payments that the app sends, and the API paths from
 * which it reads data before. If the flow doesn't work, also returns the reason.
 */
export async function recordPaymentFlow(open: OpenPhone, way: PaymentFlow) {
  resetTables()
  resetFaultsAndRequests()
  const phone = await open(way)
  const { submissions, stuck, messages, repeatedSteps } = await runPaymentFlow(phone, way)
  const requestedPaths = [...new Set(receivedRequests.map(({ path }) => path))]
  const paths = requestedPaths.filter((path) => !isOrderOrPayment(path) && !pathsOfEachStart.includes(path))
  await phone.close()

  // A repeated step may have sent the order twice.
  const repetition = repeatedSteps.length ? `had to repeat the steps ${quoteStepNames(repeatedSteps)}` : undefined
  const problem = stuck ?? repetition
  return { submissions, paths, problem: problem && `${problem} · messages: ${messages.join(' | ')}` }
}

/**
 * Runs a payment flow in which one reply fails once. Returns a description of the problem if the app doesn't send
 * exactly the expected orders and payments, and undefined if everything is fine.
 */
export async function testFailureCase(
  open: OpenPhone,
  way: PaymentFlow,
  { path, failure }: FailureCase,
  expected: Submission[],
) {
  resetTables()
  resetFaultsAndRequests()
  let deliverLateReply: (() => void) | undefined
  if (failure === 'lost') setFault({ path, times: 1, lose: true })
  else if (failure === 'refused') setFault({ path, times: 1, refuse: '系统繁忙' })
  else setFault({ path, times: 1, delay: new Promise<void>((resolve) => (deliverLateReply = resolve)) })

  const phone = await open(way)
  const { submissions, messages, repeatedSteps, stuck } = await runPaymentFlow(phone, way, expected, deliverLateReply)
  deliverLateReply?.()
  await phone.close()
  // The failed reply causes errors in the console.
  phone.errors.length = 0

  const shownMessages = [...new Set(messages)].join(' | ')
  const problem = stuck ?? describeSubmissionDifferences(expected, submissions)
  if (problem) return `${problem} · messages: ${shownMessages}`
  if (repeatedSteps.length && !shownMessages) {
    return `shows no message, although the user has to repeat ${quoteStepNames(repeatedSteps)}`
  }
  return undefined
}

/**
 * Converts a value to text for a comparison. Replaces parts that differ each time: times, order numbers that contain a
 * time, and the port of the local server.
 */
const toComparableText = (value: unknown) =>
  JSON.stringify(value).replace(/ \d\d:\d\d(:\d\d)?|\b1[78]\d{8}\b|(?<=\bQH)\d{12}|localhost:\d+/g, '…')

/** Lists the API path and the fields of each submission, with one line for each of them. */
const toComparableLines = (submissions: Submission[]) =>
  submissions.flatMap(({ to, fields }) => {
    const fieldLines = Object.entries(fields).map(([name, value]) => `${name}=${toComparableText(value)}`)
    return [to, ...fieldLines]
  })

/** Describes how the submissions differ from the expected ones. Returns undefined if they are the same. */
function describeSubmissionDifferences(expected: Submission[], actual: Submission[]) {
  const expectedLines = toComparableLines(expected)
  const actualLines = toComparableLines(actual)
  const missingLines = expectedLines.filter((line) => !actualLines.includes(line))
  const additionalLines = actualLines.filter((line) => !expectedLines.includes(line))
  if (missingLines.length || additionalLines.length) {
    return `sends ${additionalLines.join(', ') || 'nothing'} instead of ${missingLines.join(', ') || 'nothing'}`
  }
  if (actualLines.length !== expectedLines.length) return 'sends the same order or payment more or less often'
  return undefined
}
