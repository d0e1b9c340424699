/**
 * Returns the rules for hospital appointments. `refundPeriod` says when patients can claim back the part of the fee
 * that their health insurance covers, such as "在 3 天内" (within 3 days).
 */
const getAppointmentRules = (refundPeriod: string) => [
  '挂号费到医院付。App 内挂号需先全额自费，暂不支持医保结算。',
  `诊查费中由医保承担的部分，请${refundPeriod}携带就诊人医保卡到医院收费窗口办理退费。`,
  '就诊时请带上就诊人的身份证原件和医保卡；儿童请带户口本。',
  '不能就诊需要退诊查费的，请到医院收费窗口办理。',
  '预约的患者请在就诊时段开始前 30 分钟，到自助机上签到取号。',
  '当天挂号的患者不用签到，直接到诊室外候诊。',
]

/** The rules that users accept before they book an appointment. */
export const bookingNotice = getAppointmentRules('在 3 天内')
/** The same rules, but without a time limit for refunds. */
export const generalRules = getAppointmentRules('')
