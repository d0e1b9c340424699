import { SchoolFeeStatus } from '../../../src/areas/school/card/records.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { PayType } from '../../../src/records/payType.ts'
import { logUndoLink } from '../../approvalLinks.ts'
import { ok, refuse, requireLogin, type Area, type Context, type Fields } from '../../area.ts'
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
  createTopUpReservation,
  schoolFees,
  schools,
  sxSchoolId,
  topUpCampusCard,
  topUpReservations,
  type CampusCard,
} from '../../data/schools.ts'
import { campusCardTopUpKind, jlbSchoolFeeKind, startPayment, registerOrderKind } from '../../pay.ts'
import { nowInSeconds } from '../../tables.ts'

const cardNotFound = '没有找到这张卡'
const campusCardSchoolsPage = '/pages/userModule/school/schoollist?oneId=254&twoId=255'

/** Replies with a campus card, converted by `toData`. If `card` is undefined, replies with an error message. */
const replyWithCardData = <Data>(card: CampusCard | undefined, toData: (card: CampusCard) => Data) =>
  card ? ok(toData(card)) : refuse(cardNotFound)

/** Marks a campus card as lost and logs a link that cancels the loss report. */
function reportCardLoss(card: CampusCard | undefined, { request, me }: Context) {
  if (!card) return refuse(cardNotFound)
  if (card.isLost) return refuse('这张卡已经挂失过了')
  card.isLost = true
  card.reportedBy = me?.id
  const cancelPath = `card?school=${card.schoolId}&account=${card.account}`
  logUndoLink(request, `${card.studentName} has reported a campus card as lost`, 'Cancel the report', cancelPath)
  return ok(null, '挂失成功')
}

/** Simulates the school office, which cancels the loss report of a campus card. */
export function cancelCardLossReport({ school, account }: Fields) {
  const card = findCampusCard(school, account)
  if (!card?.isLost) return refuse('这张卡没有挂失')
  card.isLost = false
  notifyUser(card.reportedBy, '校园卡解挂了，又能用了', campusCardSchoolsPage)
  return ok(null, '已取消挂失')
}

/** Returns a campus card's transactions between two Unix times, newest first. */
const getCardTransactionsBetween = ({ transactions }: CampusCard, startTime: unknown, endTime: unknown) =>
  transactions.filter(({ time }) => time >= Number(startTime) && time <= Number(endTime))

const formatTimeWithoutSeparators = (time: number) => formatTime(time, 'YYYYMMDDhhmmss')

/** Finds a campus card in the SX card system, which requires the card's password in every request. */
function findSxCampusCard({ acc_no: account, acc_pwd: password }: Fields) {
  const card = findCampusCard(sxSchoolId, account)
  return card?.password === password ? card : undefined
}

/**
 * Returns a card's transactions from the requested period in the SX card system's format. Like the real server, returns
 * a single transaction without an array around it.
 */
function getSxTransactions(card: CampusCard, { start_time, end_time }: Fields) {
  const oldestFirst = getCardTransactionsBetween(card, start_time, end_time).toReversed()
  const sxTransactions = oldestFirst.map(({ time, description, place, amountInCents }) => {
    const isPurchase = amountInCents < 0
    // Canteens upload their sales an hour later. The actual time of a purchase is part of `TradeExplain`.
    const uploadDelayInSeconds = isPurchase ? 3600 : 0
    return {
      HappenTime: formatTime(time + uploadDelayInSeconds),
      TradeKind: isPurchase ? '3032独立售饭' : '1001现金充值',
      TradeMoney: toYuan(Math.abs(amountInCents)),
      TradeExplain: isPurchase ? `${formatTimeWithoutSeparators(time)}-${place}-${description}` : place,
    }
  })
  return sxTransactions.length === 1 ? sxTransactions[0] : sxTransactions
}

