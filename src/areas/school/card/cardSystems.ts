import { api, type Reply } from '@/api'
import { validateRecord } from '@/api/request'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { BashuStudent, DlStudent, DonglStudent, PlatformStudent, SxStudent } from './records'
import { toCardTransaction } from './toCardTransaction'

/*
 * Students pay in the canteen with a campus card. Schools manage these cards with different card systems, and this file
 * gives all card systems the same interface. The names SX, DL, Dongl, Fengx and Bashu come from the server's API.
 */

/** Data with which a user logs in to a student's campus card. */
export interface CardLogin {
  /** Merchant id of the school. */
  schoolId: Numeric
  /** Short code of the school, such as "099". */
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
  /** Whether the student has spent money. The app shows such amounts in red. */
  isExpense: boolean
}

/** Campus card of a student. The format is the same for all card systems. */
export interface CampusCard {
  /** Number of the card. Some card systems show only the last four digits. */
  number: string
  /** Name of the student. */
  name: string
  balance: string
  /** Reason why the card can't be used, such as "挂失" (reported as lost). Empty for a usable card. */
  blockedReason: string
  /** Returns the reason why the card can't be topped up at the given time, or an empty text if a top-up is possible. */
  findTopUpError: (now: Date) => string
  /** Account to which a top-up is credited. */
  topUpAccount: Numeric
  /** Login with which this card was loaded. The user may have logged in to another card since then. */
  login: CardLogin
  system: CardSystem
  reportLoss: () => Promise<Reply<unknown>>
}

interface CardSystemOptions {
  /** Texts of the login form. The form has a password field only if there is a `passwordPlaceholder`. */
  loginForm: { title: string; accountPlaceholder: string; passwordPlaceholder?: string }
  /**
   * Number that identifies the card system in a top-up order. For card systems without a number, a top-up is a normal
   * order of the platform.
   */
  schoolType?: 1 | 2 | 3 | 4
  /** Always open the WeChat mini program for a top-up, even if the school accepts payments in the app. */
  requiresMiniProgram?: true
  /** Reports a card as lost even if the card couldn't be loaded. Only some card systems support this. */
  reportLossByLogin?: (login: CardLogin) => Promise<Reply<unknown>>
}

export interface CardSystem extends CardSystemOptions {
  loadCard: (login: CardLogin) => Promise<Reply<CampusCard | undefined>>
  /** Loads the recent purchases and top-ups of a card. */
  loadTransactions: (login: CardLogin) => Promise<Reply<CardTransaction[]>>
}

/** API requests and data conversions of one card system. */
interface CardSystemDefinition<Student> extends CardSystemOptions {
  loadStudent: (login: CardLogin) => Promise<Reply<Student | null | undefined>>
  toCard: (student: Student, login: CardLogin) => Omit<CampusCard, 'login' | 'system' | 'reportLoss'>
  /**
   * Loads the recent transactions of a card. The first call has no `student`, because the student is still loading at
   * that time. If the request needs the student, return undefined to be called again once the student has loaded.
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
      // Without a student there is no card, so ignore the transactions.
      const transactions = student && (await (requestWithoutStudent ?? loadTransactions(login, student)))
      return transactions || { ...reply, data: [] }
    },
  }
  return system
}

/** Waits for a reply and replaces its data with the part that `select` returns. After an error, `data` is undefined. */
async function selectReplyData<Data, Part>(request: Promise<Reply<Data>>, select: (data: Data) => Part) {
  const reply = await request
  return { ...reply, data: reply.code === 1 ? select(validateRecord(reply.data)) : undefined }
}

/**
 * Returns the transactions of a card system with the newest first. Card systems send the oldest transaction first. They
 * send a single transaction as an object instead of an array.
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

/** Hides all but the last four digits of a card number, such as "***0131". */
const maskCardNumber = (cardNumber?: Numeric) => `***${String(cardNumber ?? '').slice(-4)}`

/** Formats an amount in cents as yuan. Returns a dash if the card system hasn't sent an amount. */
function formatCentsAsYuan(cents?: Numeric) {
  const isKnown = toText(cents) !== '' && Number.isFinite(Number(cents))
  return isKnown ? toYuan(Number(cents)) : unknownValue
}

/**
 * Returns the reason why a card is blocked, or an empty text for a usable card. The card system's status text is the
 * reason. A card without a status counts as blocked, and its reason is a dash.
 */
function getBlockedReason(status?: string) {
  if (status === usableStatus) return ''
  return toText(status) || unknownValue
}

const toUnixSeconds = (time: Date | number) => Math.floor(Number(time) / 1000)

/** Returns the period for which the app shows transactions: the last two weeks. All times are in Unix seconds. */
function getTransactionPeriod(now = Date.now()) {
  return {
    start: toUnixSeconds(now - 14 * 24 * 3600_000),
    startOfToday: toUnixSeconds(new Date(now).setHours(0, 0, 0, 0)),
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
    balance: formatCentsAsYuan(ACC_MONEY),
    blockedReason: getBlockedReason(ACC_STATE),
    findTopUpError(now) {
      if (now.getHours() < 7 || now.getHours() > 22) return '23：00--07：00，无法充值'
      return ACC_STATE === usableStatus ? '' : `您处于${toText(ACC_STATE)}状态无法充值`
    },
    topUpAccount: ACC_NO,
  }),
  loadTransactions({ account, password }) {
    const { start, end } = getTransactionPeriod()
    return convertTransactionsReply(
      api.school.SXStudentPayDetail({ acc_no: account, acc_pwd: password, start_time: start, end_time: end }),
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
    // Ask only for transactions before today, because the card system doesn't have today's transactions yet.
    const { start, startOfToday } = getTransactionPeriod()
    return convertTransactionsReply(
      api.school.DLSearchPay({ acc_no: student.accNum, start_time: start, end_time: startOfToday }),
      (data) => sortNewestFirst(data?.data?.list),
      toCardTransaction.DL,
    )
  },
  reportLoss: ({ schoolId }, { accNum }) => api.school.DLstudentLost({ acc_no: accNum, fueling_id: schoolId }),
})

/** Creates the Dongl or the Fengx card system. Both use the same data format, but have separate API methods. */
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
      const { start, end } = getTransactionPeriod()
      return convertTransactionsReply(
        api.school[`${methodPrefix}SearchPay`]({ acc_no: account, start_time: start, end_time: end }),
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

/** The platform's own card system, for schools that don't use one of the other card systems. */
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
    const { start, end } = getTransactionPeriod()
    return convertTransactionsReply(
      api.school.Qorderdetail({ sc_code: schoolCode, code: account, start, end }),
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

/** Returns the card system of a school. `usesBashu` is ignored for schools that are listed in `systemsBySchoolId`. */
export const getCardSystem = (schoolId: Numeric, usesBashu: boolean) =>
  systemsBySchoolId[Number(schoolId)] ?? (usesBashu ? bashuSystem : platformSystem)
