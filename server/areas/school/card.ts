import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, refuse, requireLogin, type Area, type Context, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { logUndoLink } from '../../approvalLinks.ts'
import { campusCardTopUpKind, jlbSchoolFeeKind, startPayment, registerOrderKind } from '../../pay.ts'
import { articles, schoolNoticeType } from '../../data/news.ts'
import { notifyUser } from '../../data/notices.ts'
import { addOrder } from '../../data/orders.ts'
import {
  bashuSchoolId,
  campusCards,
  dlSchoolId,
  donglSchoolId,
  fengxSchoolId,
  findCampusCard,
  findSchoolFee,
  platformSchoolId,
  reserveTopUp,
  schoolFees,
  schools,
  sxSchoolId,
  topUpCampusCard,
  topUpReservations,
  type CampusCard,
} from '../../data/schools.ts'

const cardNotFound = '没有找到这张卡'

/** Replies with the data that `toData` creates from a campus card, or with an error message if there is no card. */
const replyWithCard = <Data>(card: CampusCard | undefined, toData: (card: CampusCard) => Data) =>
  card ? ok(toData(card)) : refuse(cardNotFound)

/** Marks a campus card as lost. Prints a link with which the developer can cancel the loss report. */
function reportCardLoss(card: CampusCard | undefined, { request, me }: Context) {
  if (!card) return refuse(cardNotFound)
  if (card.isLost) return refuse('这张卡已经挂失过了')
  card.isLost = true
  card.reportedBy = me?.id
  const cancelPath = `card?school=${card.schoolId}&account=${card.account}`
  logUndoLink(request, `${card.studentName} has reported a campus card as lost`, 'Cancel the report', cancelPath)
  return ok(null, '挂失成功')
}

/** Cancels the loss report of a campus card. In reality, the school's office does this. */
export function cancelCardLossReport({ school, account }: Fields) {
  const card = findCampusCard(school, account)
  if (!card?.isLost) return refuse('这张卡没有挂失')
  card.isLost = false
  notifyUser(card.reportedBy, '校园卡解挂了，又能用了', '/pages/userModule/school/schoollist?oneId=254&twoId=255')
  return ok(null, '已取消挂失')
}

/** Returns the transactions of a campus card between two Unix times, with the newest first. */
const getTransactionsBetween = ({ transactions }: CampusCard, startTime: unknown, endTime: unknown) =>
  transactions.filter(({ time }) => time >= Number(startTime) && time <= Number(endTime))

const formatTimeWithoutSeparators = (time: number) => formatTime(time, 'YYYYMMDDhhmmss')

/** Finds a card in the SX card system, which requires the card's password in every request. */
function findSxCard({ acc_no, acc_pwd }: Fields) {
  const card = findCampusCard(sxSchoolId, acc_no)
  return card?.password === acc_pwd ? card : undefined
}

/**
 * Returns transactions in the format of the SX card system. The oldest transaction comes first. A single transaction is
 * an object instead of an array.
 */
function getSxTransactions(card: CampusCard, { start_time, end_time }: Fields) {
  const transactions = getTransactionsBetween(card, start_time, end_time).toReversed()
  const sxTransactions = transactions.map(({ time, description, place, amountInCents }) => {
    const isPurchase = amountInCents < 0
    return {
      // The canteen uploads its sales an hour later. The real time is part of `TradeExplain`.
      HappenTime: formatTime(time + 3600),
      TradeKind: isPurchase ? '3032独立售饭' : '1001现金充值',
      TradeMoney: toYuan(Math.abs(amountInCents)),
      TradeExplain: isPurchase ? `${formatTimeWithoutSeparators(time)}-${place}-${description}` : place,
    }
  })
  return sxTransactions.length === 1 ? sxTransactions[0] : sxTransactions
}

/** Creates the API methods of the Dongl card system for one school. Two schools use it, each with its own methods. */
const createDonglMethods = (schoolId: number) => ({
  searchStudent: ({ acc_no }: Fields) =>
    replyWithCard(findCampusCard(schoolId, acc_no), ({ account, studentName, isLost, balanceInCents }) => ({
      data: {
        accountno: account,
        empname: studentName,
        cardstat: isLost ? '挂失' : '正常',
        cardje: balanceInCents,
      },
    })),
  searchTransactions: ({ acc_no, start_time, end_time }: Fields) =>
    replyWithCard(findCampusCard(schoolId, acc_no), (card) => {
      const transactions = getTransactionsBetween(card, start_time, end_time).toReversed()
      return {
        data: {
          JYdetail: transactions.map(({ time, description, place, amountInCents }, index) => ({
            paytime: formatTime(time),
            paytype: description,
            grpName: place,
            winNo: 1 + (index % 6),
            fee: amountInCents,
          })),
        },
      }
    }),
  reportLoss: ({ acc_no }: Fields, context: Context) => reportCardLoss(findCampusCard(schoolId, acc_no), context),
})
const donglMethods = createDonglMethods(donglSchoolId)
const fengxMethods = createDonglMethods(fengxSchoolId)

