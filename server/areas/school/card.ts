import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, refuse, signedIn, type Area, type Context, type Fields } from '../../area.ts'
import { now } from '../../kept.ts'
import { tellOperator } from '../../operator.ts'
import { cardTopUp, jlbFee, pay, payable } from '../../pay.ts'
import { articles, campus } from '../../town/news.ts'
import { tell } from '../../town/notices.ts'
import { keepOrder } from '../../town/orders.ts'
import {
  bashuSchool,
  cardOf,
  cards,
  dlSchool,
  donglSchool,
  fengxSchool,
  ownSchool,
  putOn,
  reservations,
  reserve,
  schoolFee,
  schoolFees,
  schools,
  sxSchool,
  type PupilCard,
} from '../../town/schools.ts'

const nobody = '没有找到这张卡'

/** Every card system speaks of the same cards in words of its own. */
function answer<Data>(card: PupilCard | undefined, say: (card: PupilCard) => Data) {
  return card ? ok(say(card)) : refuse(nobody)
}

function report(card: PupilCard | undefined, { request, me }: Context) {
  if (!card) return refuse(nobody)
  if (card.lost) return refuse('这张卡已经挂失过了')
  Object.assign(card, { lost: true, missedBy: me?.id })
  const path = `card?school=${card.school}&account=${card.account}`
  tellOperator(request, `${card.name} has lost the school card`, 'Found again', path)
  return ok(null, '挂失成功')
}

/** The school's office lifts the loss of a card. */
export function liftLoss({ school, account }: Fields) {
  const card = cardOf(school, account)
  if (!card?.lost) return refuse('这张卡没有挂失')
  card.lost = false
  tell(card.missedBy, '校园卡解挂了，又能用了', '/pages/userModule/school/schoollist?oneId=254&twoId=255')
  return ok(null, '已取消挂失')
}

/** What was paid between two times, in Unix seconds. */
const between = ({ uses }: PupilCard, from: unknown, to: unknown) =>
  uses.filter(({ time }) => time >= Number(from) && time <= Number(to))

const stamp = (time: number) => formatTime(time, 'YYYYMMDDhhmmss')

const sxCard = ({ acc_no, acc_pwd }: Fields) => {
  const card = cardOf(sxSchool, acc_no)
  return card?.password === acc_pwd ? card : undefined
}
/** This system tells what was paid the oldest first, and a single entry without a list. */
const sxUses = (card: PupilCard, { start_time, end_time }: Fields) => {
  const uses = between(card, start_time, end_time)
    .toReversed()
    .map(({ time, kind, place, cents }) => ({
      HappenTime: formatTime(time + 3600),
      TradeKind: cents < 0 ? '3032独立售饭' : '1001现金充值',
      TradeMoney: toYuan(Math.abs(cents)),
      TradeExplain: cents < 0 ? `${stamp(time)}-${place}-${kind}` : place,
    }))
  return uses.length === 1 ? uses[0] : uses
}

const donglSystem = (school: number) => ({
  find: ({ acc_no }: Fields) =>
    answer(cardOf(school, acc_no), ({ account, name, lost, cents }) => ({
      data: { accountno: account, empname: name, cardstat: lost ? '挂失' : '正常', cardje: cents },
    })),
  uses: ({ acc_no, start_time, end_time }: Fields) =>
    answer(cardOf(school, acc_no), (card) => ({
      data: {
        JYdetail: between(card, start_time, end_time)
          .toReversed()
          .map(({ time, kind, place, cents }, index) => ({
            paytime: formatTime(time),
            paytype: kind,
            grpName: place,
            winNo: 1 + (index % 6),
            fee: cents,
          })),
      },
    })),
  report: ({ acc_no }: Fields, context: Context) => report(cardOf(school, acc_no), context),
})
const dongl = donglSystem(donglSchool)
const fengx = donglSystem(fengxSchool)

/** Here cards have an id besides the pupil's number. */
const bashuId = ({ account }: PupilCard) => `A${account}`
const bashuCard = (id: unknown) => cards.find((one) => one.school === bashuSchool && bashuId(one) === id)

const ownCard = ({ sc_code, code }: Fields) =>
  schools.some((one) => one.id === ownSchool && one.code === sc_code) ? cardOf(ownSchool, code) : undefined

/** One card system takes only money that it expects, once. */
const reservationOf = ({ recid, money }: Fields, { account }: PupilCard) =>
  reservations.find((one) => one.id === Number(recid) && one.account === account && one.cents === toCents(money))

/** Puts money on a card that isn't lost, however the order names it. */
function topUp(orderType: number, find: (fields: Fields) => PupilCard | undefined) {
  const shop = (fields: Fields) => find(fields)?.school
  payable(orderType, {
    price(fields) {
      const card = find(fields)
      if (!card) return nobody
      if (card.lost) return '挂失的卡不能充值'
      if (card.school === dlSchool && !reservationOf(fields, card)) return '请先预约充值'
      return toCents(fields.money) || '金额不对'
    },
    paid(fields, me, cents) {
      const card = find(fields)!
      const reservation = reservationOf(fields, card)
      if (reservation) reservations.splice(reservations.indexOf(reservation), 1)
      putOn(card, cents)
      return keepOrder(me.id, {
        order_type: OrderKind.schoolCard,
        cents,
        shopId: shop(fields),
        status: OrderState.done,
      })
    },
    shop,
  })
}
topUp(cardTopUp, ({ fueling_id, acc_no }) => cardOf(fueling_id, acc_no))
topUp(OrderKind.schoolCard, ({ shop_id, school_code }) => bashuCard(school_code) ?? cardOf(shop_id, school_code))

