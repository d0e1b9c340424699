/**
 * Payments that a shipper makes for a freight order: the `type` parameter of the payment page. The page has no `type`
 * when a driver pays the service fee for taking an order.
 */
export const freightPaymentType = { technicalServiceFee: 2, freightCharge: 3 } as const
