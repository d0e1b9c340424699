import { api, type Reply } from '@/api'
import { validateRecord } from '@/api/request'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { entryOf } from './entries'
import type { BashuPupil, DlPupil, DonglPupil, OwnPupil, SxPupil } from './records'

/** Who signs in to a card: the school's ids, and what the pupil typed. */
export interface CardLogin {
  school: Numeric
  /** The school's code. */
  code: string
  account: string
  password: string
}

export interface CardEntry {
  time: string
  kind: string
  /** With its sign. */
  amount: string
  /** Drawn in red. */
  spent: boolean
}

/** A pupil's card, whatever system it lives in. */
export interface PupilCard {
  /** Tells the parent whose card it is; of long numbers only the end. */
  number: string
  name: string
  balance: string
  /** What stands in place of reporting the loss; nothing while the card can be used. */
  lost: string
  /** Why no money can be put on it at that time; nothing if it can. */
  closed: (now: Date) => string
  /** The account that a top-up is for. */
  account: Numeric
  /** How it was found: what is signed in may be another card by now. */
  login: CardLogin
  system: CardSystem
  reportLoss: () => Promise<Reply<unknown>>
}

interface Traits {
  /** What is asked for at the sign-in. */
  login: { title: string; account: string; password?: string }
  /** Top-ups go through the card systems' own cashier, which knows them by this number; the others are the platform's orders. */
  schoolType?: 1 | 2 | 3 | 4
  /** WeChat is paid in the mini program, whatever the school says. */
  outside?: true
  /** A loss can be reported though the card can't be looked up. */
  reportLoss?: (login: CardLogin) => Promise<Reply<unknown>>
}

export interface CardSystem extends Traits {
  load: (login: CardLogin) => Promise<Reply<PupilCard | undefined>>
  /** What was paid with the card lately. */
  entries: (login: CardLogin) => Promise<Reply<CardEntry[]>>
}

interface Plan<Pupil> extends Traits {
  find: (login: CardLogin) => Promise<Reply<Pupil | null | undefined>>
  read: (pupil: Pupil, login: CardLogin) => Omit<PupilCard, 'login' | 'system' | 'reportLoss'>
  /** Nothing goes out where a system must know the pupil first. */
  entries: (login: CardLogin, pupil?: Pupil) => Promise<Reply<CardEntry[]>> | undefined
  report: (login: CardLogin, pupil: Pupil) => Promise<Reply<unknown>>
}

/** Takes out of an answer what the app reads. */
async function part<Data, Found>(call: Promise<Reply<Data>>, find: (data: Data) => Found) {
  const reply = await call
  return { ...reply, data: reply.code === 1 ? find(validateRecord(reply.data)) : undefined }
}

/** One entry comes by itself, several the oldest first. */
const newestFirst = <Entry>(given?: Entry | Entry[] | null) =>
  Array.isArray(given) ? arrayOrEmpty<Entry>(given).reverse() : given && Object.keys(given).length ? [given] : []

async function entriesOf<Data, Entry>(
  call: Promise<Reply<Data>>,
  find: (data: Data) => Entry[],
  read: (entry: Entry) => CardEntry,
) {
  const reply = await part(call, find)
  return { ...reply, data: (reply.data ?? []).filter((entry) => typeof entry === 'object').map(read) }
}

function system<Pupil extends object>({ find, read, entries, report, ...traits }: Plan<Pupil>) {
  const made: CardSystem = {
    ...traits,
    async load(login) {
      const reply = await find(login)
      const pupil = reply.code === 1 && validateRecord(reply.data)
      const card = pupil && {
        ...read(pupil, login),
        login,
        system: made,
        reportLoss: () => report(login, pupil),
      }
      return { ...reply, data: card || undefined }
    },
    async entries(login) {
      const asked = entries(login)
      const reply = await find(login)
      const pupil = reply.code === 1 && validateRecord(reply.data)
      // Where there is no such card, they count for nothing.
      return (pupil && (await (asked ?? entries(login, pupil)))) || { ...reply, data: [] }
    },
  }
  return made
}

const usable = '正常'
const reported = '您已处于挂失状态'
const closedToLost = '账户挂失无法充值'
const ending = (number?: Numeric) => `***${String(number ?? '').slice(-4)}`
const unknown = '–'
const fromCents = (cents?: Numeric) =>
  toText(cents) && Number.isFinite(Number(cents)) ? toYuan(Number(cents)) : unknown
/** In the system's own words; whoever doesn't know how a card stands can't report it. */
const stateOf = (state?: string) => (state === usable ? '' : toText(state) || unknown)

const seconds = (time: Date | number) => Math.floor(Number(time) / 1000)
/** Card systems tell of the last two weeks. */
function lately(now = Date.now()) {
  return {
    from: seconds(now - 14 * 24 * 3600_000),
    now: seconds(now),
    today: seconds(new Date(now).setHours(0, 0, 0, 0)),
  }
}

