import { api, type Reply } from '@/api'
import { validateRecord } from '@/api/request'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { BashuStudent, DlStudent, DonglStudent, PlatformStudent, SxStudent } from './records'
import { toCardTransaction } from './toCardTransaction'

/*
 * Schools use different systems for their campus cards, with which students pay in the canteen. This file gives all card
 * systems the same interface. Their names (SX, DL, Dongl, Fengx, Bashu) come from the API methods.
 */

/** Login data of a campus card. */
export interface CardLogin {
  /** Merchant id of the school. */
  schoolId: Numeric
  /** Code of the school, such as "099". */
  schoolCode: string
  account: string
  password: string
}

/** Purchase with a campus card, or a top-up of the card. */
export interface CardTransaction {
  time: string
  description: string
  /** Amount in yuan with its sign, such as "-12.50". */
  amount: string
  /** Show the amount in red, because the student has spent money. */
  isExpense: boolean
}

/** Campus card of a student, in the same format for all card systems. */
export interface CampusCard {
  /** Number that tells the parent whose card this is. Some card systems show only its last four digits. */
  number: string
  /** Name of the student. */
  name: string
  balance: string
  /** Reason why the card can't be used. Empty for a usable card, which can be reported as lost. */
  blockedReason: string
  /** Returns the reason why the card can't be topped up at the given time, or an empty text if it can. */
  findTopUpError: (now: Date) => string
  /** Account number that a top-up order names. */
  topUpAccount: Numeric
  /** Login with which this card was loaded. The user may have logged in to another card since then. */
  login: CardLogin
  system: CardSystem
  reportLoss: () => Promise<Reply<unknown>>
}

interface CardSystemOptions {
  /** Texts of the login form. The form asks for a password only if there is a placeholder for it. */
  loginForm: { title: string; accountPlaceholder: string; passwordPlaceholder?: string }
  /**
   * Number that identifies the card system in a top-up order. Card systems without a number are topped up with a normal
   * order of the platform.
   */
  schoolType?: 1 | 2 | 3 | 4
  /** Always open the WeChat mini program for a top-up, even if the school accepts payments in the app. */
  requiresMiniProgram?: true
  /** Reports a card as lost without loading the card first. */
  reportLossByLogin?: (login: CardLogin) => Promise<Reply<unknown>>
}

export interface CardSystem extends CardSystemOptions {
  loadCard: (login: CardLogin) => Promise<Reply<CampusCard | undefined>>
  /** Loads the recent purchases and top-ups of a card. */
  loadTransactions: (login: CardLogin) => Promise<Reply<CardTransaction[]>>
}

/** Requests and conversions from which `createCardSystem` builds a card system. */
interface CardSystemDefinition<Student> extends CardSystemOptions {
  loadStudent: (login: CardLogin) => Promise<Reply<Student | null | undefined>>
  toCard: (student: Student, login: CardLogin) => Omit<CampusCard, 'login' | 'system' | 'reportLoss'>
  /**
   * Loads the recent transactions of a card. The first call has no `student`, because it runs while the student is still
   * loading. Return undefined if the request needs the student, and the function is called again with the student.
   */
  loadTransactions: (login: CardLogin, student?: Student) => Promise<Reply<CardTransaction[]>> | undefined
  reportLoss: (login: CardLogin, student: Student) => Promise<Reply<unknown>>
}

function createCardSystem<Student extends object>(definition: CardSystemDefinition<Student>) {
  const { loadStudent, toCard, loadTransactions, reportLoss, ...options } = definition
  const system: CardSystem = {
    ...options,
    async loadCard(login) {
      const reply = await loadStudent(login)
      const student = reply.code === 1 && validateRecord(reply.data)
      if (!student) return { ...reply, data: undefined }
      const card = { ...toCard(student, login), login, system, reportLoss: () => reportLoss(login, student) }
      return { ...reply, data: card }
    },
    async loadTransactions(login) {
      const requestWithoutStudent = loadTransactions(login)
      const reply = await loadStudent(login)
      const student = reply.code === 1 && validateRecord(reply.data)
      // Ignore the transactions if the card doesn't exist.
      const transactions = student && (await (requestWithoutStudent ?? loadTransactions(login, student)))
      return transactions || { ...reply, data: [] }
    },
  }
  return system
}

/** Waits for a reply and replaces its data with the part that `select` returns, or with undefined after a failure. */
async function selectReplyData<Data, Part>(request: Promise<Reply<Data>>, select: (data: Data) => Part) {
  const reply = await request
  return { ...reply, data: reply.code === 1 ? select(validateRecord(reply.data)) : undefined }
}

/**
 * Returns the transactions of a card system with the newest first. The card system sends them with the oldest first, and
 * sends a single transaction without an array.
 */
