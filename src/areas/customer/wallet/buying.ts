import type { Numeric } from '@/common/numeric'

export const faceValues = [100, 200, 300, 500, 1000]

/** Whether a stored-value card can be had with so much on it, in yuan. */
export const isCardValue = (yuan: Numeric) =>
  /^\d+(\.\d+)?$/.test(String(yuan)) && Number(yuan) >= 1 && Number(yuan) <= 1000