/** Creates a school's API methods for the Dongl card system. Two schools use this system, each with its own methods. */
const createDonglMethods = (schoolId: number) => ({
  searchStudent: ({ acc_no }: Fields) =>
    replyWithCardData(findCampusCard(schoolId, acc_no), ({ account, studentName, isLost, balanceInCents }) => ({
      data: {
        accountno: account,
        empname: studentName,
        cardstat: isLost ? '挂失' : '正常',
        cardje: balanceInCents,
      },
    })),
  searchTransactions: ({ acc_no, start_time, end_time }: Fields) =>
    replyWithCardData(findCampusCard(schoolId, acc_no), (card) => {
      const transactions = getCardTransactionsBetween(card, start_time, end_time).toReversed()
      return {
        data: {
          JYdetail: transactions.map(({ time, description, place, amountInCents }, index) => ({
            paytime: formatTime(time),
            paytype: description,
            grpName: place,
            // Number of the payment terminal.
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

/** Returns a card's id in the Bashu card system, which differs from the student number. */
const getBashuCardId = ({ account }: CampusCard) => `A${account}`

const findCampusCardByBashuId = (cardId: unknown) =>
  campusCards.find((card) => card.schoolId === bashuSchoolId && getBashuCardId(card) === cardId)

/** Finds a student's campus card in the platform's own card system, which only one of the sample schools uses. */
function findPlatformCampusCard({ sc_code: schoolCode, code: studentNumber }: Fields) {
  const school = schools.find(({ code }) => code === schoolCode)
  return school?.id === platformSchoolId ? findCampusCard(platformSchoolId, studentNumber) : undefined
}

/** Finds the reservation for a top-up by its id (`recid`). The card and the amount must also match. */
const findTopUpReservation = ({ recid, money }: Fields, { account }: CampusCard) =>
  topUpReservations.find(
    (reservation) =>
      reservation.id === Number(recid) &&
      reservation.account === account &&
      reservation.amountInCents === toCents(money),
  )

/** Registers an order type for topping up campus cards. `findCard` returns the card that an order tops up. */
function registerCardTopUpOrders(orderType: number, findCard: (fields: Fields) => CampusCard | undefined) {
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
registerCardTopUpOrders(campusCardTopUpKind, ({ fueling_id, acc_no }) => findCampusCard(fueling_id, acc_no))
registerCardTopUpOrders(
  OrderKind.schoolCard,
  // `school_code` is a card id in the Bashu card system, or a student number in the platform's own card system.
  ({ shop_id, school_code }) => findCampusCardByBashuId(school_code) ?? findCampusCard(shop_id, school_code),
)

/** Registers an order type for paying school fees. `getFeeId` returns the id of the fee that an order pays. */
const registerSchoolFeeOrders = (orderType: number, getFeeId: (fields: Fields) => unknown) =>
  registerOrderKind(orderType, {
    getPriceOrError(fields) {
      const fee = findSchoolFee(getFeeId(fields))
      if (fee?.status !== SchoolFeeStatus.unpaid) return '这笔费用不用付了'
      const canBePaidNow = !fee.water_month || fee.water_month === formatTime(nowInSeconds(), 'YYYYMM')
      return canBePaidNow ? toCents(fee.total_fee) : '这笔费用现在不能付'
    },
    onPaid(fields, me, cents) {
      const fee = findSchoolFee(getFeeId(fields))!
      fee.status = SchoolFeeStatus.paid
      return addOrder(me.id, {
        order_type: OrderKind.schoolFee,
        cents,
        shopId: fee.merchant_id,
        status: OrderState.done,
      })
    },
    getShopId: (fields) => findSchoolFee(getFeeId(fields))?.merchant_id,
  })
registerSchoolFeeOrders(OrderKind.schoolFee, ({ payment_id }) => payment_id)
registerSchoolFeeOrders(jlbSchoolFeeKind, ({ orderid }) => orderid)

/** Replies with all fees that a school charges a student. The request contains the student number in `name`. */
const replyWithStudentFees = ({ merchant_id: schoolId, name: studentNumber }: Fields) =>
  ok(schoolFees.filter((fee) => fee.merchant_id === Number(schoolId) && fee.bill_number === String(studentNumber)))

function replyWithSchoolFee({ payment_orderid: feeId }: Fields) {
  const fee = findSchoolFee(feeId)
  return fee ? ok(fee) : refuse('没有找到这笔费用')
}

/** API methods for campus cards in all card systems, for school fees and for campus notices. */
export const schoolCardArea: Area = {
  school: {
    SXSearchStudent: (fields) =>
      replyWithCardData(findSxCampusCard(fields), ({ account, studentName, isLost, balanceInCents }) => ({
        ACC_NO: account,
        ACC_NAME: studentName,
        ACC_STATE: isLost ? '挂失' : '正常',
        ACC_MONEY: balanceInCents,
      })),
    SXStudentPayDetail: (fields) =>
      replyWithCardData(findSxCampusCard(fields), (card) => ({ OUT: getSxTransactions(card, fields) })),
    SXStudentLost: (fields, context) => reportCardLoss(findSxCampusCard(fields), context),

    DLSearchStudent: ({ acc_no }) =>
      replyWithCardData(findCampusCard(dlSchoolId, acc_no), ({ account, studentName, isLost, balanceInCents }) => ({
        data: {
          accNum: account,
          idNo: account,
          accName: studentName,
          cardStatusNum: isLost ? 2 : 1,
          balance: toYuan(balanceInCents),
        },
      })),
    DLSearchPay: ({ acc_no, start_time, end_time }) =>
      replyWithCardData(findCampusCard(dlSchoolId, acc_no), (card) => {
        const transactions = getCardTransactionsBetween(card, start_time, end_time).toReversed()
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
      replyWithCardData(findCampusCard(dlSchoolId, idcard), ({ account }) => ({
        data: { recId: createTopUpReservation(account, toCents(price)) },
      })),
    ),

    DonLSearchStudent: donglMethods.searchStudent,
    DonLSearchPay: donglMethods.searchTransactions,
    DonLstudentLost: donglMethods.reportLoss,
    FengxSearchStudent: fengxMethods.searchStudent,
    FengxSearchPay: fengxMethods.searchTransactions,
    FengxstudentLost: fengxMethods.reportLoss,

    searchBashuStudent: ({ school_id, acc_no }) =>
      replyWithCardData(findCampusCard(school_id, acc_no), (card) => ({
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
      replyWithCardData(findCampusCard(bashuSchoolId, custId), ({ transactions }) => ({
        info: {
          objs: transactions.map(({ time, description, place, amountInCents }) => ({
            tranDt: formatTimeWithoutSeparators(time),
            mercName: place,
            tranName: description,
            tranAmt: amountInCents / 100,
          })),
        },
      })),
    // The card system needs several ids of the card, so refuse the report if `cardId` is missing.
    guashiToBashu: ({ acc_no, cardId }, context) =>
      reportCardLoss(cardId ? findCampusCardByBashuId(acc_no) : undefined, context),

    // For an unknown student, the real server reports success and sends an error message as the student's name.
    QgetMoney(fields) {
      const card = findPlatformCampusCard(fields)
      if (!card) return ok({ name: '人员不存在' })
      return ok({ code: card.account, name: card.studentName, balance: toYuan(card.balanceInCents) })
    },
    Qorderdetail: (fields) =>
      replyWithCardData(findPlatformCampusCard(fields), (card) => ({
        data: getCardTransactionsBetween(card, fields.start, fields.end).map(({ time, amountInCents }) => ({
          time: formatTime(time),
          deal_state: amountInCents < 0 ? 1 : 3,
          amount: toYuan(Math.abs(amountInCents)),
        })),
      })),
    Qreport: (fields, context) => reportCardLoss(findPlatformCampusCard(fields), context),

    SchoolWx_DoPay: requireLogin((fields, { me }) => {
      const reply = startPayment(me, campusCardTopUpKind, { ...fields, type: PayType.weChat })
      return reply.code === 1 ? ok({ data: reply.data as Fields }) : refuse(reply.msg as string)
    }),

    searchPaymentOrderb: replyWithStudentFees,
    searchPaymentOrderJlb: replyWithStudentFees,
    getPaymentDetail: replyWithSchoolFee,
    getPaymentDetailJlb: replyWithSchoolFee,

    NoticeList() {
      const notices = articles.filter(({ type }) => type === schoolNoticeType)
      return ok(notices.map(({ id, title, describe, create_time, url }) => ({ id, title, describe, create_time, url })))
    },
  },
}