function sortNewestFirst<Transaction>(transactions?: Transaction | Transaction[] | null) {
  if (Array.isArray(transactions)) return arrayOrEmpty<Transaction>(transactions).reverse()
  if (!transactions || !Object.keys(transactions).length) return []
  return [transactions]
}

/** Waits for the transactions of a card system and converts each of them. Skips array items that aren't records. */
async function convertTransactionsReply<Data, Transaction>(
  request: Promise<Reply<Data>>,
  selectTransactions: (data: Data) => Transaction[],
  convert: (transaction: Transaction) => CardTransaction,
) {
  const reply = await selectReplyData(request, selectTransactions)
  const transactions = (reply.data ?? []).filter((transaction) => typeof transaction === 'object')
  return { ...reply, data: transactions.map(convert) }
}

const usableStatus = '正常'
const lostCardMessage = '您已处于挂失状态'
const lostCardTopUpError = '账户挂失无法充值'
const unknownValue = '–'

/** Returns only the last four digits of a card number, such as "***0131". */
const maskCardNumber = (cardNumber?: Numeric) => `***${String(cardNumber ?? '').slice(-4)}`

/** Formats cents as yuan. Returns a dash if the card system hasn't sent a number. */
function formatCentsAsYuan(cents?: Numeric) {
  const isKnown = toText(cents) !== '' && Number.isFinite(Number(cents))
  return isKnown ? toYuan(Number(cents)) : unknownValue
}

/**
 * Returns the status of a card that can't be used, or an empty text for a usable card. A card with an unknown status
 * counts as blocked and gets a dash.
 */
function getBlockedReason(status?: string) {
  if (status === usableStatus) return ''
  return toText(status) || unknownValue
}

const toUnixSeconds = (time: Date | number) => Math.floor(Number(time) / 1000)

/** Returns the limits of the last two weeks in Unix seconds, for requests that load recent transactions. */
function getLastTwoWeeks(now = Date.now()) {
  return {
    start: toUnixSeconds(now - 14 * 24 * 3600_000),
    startOfToday: toUnixSeconds(new Date(now).setHours(0, 0, 0, 0)),
    now: toUnixSeconds(now),
  }
}

const sxSystem = createCardSystem<SxStudent>({
  loginForm: { title: '输入学号查询', accountPlaceholder: '饭卡账号', passwordPlaceholder: '饭卡密码' },
  schoolType: 1,
  loadStudent: ({ account, password }) => api.school.SXSearchStudent({ acc_no: account, acc_pwd: password }),
  toCard: ({ ACC_NO = '', ACC_NAME, ACC_STATE, ACC_MONEY }) => ({
    number: toText(ACC_NO),
    name: toText(ACC_NAME),
    balance: formatCentsAsYuan(ACC_MONEY),
    blockedReason: getBlockedReason(ACC_STATE),
    findTopUpError(now) {
      if (now.getHours() < 7 || now.getHours() > 22) return '23：00--07：00，无法充值'
      return ACC_STATE === usableStatus ? '' : `您处于${toText(ACC_STATE)}状态无法充值`
    },
    topUpAccount: ACC_NO,
  }),
  loadTransactions({ account, password }) {
    const { start, now } = getLastTwoWeeks()
    return convertTransactionsReply(
      api.school.SXStudentPayDetail({ acc_no: account, acc_pwd: password, start_time: start, end_time: now }),
      (data) => sortNewestFirst(data?.OUT),
      toCardTransaction.SX,
    )
  },
  reportLoss: ({ account, password }) => api.school.SXStudentLost({ acc_no: account, acc_pwd: password }),
})

const dlSystem = createCardSystem<DlStudent>({
  loginForm: { title: '输入身份证号查询', accountPlaceholder: '身份证号' },
  schoolType: 2,
  loadStudent: ({ schoolId, account }) =>
    selectReplyData(api.school.DLSearchStudent({ fueling_id: schoolId, acc_no: account }), (data) => data?.data),
  toCard({ accNum = '', accName, idNo, cardStatusNum, balance }) {
    const isLost = Number(cardStatusNum) !== 1
    return {
      number: maskCardNumber(idNo),
      name: toText(accName),
      balance: toText(balance),
      blockedReason: isLost ? lostCardMessage : '',
      findTopUpError: () => (isLost ? lostCardTopUpError : ''),
      topUpAccount: accNum,
    }
  },
  loadTransactions(_login, student) {
    if (!student) return undefined
    // The card system doesn't have today's transactions yet.
    const { start, startOfToday } = getLastTwoWeeks()
    return convertTransactionsReply(
      api.school.DLSearchPay({ acc_no: student.accNum, start_time: start, end_time: startOfToday }),
      (data) => sortNewestFirst(data?.data?.list),
      toCardTransaction.DL,
    )
  },
  reportLoss: ({ schoolId }, { accNum }) => api.school.DLstudentLost({ acc_no: accNum, fueling_id: schoolId }),
})

