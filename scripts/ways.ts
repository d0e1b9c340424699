/**
 * Tests whether payments still work if a reply from the server fails: `npm run ways`. For each reply that a payment
 * depends on, the script runs the payment flow three times: with a lost reply, an error message, and a late reply. The
 * app must send the same order each time. The script also pays twice before the server has registered the first
 * payment. The app must then ask before the second payment.
 *
 * `npm run ways -- mall 8` only tests payment flows with "mall" in their name, and uses 8 phones at the same time.
 */
import { fork, type ChildProcess } from 'node:child_process'
import { preview } from 'vite'
import { createLocalServerPlugin } from '../server/plugin.ts'
import { createTokenForUser } from '../server/sessions.ts'
import { paymentFlows } from '../tests/ways.ts'
import { launchChromium } from './chromium.ts'
import {
  replyFailures,
  recordPaymentFlow,
  testFailureCase,
  testSecondPayment,
  type FailureCase,
} from './paymentFlow.ts'
import { createPhone } from './phone.ts'

type RecordedFlow = Awaited<ReturnType<typeof recordPaymentFlow>>

/**
 * A task for a child process: to record a payment flow without failures, to test it with a single failure, or to pay
 * twice.
 */
interface Job {
  /** Index of the payment flow in `paymentFlows`. */
  flowIndex: number
  /** The simulated failure. Undefined if the job records the payment flow. */
  failureCase?: FailureCase
  /** The orders and payments that the app sent while the payment flow was recorded. */
  expected?: RecordedFlow['submissions']
  /** Go through the payment flow twice before the server has registered the first payment. */
  payTwice?: boolean
}

const failureDescriptions = { lost: 'is lost', refused: 'is an error message', late: 'arrives late' }

/** Sends a message to the parent process. Undefined if this is the parent process. */
const sendToParent = process.send?.bind(process)
if (sendToParent) await runJobsFromParent(sendToParent)
else await testPaymentFlows()

/**
 * Runs in each child process. Starts a browser and a separate local server, and then runs the jobs that the parent
 * process sends.
 */
async function runJobsFromParent(sendToParent: (result: unknown) => unknown) {
  const server = await preview({
    configFile: false,
    build: { outDir: 'node_modules/.cache/town' },
    preview: { port: 0 },
    plugins: [createLocalServerPlugin()],
  })
  const appUrl = server.resolvedUrls!.local[0]!
  const browser = await launchChromium()
  const openPhone = ({ as }: { as: string }) => createPhone(browser, appUrl, createTokenForUser(as))

  async function runJob({
    flowIndex,
    failureCase,
    expected,
    payTwice,
  }: Job): Promise<RecordedFlow | string | undefined> {
    const flow = paymentFlows[flowIndex]!
    if (payTwice) return testSecondPayment(openPhone, flow).catch(String)
    if (failureCase) return testFailureCase(openPhone, flow, failureCase, expected!).catch(String)
    return recordPaymentFlow(openPhone, flow).catch((error) => ({ submissions: [], paths: [], problem: String(error) }))
  }
  // If there is no problem, send an empty string, because processes can't send undefined to each other.
  process.on('message', async (job: Job) => sendToParent((await runJob(job)) ?? ''))
  process.on('disconnect', () => process.exit())
  sendToParent('ready')
}

/** Reads the number of phones and the names of payment flows from the command line. */
function parseCommandLine() {
  const args = process.argv.slice(2)
  const names = args.filter((argument) => !Number(argument))
  const unknownName = names.find((searchText) => !paymentFlows.some(({ name }) => name.includes(searchText)))
  if (unknownName) {
    const flowNames = paymentFlows.map(({ name }) => `  ${name}`).join('\n')
    console.info(`No payment flow has "${unknownName}" in its name. Choose from these payment flows:\n${flowNames}`)
    process.exit(1)
  }
  return { phoneCount: Number(args.find(Number)) || 4, names }
}

/** Runs in the parent process. Distributes the jobs among child processes, and prints the problems that they find. */
async function testPaymentFlows() {
  const { phoneCount, names } = parseCommandLine()
  const isSelected = (flowName: string) => !names.length || names.some((name) => flowName.includes(name))
  const jobs: Job[] = paymentFlows.flatMap(({ name }, flowIndex) => (isSelected(name) ? [{ flowIndex }] : []))
  const flowCount = jobs.length
  let testedFailureCount = 0
  let problemCount = 0

  function describeCondition({ failureCase, payTwice }: Job) {
    if (payTwice) return ' if the user pays twice before the server has registered the first payment'
    if (!failureCase) return ', even without failures'
    return ` if the reply to ${failureCase.path} ${failureDescriptions[failureCase.failure]}`
  }

  function reportProblem(job: Job, problem: string) {
    problemCount++
    console.info(`"${paymentFlows[job.flowIndex]!.name}" doesn't work${describeCondition(job)}. ${problem}`)
  }

  /**
   * Adds a job that pays twice, and three jobs for each reply that the payment flow depends on, one for each failure.
   */
  function addFailureJobs(recordingJob: Job, { submissions, paths, problem }: RecordedFlow) {
    const lastSubmission = submissions.at(-1)
    if (problem || !lastSubmission) return reportProblem(recordingJob, problem ?? 'The app sends no order or payment.')

    const { flowIndex } = recordingJob
    const fields = JSON.stringify(lastSubmission.fields).slice(0, 160)
    console.info(
      `"${paymentFlows[flowIndex]!.name}" works without failures. The app sends this to ${lastSubmission.to}: ${fields}`,
    )
    jobs.push({ flowIndex, payTwice: true })
    for (const path of paths) {
      for (const failure of replyFailures) {
        jobs.push({ flowIndex, failureCase: { path, failure }, expected: submissions })
      }
    }
  }

  function handleResult(job: Job, result: unknown) {
    const isRecording = !job.failureCase && !job.payTwice
    if (isRecording) return addFailureJobs(job, result as RecordedFlow)
    if (job.failureCase) testedFailureCount++
    if (result) reportProblem(job, String(result))
    return undefined
  }

  const idleProcesses: ChildProcess[] = []
  let runningJobCount = 0
  await new Promise<void>((resolve) => {
    function startJobs() {
      while (idleProcesses.length && jobs.length) {
        const childProcess = idleProcesses.pop()!
        const job = jobs.shift()!
        runningJobCount++
        childProcess.once('message', (result) => {
          runningJobCount--
          idleProcesses.push(childProcess)
          handleResult(job, result)
          startJobs()
        })
        childProcess.send(job)
      }
      if (!jobs.length && !runningJobCount) resolve()
    }
    for (let count = 0; count < phoneCount; count++) {
      const childProcess = fork(import.meta.filename)
      childProcess.once('message', () => {
        idleProcesses.push(childProcess)
        startJobs()
      })
    }
  })
  for (const childProcess of idleProcesses) childProcess.disconnect()

  console.info(
    `Finished. Payment flows: ${flowCount}, simulated failures: ${testedFailureCount}, problems: ${problemCount}.`,
  )
  process.exitCode = problemCount ? 1 : 0
}
