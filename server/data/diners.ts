/*
 * Holds the applications for cheaper canteen meals and works out where each one stands. No status
 * is stored: it is derived on each call from `remarks` and `sent`, so changing either field can
 * change the outcome. `isCertified` builds on that same derivation.
 */
import { hoursAgo, table } from '../tables.ts'
import { getAvatarPath, getPicturePath } from '../pictures/paths.ts'
import { isSeen } from './communities.ts'

interface Diner {
  user: number
  canteen_name: string
  /**
   * A string, because the number can end in X, as in 50010119580722003X.
   */
  canteen_idcard: string
  canteen_mobile: string
  canteen_img: string
  idcard_light: string
  idcard_dark: string
  /** Why it was refused. */
  remarks: string
  /** Unix seconds. */
  sent: number
}

const card = {
  idcard_light: getPicturePath('identification-card', 'blue'),
  idcard_dark: getPicturePath('identification-card', 'red'),
}

/** Who has asked for cheaper meals in the canteens for the old. */
export const diners = table('diners', (): Diner[] => [
  {
    user: 107,
    canteen_name: '陈阿婆',
    canteen_idcard: '500101194803120024',
    canteen_mobile: '13800000007',
    ...card,
    canteen_img: getAvatarPath('old-woman-light', 'violet'),
    remarks: '',
    sent: hoursAgo(900),
  },
  {
    user: 102,
    canteen_name: '周德海',
    canteen_idcard: '50010119580722003X',
    canteen_mobile: '13800000002',
    ...card,
    canteen_img: getAvatarPath('old-man-light', 'sand'),
    sent: hoursAgo(50),
    remarks: '身份证反面反光，看不清有效期，请重新拍',
  },
])

/** 3 refused, 2 certified, 1 still looked at. */
export const dinerStatus = ({ remarks, sent }: Diner) => (remarks ? 3 : isSeen(sent) ? 2 : 1)
/**
 * One certified application is enough, even if the same person has a refused one too. A non-empty
 * `remarks` rules an application out whatever its age; someone without applications gets false.
 */
export const isCertified = (personId: number) => diners.some((one) => one.user === personId && dinerStatus(one) === 2)