const payFee = (orderType: number, id: (fields: Fields) => unknown) =>
  payable(orderType, {
    price(fields) {
      const fee = schoolFee(id(fields))
      if (fee?.status !== 1) return '这笔费用不用付了'
      const inItsMonth = !fee.water_month || fee.water_month === formatTime(now(), 'YYYYMM')
      return inItsMonth ? toCents(fee.total_fee) : '这笔费用现在不能付'
    },
    paid(fields, me, cents) {
      const fee = schoolFee(id(fields))!
      fee.status = 2
      return keepOrder(me.id, {
        order_type: OrderKind.schoolFee,
        cents,
        shopId: fee.merchant_id,
        status: OrderState.done,
      })
    },
    shop: (fields) => schoolFee(id(fields))?.merchant_id,
  })
payFee(OrderKind.schoolFee, ({ payment_id }) => payment_id)
payFee(jlbFee, ({ orderid }) => orderid)

const findFees = ({ merchant_id, name }: Fields) =>
  ok(schoolFees.filter((one) => one.merchant_id === Number(merchant_id) && one.bill_number === String(name)))
const showFee = ({ payment_orderid }: Fields) => {
  const fee = schoolFee(payment_orderid)
  return fee ? ok(fee) : refuse('没有找到这笔费用')
}

/** Pupils' cards in all their systems, and what schools bill. */
export const schoolCardArea: Area = {
  school: {
    SXSearchStudent: (fields) =>
      answer(sxCard(fields), ({ account, name, lost, cents }) => ({
        ACC_NO: account,
        ACC_NAME: name,
        ACC_STATE: lost ? '挂失' : '正常',
        ACC_MONEY: cents,
      })),
    SXStudentPayDetail: (fields) => answer(sxCard(fields), (card) => ({ OUT: sxUses(card, fields) })),
    SXStudentLost: (fields, context) => report(sxCard(fields), context),

    DLSearchStudent: ({ acc_no }) =>
      answer(cardOf(dlSchool, acc_no), ({ account, name, lost, cents }) => ({
        data: { accNum: account, idNo: account, accName: name, cardStatusNum: lost ? 2 : 1, balance: toYuan(cents) },
      })),
    DLSearchPay: ({ acc_no, start_time, end_time }) =>
      answer(cardOf(dlSchool, acc_no), (card) => ({
        data: {
          list: between(card, start_time, end_time)
            .toReversed()
            .map(({ time, kind, cents }) => ({ dealTime: formatTime(time), feeName: kind, monDeal: cents / 100 })),
        },
      })),
    DLstudentLost: ({ acc_no }, context) => report(cardOf(dlSchool, acc_no), context),
    DLdoPay: signedIn(({ idcard, price }) =>
      answer(cardOf(dlSchool, idcard), ({ account }) => ({ data: { recId: reserve(account, toCents(price)) } })),
    ),

    DonLSearchStudent: dongl.find,
    DonLSearchPay: dongl.uses,
    DonLstudentLost: dongl.report,
    FengxSearchStudent: fengx.find,
    FengxSearchPay: fengx.uses,
    FengxstudentLost: fengx.report,

    searchBashuStudent: ({ school_id, acc_no }) =>
      answer(cardOf(school_id, acc_no), (card) => ({
        info: {
          obj: {
            name: card.name,
            acctId: bashuId(card),
            custId: card.account,
            custMemberId: card.account,
            acctType: 1,
            cardId: card.account,
            acctIdx: 1,
            acctAmt: toYuan(card.cents),
            status: card.lost ? '001' : '000',
          },
        },
      })),
    shearBashuLog: ({ custId }) =>
      answer(cardOf(bashuSchool, custId), ({ uses }) => ({
        info: {
          objs: uses.map(({ time, kind, place, cents }) => ({
            tranDt: stamp(time),
            mercName: place,
            tranName: kind,
            tranAmt: cents / 100,
          })),
        },
      })),
    guashiToBashu: ({ acc_no, cardId }, context) => report(cardId ? bashuCard(acc_no) : undefined, context),

    // Where there is no such pupil it agrees all the same.
    QgetMoney(fields) {
      const card = ownCard(fields)
      return ok(card ? { code: card.account, name: card.name, balance: toYuan(card.cents) } : { name: '人员不存在' })
    },
    Qorderdetail: (fields) =>
      answer(ownCard(fields), (card) => ({
        data: between(card, fields.start, fields.end).map(({ time, cents }) => ({
          time: formatTime(time),
          deal_state: cents < 0 ? 1 : 3,
          amount: toYuan(Math.abs(cents)),
        })),
      })),
    Qreport: (fields, context) => report(ownCard(fields), context),

    SchoolWx_DoPay: signedIn((fields, { me }) => {
      const reply = pay(me, cardTopUp, { ...fields, type: PayType.weChat })
      return reply.code === 1 ? ok({ data: reply.data as Fields }) : refuse(reply.msg as string)
    }),

    searchPaymentOrderb: findFees,
    searchPaymentOrderJlb: findFees,
    getPaymentDetail: showFee,
    getPaymentDetailJlb: showFee,

    NoticeList: () =>
      ok(
        articles
          .filter(({ type }) => type === campus)
          .map(({ id, title, describe, create_time, url }) => ({ id, title, describe, create_time, url })),
      ),
  },
}