/** Creates one of two card systems that use the same records but have separate API methods. */
const createDonglSystem = (methodPrefix: 'DonL' | 'Fengx', schoolType: 3 | 4) =>
  createCardSystem<DonglStudent>({
    loginForm: { title: '输入学生充值账号', accountPlaceholder: '账号' },
    schoolType,
    loadStudent: ({ schoolId, account }) =>
      selectReplyData(
        api.school[`${methodPrefix}SearchStudent`]({ fueling_id: schoolId, acc_no: account }),
        (data) => data?.data,
      ),
    toCard: ({ accountno = '', empname, cardstat, cardje }) => ({
      number: maskCardNumber(accountno),
      name: toText(empname),
      balance: formatCentsAsYuan(cardje),
      blockedReason: getBlockedReason(cardstat),
      findTopUpError: () => (cardstat === '挂失' ? lostCardTopUpError : ''),
      topUpAccount: accountno,
    }),
    loadTransactions({ account }) {
      const { start, now } = getLastTwoWeeks()
      return convertTransactionsReply(
        api.school[`${methodPrefix}SearchPay`]({ acc_no: account, start_time: start, end_time: now }),
        (data) => sortNewestFirst(data?.data?.JYdetail),
        toCardTransaction.Dongl,
      )
    },
    reportLoss: ({ schoolId, account }) =>
      api.school[`${methodPrefix}studentLost`]({ acc_no: account, fueling_id: schoolId }),
  })

const studentNumberForm = { title: '输入学号查询', accountPlaceholder: '学号' }

const bashuSystem = createCardSystem<BashuStudent>({
  loginForm: studentNumberForm,
  requiresMiniProgram: true,
  loadStudent: ({ schoolId, account }) =>
    selectReplyData(api.school.searchBashuStudent({ school_id: schoolId, acc_no: account }), (data) => data?.info?.obj),
  toCard({ code, name, acctAmt, status, acctId = '' }) {
    const isUsable = toText(status)[2] === '0'
    return {
      number: toText(code),
      name: toText(name),
      balance: toText(acctAmt),
      // A card without a status can't be topped up, but the user can report it as lost.
      blockedReason: isUsable || !status ? '' : lostCardMessage,
      findTopUpError: () => (isUsable ? '' : lostCardTopUpError),
      topUpAccount: acctId,
    }
  },
  loadTransactions(_login, student) {
    if (!student) return undefined
    return convertTransactionsReply(
      api.school.shearBashuLog({ custId: student.custId, custMemberId: student.custMemberId }),
      (data) => arrayOrEmpty(data?.info?.objs),
      toCardTransaction.Bashu,
    )
  },
  reportLoss: ({ schoolId }, { acctId, custMemberId, acctType, cardId, acctIdx }) =>
    api.school.guashiToBashu({ school_id: schoolId, acc_no: acctId, custMemberId, acctType, cardId, acctIdx }),
})

const unknownStudentName = '人员不存在'

const reportPlatformCardLoss = ({ schoolCode, account }: CardLogin) =>
  api.school.Qreport({ sc_code: schoolCode, code: account })

/** Campus cards of the platform itself, for schools without a card system of their own. */
export const platformSystem = createCardSystem<PlatformStudent>({
  loginForm: studentNumberForm,
  async loadStudent({ schoolCode, account }) {
    const reply = await api.school.QgetMoney({ sc_code: schoolCode, code: account })
    // For an unknown student number, the server reports success and sends the error message as the student's name.
    const isUnknown = reply.data?.name === unknownStudentName
    return isUnknown ? { code: 0, msg: unknownStudentName, data: null } : reply
  },
  toCard: ({ code, name, balance }, { account }) => ({
    number: toText(code),
    name: toText(name),
    balance: toText(balance),
    blockedReason: '',
    findTopUpError: () => (name ? '' : '学生信息有误'),
    topUpAccount: account,
  }),
  loadTransactions({ schoolCode, account }) {
    const { start, now } = getLastTwoWeeks()
    return convertTransactionsReply(
      api.school.Qorderdetail({ sc_code: schoolCode, code: account, start, end: now }),
      (data) => arrayOrEmpty(data?.data),
      toCardTransaction.platform,
    )
  },
  reportLoss: reportPlatformCardLoss,
  reportLossByLogin: reportPlatformCardLoss,
})

const systemsBySchoolId: Record<number, CardSystem> = {
  2356: sxSystem,
  2359: dlSystem,
  2329: createDonglSystem('DonL', 3),
  2313: createDonglSystem('Fengx', 4),
}

/** Returns the card system of a school. `usesBashu` only counts for schools whose card system isn't fixed by their id. */
export const getCardSystem = (schoolId: Numeric, usesBashu: boolean) =>
  systemsBySchoolId[Number(schoolId)] ?? (usesBashu ? bashuSystem : platformSystem)
