/**
 * The payments that a shipper makes for a freight order. The payment page expects one of these numbers as `type`, or no
 * `type` if a driver pays the service fee for taking an order.
 */
export const freightPaymentType = { technicalServiceFee: 2, freightCharge: 3 } as const