/** Returns the card id that the Bashu card system uses in addition to the student's number. */
const getBashuCardId = ({ account }: CampusCard) => `A${account}`

const findBashuCard = (cardId: unknown) =>
  campusCards.find((card) => card.schoolId === bashuSchoolId && getBashuCardId(card) === cardId)

/** Finds a campus card that the platform manages itself, by the school's code and the student's number. */
function findPlatformCard({ sc_code, code }: Fields) {
  const isPlatformSchool = schools.some((school) => school.id === platformSchoolId && school.code === sc_code)
  return isPlatformSchool ? findCampusCard(platformSchoolId, code) : undefined
}

/** Finds the reservation for a top-up. The card and the amount must be the same as in the reservation. */
const findTopUpReservation = ({ recid, money }: Fields, { account }: CampusCard) =>
  topUpReservations.find(
    (reservation) =>
      reservation.id === Number(recid) &&
      reservation.account === account &&
      reservation.amountInCents === toCents(money),
  )

/** Lets users pay for top-ups with this type of order. `findCard` returns the campus card that the order tops up. */
function registerTopUpOrder(orderType: number, findCard: (fields: Fields) => CampusCard | undefined) {
  const getSchoolId = (fields: Fields) => findCard(fields)?.schoolId
  registerOrderKind(orderType, {
    getPriceOrError(fields) {
      const card = findCard(fields)
      if (!card) return cardNotFound
      if (card.isLost) return '挂失的卡不能充值'
      if (card.schoolId === dlSchoolId && !findTopUpReservation(fields, card)) return '请先预约充值'
      return toCents(fields.money) || '金额不对'
    },
    onPaid(fields, me, cents) {
      const card = findCard(fields)!
      const reservation = findTopUpReservation(fields, card)
      if (reservation) topUpReservations.splice(topUpReservations.indexOf(reservation), 1)
      topUpCampusCard(card, cents)
      return addOrder(me.id, {
        order_type: OrderKind.schoolCard,
        cents,
        shopId: getSchoolId(fields),
        status: OrderState.done,
      })
    },
    getShopId: getSchoolId,
  })
}
registerTopUpOrder(campusCardTopUpKind, ({ fueling_id, acc_no }) => findCampusCard(fueling_id, acc_no))
registerTopUpOrder(
  OrderKind.schoolCard,
  ({ shop_id, school_code }) => findBashuCard(school_code) ?? findCampusCard(shop_id, school_code),
)

/** Lets users pay school fees with this type of order. `getFeeId` returns the id of the fee that the order pays. */
const registerFeeOrder = (orderType: number, getFeeId: (fields: Fields) => unknown) =>
  registerOrderKind(orderType, {
    getPriceOrError(fields) {
      const fee = findSchoolFee(getFeeId(fields))
      if (fee?.status !== 1) return '这笔费用不用付了'
      const canBePaidNow = !fee.water_month || fee.water_month === formatTime(nowInSeconds(), 'YYYYMM')
      return canBePaidNow ? toCents(fee.total_fee) : '这笔费用现在不能付'
    },
    onPaid(fields, me, cents) {
      const fee = findSchoolFee(getFeeId(fields))!
      fee.status = 2
      return addOrder(me.id, {
        order_type: OrderKind.schoolFee,
        cents,
        shopId: fee.merchant_id,
        status: OrderState.done,
      })
    },
    getShopId: (fields) => findSchoolFee(getFeeId(fields))?.merchant_id,
  })
registerFeeOrder(OrderKind.schoolFee, ({ payment_id }) => payment_id)
registerFeeOrder(jlbSchoolFeeKind, ({ orderid }) => orderid)

/** Replies with the fees that a school charges a student. `name` is the student's number. */
const replyWithStudentFees = ({ merchant_id, name }: Fields) =>
  ok(schoolFees.filter((fee) => fee.merchant_id === Number(merchant_id) && fee.bill_number === String(name)))

function replyWithFeeDetails({ payment_orderid }: Fields) {
  const fee = findSchoolFee(payment_orderid)
  return fee ? ok(fee) : refuse('没有找到这笔费用')
}

