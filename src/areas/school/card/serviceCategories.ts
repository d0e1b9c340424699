import type { Numeric } from '@/common/numeric'
import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

/** A category of merchants that users pay in the app, such as schools or utility companies. */
interface ServiceCategory {
  title: string
  /** Opens the page where the user pays a merchant. Some categories have no such page. */
  openPaymentPage?: (merchant: MerchantListRow) => unknown
}

const openSchoolFeeSearch = ({ id }: MerchantListRow) =>
  push('pages/userModule/school/tuitionfees/studentsearch', { merchant_id: id })

/** Service categories, keyed by the server's category id. */
const serviceCategories: Record<number, ServiceCategory> = {
  255: {
    title: '校园卡',
    openPaymentPage: ({ id, school_code, bashu }) =>
      push('pages/userModule/school/login', { merchant_id: id, school_code, bashu }),
  },
  609: { title: '学杂费', openPaymentPage: openSchoolFeeSearch },
  1312: { title: '延时费', openPaymentPage: openSchoolFeeSearch },
  347: { title: '学生保险' },
  345: {
    title: '水费',
    openPaymentPage: ({ id }) => push('pages/userModule/waterRate/waterQuery', { merchant_id: id }),
  },
  630: {
    title: '燃气费',
    openPaymentPage: ({ id }) => push('pages/userModule/fuelGas/fuelGas', { merchant_id: id }),
  },
}

/** Returns a service category. For an unknown id, returns a category without a title and payment page. */
export const getServiceCategory = (id: Numeric): ServiceCategory => serviceCategories[Number(id)] ?? { title: '' }