const SX = system<SxPupil>({
  login: { title: '输入学号查询', account: '饭卡账号', password: '饭卡密码' },
  schoolType: 1,
  find: ({ account, password }) => api.school.SXSearchStudent({ acc_no: account, acc_pwd: password }),
  read: ({ ACC_NO = '', ACC_NAME, ACC_STATE, ACC_MONEY }) => ({
    number: toText(ACC_NO),
    name: toText(ACC_NAME),
    balance: fromCents(ACC_MONEY),
    lost: stateOf(ACC_STATE),
    closed(now) {
      if (now.getHours() < 7 || now.getHours() > 22) return '23：00--07：00，无法充值'
      return ACC_STATE === usable ? '' : `您处于${toText(ACC_STATE)}状态无法充值`
    },
    account: ACC_NO,
  }),
  entries({ account, password }) {
    const { from, now } = lately()
    return entriesOf(
      api.school.SXStudentPayDetail({ acc_no: account, acc_pwd: password, start_time: from, end_time: now }),
      (data) => newestFirst(data?.OUT),
      entryOf.SX,
    )
  },
  report: ({ account, password }) => api.school.SXStudentLost({ acc_no: account, acc_pwd: password }),
})

const DL = system<DlPupil>({
  login: { title: '输入身份证号查询', account: '身份证号' },
  schoolType: 2,
  find: ({ school, account }) =>
    part(api.school.DLSearchStudent({ fueling_id: school, acc_no: account }), (data) => data?.data),
  read({ accNum = '', accName, idNo, cardStatusNum, balance }) {
    const lost = Number(cardStatusNum) !== 1
    return {
      number: ending(idNo),
      name: toText(accName),
      balance: toText(balance),
      lost: lost ? reported : '',
      closed: () => (lost ? closedToLost : ''),
      account: accNum,
    }
  },
  // What was paid today isn't in its books yet.
  entries: (_login, pupil) =>
    pupil &&
    entriesOf(
      api.school.DLSearchPay({ acc_no: pupil.accNum, start_time: lately().from, end_time: lately().today }),
      (data) => newestFirst(data?.data?.list),
      entryOf.DL,
    ),
  report: ({ school }, { accNum }) => api.school.DLstudentLost({ acc_no: accNum, fueling_id: school }),
})

/** Two makes of one system, which differ in where they are asked. */
const likeDongl = (make: 'DonL' | 'Fengx', schoolType: 3 | 4) =>
  system<DonglPupil>({
    login: { title: '输入学生充值账号', account: '账号' },
    schoolType,
    find: ({ school, account }) =>
      part(api.school[`${make}SearchStudent`]({ fueling_id: school, acc_no: account }), (data) => data?.data),
    read: ({ accountno = '', empname, cardstat, cardje }) => ({
      number: ending(accountno),
      name: toText(empname),
      balance: fromCents(cardje),
      lost: stateOf(cardstat),
      closed: () => (cardstat === '挂失' ? closedToLost : ''),
      account: accountno,
    }),
    entries({ account }) {
      const { from, now } = lately()
      return entriesOf(
        api.school[`${make}SearchPay`]({ acc_no: account, start_time: from, end_time: now }),
        (data) => newestFirst(data?.data?.JYdetail),
        entryOf.Dongl,
      )
    },
    report: ({ school, account }) => api.school[`${make}studentLost`]({ acc_no: account, fueling_id: school }),
  })

const byNumber = { title: '输入学号查询', account: '学号' }

const Bashu = system<BashuPupil>({
  login: byNumber,
  outside: true,
  find: ({ school, account }) =>
    part(api.school.searchBashuStudent({ school_id: school, acc_no: account }), (data) => data?.info?.obj),
  read: ({ code, name, acctAmt, status, acctId = '' }) => ({
    number: toText(code),
    name: toText(name),
    balance: toText(acctAmt),
    lost: !status || toText(status)[2] === '0' ? '' : reported,
    closed: () => (toText(status)[2] === '0' ? '' : closedToLost),
    account: acctId,
  }),
  entries: (_login, pupil) =>
    pupil &&
    entriesOf(
      api.school.shearBashuLog({ custId: pupil.custId, custMemberId: pupil.custMemberId }),
      (data) => arrayOrEmpty(data?.info?.objs),
      entryOf.Bashu,
    ),
  report: ({ school }, { acctId, custMemberId, acctType, cardId, acctIdx }) =>
    api.school.guashiToBashu({ school_id: school, acc_no: acctId, custMemberId, acctType, cardId, acctIdx }),
})

const nobody = '人员不存在'
const reportOwn = ({ code, account }: CardLogin) => api.school.Qreport({ sc_code: code, code: account })

/** The platform's own cards. */
export const ownCards = system<OwnPupil>({
  login: byNumber,
  async find({ code, account }) {
    const reply = await api.school.QgetMoney({ sc_code: code, code: account })
    // It finds somebody of this name where there is nobody.
    return reply.data?.name === nobody ? { code: 0, msg: nobody, data: null } : reply
  },
  read: ({ code, name, balance }, { account }) => ({
    number: toText(code),
    name: toText(name),
    balance: toText(balance),
    lost: '',
    closed: () => (name ? '' : '学生信息有误'),
    account,
  }),
  entries({ code, account }) {
    const { from, now } = lately()
    return entriesOf(
      api.school.Qorderdetail({ sc_code: code, code: account, start: from, end: now }),
      (data) => arrayOrEmpty(data?.data),
      entryOf.own,
    )
  },
  report: reportOwn,
  reportLoss: reportOwn,
})

const ofSchool: Record<number, CardSystem> = {
  2356: SX,
  2359: DL,
  2329: likeDongl('DonL', 3),
  2313: likeDongl('Fengx', 4),
}

/** Which system keeps a school's cards. */
export const systemOf = (merchant: Numeric, bashu: boolean) => ofSchool[Number(merchant)] ?? (bashu ? Bashu : ownCards)
