import { getAvatarPath, getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'
import { isReviewFinished } from './communities.ts'

/** An application for subsidised meals in the canteens for elderly people. */
interface MealSubsidyApplication {
  user: number
  canteen_name: string
  canteen_idcard: string
  canteen_mobile: string
  canteen_img: string
  idcard_light: string
  idcard_dark: string
  /** Reason for the rejection. Empty if the application wasn't rejected. */
  remarks: string
  /** Time of the application, in Unix seconds. */
  submittedAt: number
}

const idCardPhotos = {
  idcard_light: getPicturePath('identification-card', 'blue'),
  idcard_dark: getPicturePath('identification-card', 'red'),
}

export const mealSubsidyApplications = table('diners', (): MealSubsidyApplication[] => [
  {
    user: 107,
    canteen_name: '陈阿婆',
    canteen_idcard: '500101194803120024',
    canteen_mobile: '13800000007',
    ...idCardPhotos,
    canteen_img: getAvatarPath('old-woman-light', 'violet'),
    remarks: '',
    submittedAt: hoursAgo(900),
  },
  {
    user: 102,
    canteen_name: '周德海',
    canteen_idcard: '50010119580722003X',
    canteen_mobile: '13800000002',
    ...idCardPhotos,
    canteen_img: getAvatarPath('old-man-light', 'sand'),
    submittedAt: hoursAgo(50),
    remarks: '身份证反面反光，看不清有效期，请重新拍',
  },
])

const subsidyStatus = { underReview: 1, approved: 2, rejected: 3 }

/** Returns the status of an application. Only rejected applications have remarks. */
export function getMealSubsidyStatus({ remarks, submittedAt }: MealSubsidyApplication) {
  if (remarks) return subsidyStatus.rejected
  return isReviewFinished(submittedAt) ? subsidyStatus.approved : subsidyStatus.underReview
}

/** Returns whether a user can get subsidised meals in the canteens for elderly people. */
export const hasMealSubsidy = (userId: number) =>
  mealSubsidyApplications.some(
    (application) => application.user === userId && getMealSubsidyStatus(application) === subsidyStatus.approved,
  )
