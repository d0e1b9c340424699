import { api, type Reply } from '@/api'
import { validateRecord } from '@/api/request'
import { arrayOrEmpty, hasContent, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { BashuStudent, DlStudent, DonglStudent, PlatformStudent, SxStudent } from './records'
import { toCardTransaction } from './toCardTransaction'

/*
 * Students pay in the canteen with a campus card. Schools manage these cards in different card systems: SX, DL, Dongl,
 * Fengx, Bashu or the platform's own system. This file gives all of them the same interface.
 */

/** Login for a student's campus card. */
export interface CardLogin {
  /** Merchant id of the school. */
  schoolId: Numeric
  /** Short code of the school, such as "099". */
  schoolCode: string
  /** Depends on the card system: a student number, a card number or an ID card number. */
  account: string
  password: string
}

/** A campus card transaction: a purchase or a top-up. */
export interface CardTransaction {
  time: string
  description: string
  /** Amount in yuan with its sign, such as "-12.50". */
  amount: string
  /** Whether to show the amount in red, because the student has spent money. */
  isExpense: boolean
}

/** A student's campus card, in the same format for all card systems. */
export interface CampusCard {
  /** Card number for display. For some card systems, only the last four digits are visible. */
  number: string
  /** The student's name. */
  name: string
  /** Balance in yuan, or a dash if it's unknown. */
  balance: string
  /** Reason why the card can't be used, such as "挂失" (reported as lost). Empty for a usable card. */
  blockedReason: string
  /** Returns an error message if the card can't be topped up at the given time, otherwise an empty string. */
  findTopUpError: (now: Date) => string
  /** Number that identifies the card in top-up orders. */
  topUpAccount: Numeric
  /** The login that loaded this card. The user may have logged in to another card since then. */
  login: CardLogin
  system: CardSystem
  reportLoss: () => Promise<Reply<unknown>>
}

interface CardSystemOptions {
  /** Title and placeholders of the login form. Without `passwordPlaceholder`, the form has no password field. */
  loginForm: { title: string; accountPlaceholder: string; passwordPlaceholder?: string }
  /** Identifies the card system in top-up orders. Without it, top-ups use the platform's normal orders. */
  schoolType?: 1 | 2 | 3 | 4
  /** Always pay for top-ups in the WeChat mini program, even if the school accepts payments in the app. */
  requiresMiniProgram?: true
  /** Reports a card as lost without loading it first. Only some card systems support this. */
  reportLossByLogin?: (login: CardLogin) => Promise<Reply<unknown>>
}

export interface CardSystem extends CardSystemOptions {
  loadCard: (login: CardLogin) => Promise<Reply<CampusCard | undefined>>
  /** Loads the recent purchases and top-ups of a card. */
  loadTransactions: (login: CardLogin) => Promise<Reply<CardTransaction[]>>
}

/** API requests and conversions of one card system. `Student` is the format in which the system returns a card. */
interface CardSystemDefinition<Student> extends CardSystemOptions {
  loadStudent: (login: CardLogin) => Promise<Reply<Student | null | undefined>>
  toCard: (student: Student, login: CardLogin) => Omit<CampusCard, 'login' | 'system' | 'reportLoss'>
  /**
   * Loads a card's recent transactions. Called without `student` at first, while the student is still loading. If the
   * request needs the student, return undefined. The function is then called again with the student.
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
      const student = reply.code === 1 ? validateRecord(reply.data) : undefined
      if (!student) return { ...reply, data: undefined }
      const card = { ...toCard(student, login), login, system, reportLoss: () => reportLoss(login, student) }
      return { ...reply, data: card }
    },
    async loadTransactions(login) {
      const requestWithoutStudent = loadTransactions(login)
      const reply = await loadStudent(login)
      const student = reply.code === 1 ? validateRecord(reply.data) : undefined
      const emptyReply = { ...reply, data: [] }
      // Without a student there is no card, so ignore the transactions.
      if (!student) return emptyReply
      return requestWithoutStudent ?? loadTransactions(login, student) ?? emptyReply
    },
  }
  return system
}

/**
 * Waits for a reply and replaces its `data` with the part that `getNestedData` returns. Most card systems wrap the data
 * that the app needs in other objects. If the request fails, `data` is undefined.
 */
async function unwrapReplyData<Data, NestedData>(
  request: Promise<Reply<Data>>,
  getNestedData: (data: Data) => NestedData,
) {
  const reply = await request
  if (reply.code !== 1) return { ...reply, data: undefined }
  return { ...reply, data: getNestedData(validateRecord(reply.data)) }
}

/**
 * Converts a card system's transactions to an array, newest first. The card system sends the oldest transaction first,
 * and a single transaction without an array.
 */
function toNewestFirstTransactions<Transaction>(transactions?: Transaction | Transaction[] | null) {
  if (Array.isArray(transactions)) return arrayOrEmpty<Transaction>(transactions).reverse()
  // The server may send an empty object instead of an empty array.
  if (!transactions || !hasContent(transactions)) return []
  return [transactions]
}

/** Waits for a card system's reply and converts its transactions for display. Skips items that aren't objects. */
async function toCardTransactionsReply<Data, Transaction>(
  request: Promise<Reply<Data>>,
  getTransactions: (data: Data) => Transaction[],
  convertTransaction: (transaction: Transaction) => CardTransaction,
) {
  const reply = await unwrapReplyData(request, getTransactions)
  const validTransactions = (reply.data ?? []).filter((transaction) => typeof transaction === 'object')
  return { ...reply, data: validTransactions.map(convertTransaction) }
}

const usableStatus = '正常'
const lostCardMessage = '您已处于挂失状态'
const lostCardTopUpError = '账户挂失无法充值'
const unknownValue = '–'

/** Masks all but the last four digits of a card number: "***0131". */
const maskCardNumber = (cardNumber?: Numeric) => `***${String(cardNumber ?? '').slice(-4)}`

/** Formats a balance in cents as yuan, such as "12.50". Returns a dash if the balance is missing or invalid. */
function formatCardBalance(cents?: Numeric) {
  const isValidAmount = toText(cents) !== '' && Number.isFinite(Number(cents))
  return isValidAmount ? toYuan(Number(cents)) : unknownValue
}

/** Returns why a card is blocked, such as "挂失" (reported as lost), or an empty string for a usable card. */
function getCardBlockedReason(status?: string) {
  if (status === usableStatus) return ''
  // A card without a status also counts as blocked.
  return toText(status) || unknownValue
}

const toUnixSeconds = (milliseconds: number) => Math.floor(milliseconds / 1000)

/** Returns the period for which the app shows card transactions: the last two weeks. */
function getTransactionPeriod() {
  const now = Date.now()
  const twoWeeks = 14 * 24 * 3600_000
  const startOfToday = new Date(now).setHours(0, 0, 0, 0)
  return {
    start: toUnixSeconds(now - twoWeeks),
    startOfToday: toUnixSeconds(startOfToday),
    end: toUnixSeconds(now),
  }
}

const sxSystem = createCardSystem<SxStudent>({
  loginForm: { title: '输入学号查询', accountPlaceholder: '饭卡账号', passwordPlaceholder: '饭卡密码' },
  schoolType: 1,
  loadStudent: ({ account, password }) => api.school.SXSearchStudent({ acc_no: account, acc_pwd: password }),
  toCard: ({ ACC_NO = '', ACC_NAME, ACC_STATE, ACC_MONEY }) => ({
    number: toText(ACC_NO),
    name: toText(ACC_NAME),
    balance: formatCardBalance(ACC_MONEY),
    blockedReason: getCardBlockedReason(ACC_STATE),
    findTopUpError(now) {
      const isOpen = now.getHours() >= 7 && now.getHours() < 23
      if (!isOpen) return '23：00--07：00，无法充值'
      return ACC_STATE === usableStatus ? '' : `您处于${toText(ACC_STATE)}状态无法充值`
    },
    topUpAccount: ACC_NO,
  }),
  loadTransactions({ account, password }) {
    const { start, end } = getTransactionPeriod()
    return toCardTransactionsReply(
      api.school.SXStudentPayDetail({ acc_no: account, acc_pwd: password, start_time: start, end_time: end }),
      (data) => toNewestFirstTransactions(data?.OUT),
      toCardTransaction.SX,
    )
  },
  reportLoss: ({ account, password }) => api.school.SXStudentLost({ acc_no: account, acc_pwd: password }),
})

const dlSystem = createCardSystem<DlStudent>({
  loginForm: { title: '输入身份证号查询', accountPlaceholder: '身份证号' },
  schoolType: 2,
  loadStudent: ({ schoolId, account }) =>
    unwrapReplyData(api.school.DLSearchStudent({ fueling_id: schoolId, acc_no: account }), (data) => data?.data),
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
    // Don't request today's transactions, because the card system doesn't have them yet.
    const { start, startOfToday } = getTransactionPeriod()
    return toCardTransactionsReply(
      api.school.DLSearchPay({ acc_no: student.accNum, start_time: start, end_time: startOfToday }),
      (data) => toNewestFirstTransactions(data?.data?.list),
      toCardTransaction.DL,
    )
  },
  reportLoss: ({ schoolId }, { accNum }) => api.school.DLstudentLost({ acc_no: accNum, fueling_id: schoolId }),
})

/** Creates the Dongl or the Fengx card system. They use the same data format, but have separate API methods. */
const createDonglSystem = (methodPrefix: 'DonL' | 'Fengx', schoolType: 3 | 4) =>
  createCardSystem<DonglStudent>({
    loginForm: { title: '输入学生充值账号', accountPlaceholder: '账号' },
    schoolType,
    loadStudent: ({ schoolId, account }) =>
      unwrapReplyData(
        api.school[`${methodPrefix}SearchStudent`]({ fueling_id: schoolId, acc_no: account }),
        (data) => data?.data,
      ),
    toCard: ({ accountno = '', empname, cardstat, cardje }) => ({
      number: maskCardNumber(accountno),
      name: toText(empname),
      balance: formatCardBalance(cardje),
      blockedReason: getCardBlockedReason(cardstat),
      findTopUpError: () => (cardstat === '挂失' ? lostCardTopUpError : ''),
      topUpAccount: accountno,
    }),
    loadTransactions({ account }) {
      const { start, end } = getTransactionPeriod()
      return toCardTransactionsReply(
        api.school[`${methodPrefix}SearchPay`]({ acc_no: account, start_time: start, end_time: end }),
        (data) => toNewestFirstTransactions(data?.data?.JYdetail),
        toCardTransaction.Dongl,
      )
    },
    reportLoss: ({ schoolId, account }) =>
      api.school[`${methodPrefix}studentLost`]({ acc_no: account, fueling_id: schoolId }),
  })

const studentNumberLoginForm = { title: '输入学号查询', accountPlaceholder: '学号' }

const bashuSystem = createCardSystem<BashuStudent>({
  loginForm: studentNumberLoginForm,
  requiresMiniProgram: true,
  loadStudent: ({ schoolId, account }) =>
    unwrapReplyData(api.school.searchBashuStudent({ school_id: schoolId, acc_no: account }), (data) => data?.info?.obj),
  toCard({ code, name, acctAmt, status, acctId = '' }) {
    const lossFlag = toText(status)[2]
    const isUsable = lossFlag === '0'
    // A card without a status can't be topped up, but the user can report it as lost.
    const canReportLoss = isUsable || !status
    return {
      number: toText(code),
      name: toText(name),
      balance: toText(acctAmt),
      blockedReason: canReportLoss ? '' : lostCardMessage,
      findTopUpError: () => (isUsable ? '' : lostCardTopUpError),
      topUpAccount: acctId,
    }
  },
  loadTransactions(_login, student) {
    if (!student) return undefined
    return toCardTransactionsReply(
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

/** The platform's own card system, for schools that use none of the other systems. */
export const platformSystem = createCardSystem<PlatformStudent>({
  loginForm: studentNumberLoginForm,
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
    const { start, end } = getTransactionPeriod()
    return toCardTransactionsReply(
      api.school.Qorderdetail({ sc_code: schoolCode, code: account, start, end }),
      (data) => arrayOrEmpty(data?.data),
      toCardTransaction.platform,
    )
  },
  reportLoss: reportPlatformCardLoss,
  reportLossByLogin: reportPlatformCardLoss,
})

/** Card systems, keyed by school id. All other schools use the Bashu system or the platform's own system. */
const systemsBySchoolId: Record<number, CardSystem> = {
  2356: sxSystem,
  2359: dlSystem,
  2329: createDonglSystem('DonL', 3),
  2313: createDonglSystem('Fengx', 4),
}

/** Returns the card system that manages a school's campus cards. */
export function getSchoolCardSystem(schoolId: Numeric, usesBashuSystem: boolean) {
  const knownSystem = systemsBySchoolId[Number(schoolId)]
  if (knownSystem) return knownSystem
  return usesBashuSystem ? bashuSystem : platformSystem
}