/** API methods for campus cards in all card systems, for school fees and for campus notices. */
export const schoolCardArea: Area = {
  school: {
    SXSearchStudent: (fields) =>
      replyWithCard(findSxCard(fields), ({ account, studentName, isLost, balanceInCents }) => ({
        ACC_NO: account,
        ACC_NAME: studentName,
        ACC_STATE: isLost ? '挂失' : '正常',
        ACC_MONEY: balanceInCents,
      })),
    SXStudentPayDetail: (fields) =>
      replyWithCard(findSxCard(fields), (card) => ({ OUT: getSxTransactions(card, fields) })),
    SXStudentLost: (fields, context) => reportCardLoss(findSxCard(fields), context),

    DLSearchStudent: ({ acc_no }) =>
      replyWithCard(findCampusCard(dlSchoolId, acc_no), ({ account, studentName, isLost, balanceInCents }) => ({
        data: {
          accNum: account,
          idNo: account,
          accName: studentName,
          cardStatusNum: isLost ? 2 : 1,
          balance: toYuan(balanceInCents),
        },
      })),
    DLSearchPay: ({ acc_no, start_time, end_time }) =>
      replyWithCard(findCampusCard(dlSchoolId, acc_no), (card) => {
        const transactions = getTransactionsBetween(card, start_time, end_time).toReversed()
        return {
          data: {
            list: transactions.map(({ time, description, amountInCents }) => ({
              dealTime: formatTime(time),
              feeName: description,
              monDeal: amountInCents / 100,
            })),
          },
        }
      }),
    DLstudentLost: ({ acc_no }, context) => reportCardLoss(findCampusCard(dlSchoolId, acc_no), context),
    DLdoPay: requireLogin(({ idcard, price }) =>
      replyWithCard(findCampusCard(dlSchoolId, idcard), ({ account }) => ({
        data: { recId: reserveTopUp(account, toCents(price)) },
      })),
    ),

    DonLSearchStudent: donglMethods.searchStudent,
    DonLSearchPay: donglMethods.searchTransactions,
    DonLstudentLost: donglMethods.reportLoss,
    FengxSearchStudent: fengxMethods.searchStudent,
    FengxSearchPay: fengxMethods.searchTransactions,
    FengxstudentLost: fengxMethods.reportLoss,

    searchBashuStudent: ({ school_id, acc_no }) =>
      replyWithCard(findCampusCard(school_id, acc_no), (card) => ({
        info: {
          obj: {
            name: card.studentName,
            acctId: getBashuCardId(card),
            custId: card.account,
            custMemberId: card.account,
            acctType: 1,
            cardId: card.account,
            acctIdx: 1,
            acctAmt: toYuan(card.balanceInCents),
            status: card.isLost ? '001' : '000',
          },
        },
      })),
    shearBashuLog: ({ custId }) =>
      replyWithCard(findCampusCard(bashuSchoolId, custId), ({ transactions }) => ({
        info: {
          objs: transactions.map(({ time, description, place, amountInCents }) => ({
            tranDt: formatTimeWithoutSeparators(time),
            mercName: place,
            tranName: description,
            tranAmt: amountInCents / 100,
          })),
        },
      })),
    guashiToBashu: ({ acc_no, cardId }, context) => reportCardLoss(cardId ? findBashuCard(acc_no) : undefined, context),

    // Like the real server, report success for an unknown student, with an error message as the student's name.
    QgetMoney(fields) {
      const card = findPlatformCard(fields)
      if (!card) return ok({ name: '人员不存在' })
      return ok({ code: card.account, name: card.studentName, balance: toYuan(card.balanceInCents) })
    },
    Qorderdetail: (fields) =>
      replyWithCard(findPlatformCard(fields), (card) => ({
        data: getTransactionsBetween(card, fields.start, fields.end).map(({ time, amountInCents }) => ({
          time: formatTime(time),
          deal_state: amountInCents < 0 ? 1 : 3,
          amount: toYuan(Math.abs(amountInCents)),
        })),
      })),
    Qreport: (fields, context) => reportCardLoss(findPlatformCard(fields), context),

    SchoolWx_DoPay: requireLogin((fields, { me }) => {
      const reply = startPayment(me, campusCardTopUpKind, { ...fields, type: PayType.weChat })
      return reply.code === 1 ? ok({ data: reply.data as Fields }) : refuse(reply.msg as string)
    }),

    searchPaymentOrderb: replyWithStudentFees,
    searchPaymentOrderJlb: replyWithStudentFees,
    getPaymentDetail: replyWithFeeDetails,
    getPaymentDetailJlb: replyWithFeeDetails,

    NoticeList() {
      const notices = articles.filter(({ type }) => type === schoolNoticeType)
      return ok(notices.map(({ id, title, describe, create_time, url }) => ({ id, title, describe, create_time, url })))
    },
  },
}
