import { receivedRequests, resetFaultsAndRequests, setFault } from '../server/faults.ts'
import { resetTables } from '../server/tables.ts'
import { needsIdempotencyKey } from '../src/api/idempotency.ts'
import type { Stored } from '../src/common/storage.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { pageUrl, type QueryValues } from '../src/runtime/pageUrl.ts'
import type { Phone } from './phone.ts'

/**
 * One step of a payment flow. It's either the text of a button to tap, a form field with the text to enter, or a
 * function that does something else.
 */
export type FlowStep = string | readonly [field: string | RegExp, text: string] | ((phone: Phone) => Promise<unknown>)

/** The steps that a user takes to order or pay for something. */
export interface PaymentFlow {
  name: string
  /** Nickname or phone number of the user. */
  as: string
  /** The page where the payment flow begins. */
  path: PagePath
  query?: QueryValues
  /** Values that earlier pages would have saved in the local storage. */
  storedValues?: Partial<Stored>
  /** The last step sends the order or the payment. */
  steps: FlowStep[]
  /** Text of the button that closes the page's pop-up, if the page opens one automatically. */
  popupCloseButton?: string
  /** How the user tries to pay a second time, if the same steps aren't possible any more. */
  secondAttempt?: Pick<PaymentFlow, 'path' | 'query' | 'steps'>
  /** After the payment, the page no longer offers to pay, even if the server hasn't registered the payment yet. */
  showsOrderAsPaid?: boolean
}

/** How a reply from the server can fail: it's lost, it contains an error message, or it arrives late. */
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
  /** How many changes of the document the page has observed. */
  var changeCount: number
}

/** Records the texts of toasts and dialogs, and counts all changes of the document. This function runs in the page. */
function observeScreen() {
  globalThis.shownMessages = []
  globalThis.changeCount = 0
  const isInCountdown = ({ target }: MutationRecord) =>
    (target instanceof Element ? target : target.parentElement)?.closest('.van-count-down')
  const recordChange = (mutations: MutationRecord[]) => {
    // A countdown still changes every second after the page has loaded.
    if (mutations.every(isInCountdown)) return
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
 * Returns whether requests to an API path send an order or a payment. All these requests have an idempotency key, but
 * so do a few requests that only read data.
 */
function isOrderOrPayment(path: string) {
  const onlyReadsData = /\/(get|search)|List/.test(path)
  return needsIdempotencyKey(path) && !onlyReadsData
}

/** Returns the data of all calls that have opened the operator's WeChat mini program. It handles WeChat payments. */
const getMiniProgramCalls = ({ page }: Phone) =>
  page.evaluate(() => {
    const { lumaro } = window as unknown as { lumaro?: { getMockCalls?(service: string): object[] } }
    return lumaro?.getMockCalls?.('miniProgram') ?? []
  })

/**
 * Returns all orders and payments that the app has sent so far. Leaves out the login tokens, because each phone has its
 * own token.
 */
async function getOrdersAndPayments(phone: Phone): Promise<Submission[]> {
  const miniProgramCalls = await getMiniProgramCalls(phone)
  const submittingRequests = receivedRequests.filter(({ path }) => isOrderOrPayment(path))
  const submissions = [
    ...submittingRequests.map(({ path, fields }) => ({ to: path, fields })),
    ...miniProgramCalls.map((fields) => ({ to: '微信小程序', fields })),
  ]
  return submissions.map(({ to, fields }) => {
    // The app passes most values to the mini program in the query of a page path.
    const { token: _, path = '', ...otherFields } = fields as Record<string, unknown>
    const queryFields = Object.fromEntries(new URLSearchParams(String(path).split('?')[1]))
    delete queryFields.token
    return { to, fields: { ...otherFields, ...queryFields } }
  })
}

const getStepName = (step: FlowStep) => (typeof step === 'function' ? step.name : String(step))
const quoteStepNames = (steps: FlowStep[]) => steps.map((step) => `"${getStepName(step)}"`).join(', ')

/** Tries to perform a step. Returns false if that fails, for example because the button isn't visible. */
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
 * time, because a busy machine renders fewer frames per second.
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
  /** Steps that the user had to repeat. */
  repeatedSteps: FlowStep[]
  /** Says at which step the payment flow got stuck. Undefined if the payment flow is complete. */
  stuckMessage?: string
}

/**
 * Performs the steps of a payment flow. If a step fails, waits until the page stops changing, and then tries again like
 * an impatient user.
 *
 * Without `expected`, waits before each step until the page has loaded. With `expected`, performs the steps as fast as
 * possible, until the app has sent the last of the expected orders and payments.
 *
 * If the server delays a reply, pass `deliverLateReply` to make the server send it. This function calls
 * `deliverLateReply` when the page can't continue without the reply.
 */
async function performFlowSteps(
  phone: Phone,
  flow: PaymentFlow,
  expected?: Submission[],
  deliverLateReply?: () => void,
): Promise<FlowResult> {
  const { steps } = flow
  const isRecording = !expected
  const result: FlowResult = { submissions: [], messages: [], repeatedSteps: [] }
  // Don't wait forever if the page never stops changing.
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
  /** Returns whether the app has sent the last expected order or payment. Always false if none is expected. */
  async function hasSentExpectedSubmission() {
    result.submissions = await getOrdersAndPayments(phone)
    return result.submissions.some(({ to }) => to === expected?.at(-1)?.to)
  }
  async function describeStuckStep(step?: FlowStep) {
    const screenText = (await phone.page.locator('body').innerText()).replace(/\s+/g, ' ').slice(0, 300)
    const position = step ? `at the step "${getStepName(step)}"` : 'after the last step'
    return `The payment flow is stuck ${position}. Text on the screen: "${screenText}"`
  }

  let stepIndex = 0
  while (stepIndex <= steps.length) {
    /** The current step. Undefined after the last step, when the loop only waits for the order or the payment. */
    const step = steps[stepIndex]
    if (isRecording) {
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
    // Give the app more time to send the order or the payment than to show the next button.
    const framesToObserve = step ? 30 : 90
    if (Date.now() < deadline && (await isStillChanging(phone, delayedReplies, framesToObserve))) {
      await new Promise((resolve) => setTimeout(resolve, 100))
      continue
    }

    if (isRecording && !step) {
      // The page has stopped changing after the last step, so the app won't send any more orders or payments.
      const hasSentNothing = result.submissions.length === submissionsBeforeLastStep
      if (hasSentNothing) result.stuckMessage = await describeStuckStep()
      break
    }
    if (await closePopup()) continue
    if (deliverLateReply) {
      deliverLateReply()
      deliverLateReply = undefined
      continue
    }
    if (retryCount === maxRetries) {
      result.stuckMessage = await describeStuckStep(step)
      break
    }
    retryCount++
    if (await tapIfVisible('重试')) {
      result.messages.push('重试')
      continue
    }
    // Repeat the previous step if its button is still there. Otherwise, the step has worked, and the page is just slow.
    const previousStep = steps[stepIndex - 1]
    if (previousStep && (await tryFlowStep(phone, previousStep))) result.repeatedSteps.push(previousStep)
  }
  result.messages.push(...(await phone.page.evaluate(() => globalThis.shownMessages)))
  return result
}

interface RunOptions {
  expected?: Submission[]
  deliverLateReply?: () => void
  /** Called after the app has started. */
  beforeSteps?: (phone: Phone) => Promise<unknown>
}

/** Opens the first page of a payment flow on a new phone, and then calls `performFlowSteps`. */
async function runPaymentFlow(
  phone: Phone,
  flow: PaymentFlow,
  { expected, deliverLateReply, beforeSteps }: RunOptions = {},
) {
  const { path, query, storedValues = {} } = flow
  // Let each step fail quickly, because `performFlowSteps` tries again.
  phone.timeout = 1500
  phone.page.setDefaultTimeout(1500)
  await phone.blockPictures()
  await phone.page.addInitScript(observeScreen)
  await phone.page.addInitScript((storedValues) => {
    for (const [key, value] of Object.entries(storedValues)) localStorage.setItem(key, JSON.stringify(value))
  }, storedValues)
  await phone.page.goto(`${phone.app}#${pageUrl(path, query)}`)
  await beforeSteps?.(phone)
  return performFlowSteps(phone, flow, expected, deliverLateReply)
}

type OpenPhone = (user: { as: string }) => Promise<Phone>

/**
 * Makes WeChat report all payments as successful without informing the server. In reality, the server registers a
 * payment some seconds after the app has received the result.
 */
async function reportPaymentsOnlyToApp({ page }: Phone) {
  await page.waitForFunction(() => 'lumaro' in window)
  await page.evaluate(() => {
    window.lumaro.setMockResult('miniProgram', 'paid')
    window.lumaro.setMockResult('weChatPay', { paid: true })
  })
}

/** Returns how often the app has opened WeChat for a payment. */
const countWeChatPayments = ({ page }: Phone) =>
  page.evaluate(() =>
    ['miniProgram', 'weChatPay'].reduce((sum, service) => sum + window.lumaro.getMockCalls(service).length, 0),
  )

/**
 * Goes through a payment flow twice before the server has registered the first payment. Returns a description of the
 * problem if the app opens WeChat a second time without a question. Returns undefined if the app asks first, or if the
 * payment flow doesn't use WeChat.
 */
export async function testSecondPayment(openPhone: OpenPhone, flow: PaymentFlow) {
  resetTables()
  resetFaultsAndRequests()
  const phone = await openPhone(flow)
  try {
    const { stuckMessage, messages } = await runPaymentFlow(phone, flow, { beforeSteps: reportPaymentsOnlyToApp })
    if (stuckMessage) return `${stuckMessage}. ${describeMessages(messages)}`
    const firstPaymentCount = await countWeChatPayments(phone)
    if (!firstPaymentCount) return undefined

    await phone.page.evaluate(() => (globalThis.shownMessages = []))
    const secondFlow = { ...flow, ...flow.secondAttempt }
    await phone.relaunch(secondFlow.path, secondFlow.query)
    const secondAttempt = await performFlowSteps(phone, secondFlow)
    const hasPaidTwice = (await countWeChatPayments(phone)) > firstPaymentCount
    if (hasPaidTwice) return 'The app opens WeChat a second time without a question'
    const hasAsked = secondAttempt.messages.some((message) => /支付完成了吗|已支付成功/.test(message))
    if (hasAsked || flow.showsOrderAsPaid) return undefined
    const problem = secondAttempt.stuckMessage ?? 'The app neither pays nor asks'
    return `The second payment doesn't reach the question. ${problem}. ${describeMessages(secondAttempt.messages)}`
  } finally {
    await phone.close()
    phone.errors.length = 0
  }
}

/** API paths that the app requests whenever it starts. The replies don't affect payments. */
const startupPaths = ['/api/index/GetHttpName', '/api/user/setCid', '/api/consume_subscribe/getBatch']

/**
 * Runs a payment flow without any failures. Returns the orders and payments that the app sends, and the API paths from
 * which it reads data. If the payment flow doesn't work, also returns a description of the problem.
 */
export async function recordPaymentFlow(openPhone: OpenPhone, flow: PaymentFlow) {
  resetTables()
  resetFaultsAndRequests()
  const phone = await openPhone(flow)
  const { submissions, stuckMessage, messages, repeatedSteps } = await runPaymentFlow(phone, flow)
  const requestedPaths = [...new Set(receivedRequests.map(({ path }) => path))]
  const paths = requestedPaths.filter((path) => !isOrderOrPayment(path) && !startupPaths.includes(path))
  await phone.close()

  let problem = stuckMessage
  // A repeated step may have sent the order twice.
  if (!problem && repeatedSteps.length) problem = `The user has to repeat steps: ${quoteStepNames(repeatedSteps)}`
  return { submissions, paths, problem: problem && `${problem}. ${describeMessages(messages)}` }
}

/**
 * Runs a payment flow in which one reply fails once. Returns undefined if the app still sends exactly the expected
 * orders and payments. Otherwise, returns a description of the problem.
 */
export async function testFailureCase(
  openPhone: OpenPhone,
  flow: PaymentFlow,
  { path, failure }: FailureCase,
  expected: Submission[],
) {
  resetTables()
  resetFaultsAndRequests()
  let deliverLateReply: (() => void) | undefined
  if (failure === 'lost') setFault({ path, times: 1, lose: true })
  else if (failure === 'refused') setFault({ path, times: 1, refuse: '系统繁忙' })
  else setFault({ path, times: 1, delay: new Promise<void>((resolve) => (deliverLateReply = resolve)) })

  const phone = await openPhone(flow)
  const result = await runPaymentFlow(phone, flow, { expected, deliverLateReply })
  deliverLateReply?.()
  await phone.close()
  // The failed reply causes errors in the console.
  phone.errors.length = 0

  const { submissions, messages, repeatedSteps, stuckMessage } = result
  const problem = stuckMessage ?? describeSubmissionDifferences(expected, submissions)
  if (problem) return `${problem}. ${describeMessages(messages)}`
  if (repeatedSteps.length && !messages.length) {
    return `The user has to repeat steps, but the app shows no message: ${quoteStepNames(repeatedSteps)}`
  }
  return undefined
}

function describeMessages(messages: string[]) {
  const quotedMessages = [...new Set(messages)].map((message) => `"${message}"`)
  return quotedMessages.length ? `Messages in the app: ${quotedMessages.join(', ')}` : 'The app has shown no message.'
}

/**
 * Converts a value to text for a comparison. Replaces everything that differs between two runs: times, order numbers
 * that contain a time, the IDs of new rows, and the port of the local server.
 */
const toComparableText = (value: unknown) =>
  JSON.stringify(value).replace(/ \d\d:\d\d(:\d\d)?|\b1[78]\d{8}\b|(?<=\bQH)\d{12}|4\d{7}\b|localhost:\d+/g, '…')

/** Returns one line with the recipient of each submission, followed by one line for each of its fields. */
const toComparableLines = (submissions: Submission[]) =>
  submissions.flatMap(({ to, fields }) => {
    const fieldLines = Object.entries(fields).map(([name, value]) => `${name}=${toComparableText(value)}`)
    return [to, ...fieldLines]
  })

/** Describes how the submissions differ from the expected ones. Returns undefined if they are the same. */
export function describeSubmissionDifferences(expected: Submission[], actual: Submission[]) {
  const expectedLines = toComparableLines(expected)
  const actualLines = toComparableLines(actual)
  const missingLines = expectedLines.filter((line) => !actualLines.includes(line))
  const additionalLines = actualLines.filter((line) => !expectedLines.includes(line))
  if (missingLines.length || additionalLines.length) {
    return `The app sends ${additionalLines.join(', ') || 'nothing'} instead of ${missingLines.join(', ') || 'nothing'}`
  }
  if (actualLines.length !== expectedLines.length)
    return 'The app sends the same order or payment more or less often than expected'
  return undefined
}
