import type { Numeric } from '@/common/numeric'
import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

interface ServiceCategory {
  title: string
  /** Opens the page on which the user pays the chosen merchant. Some categories have no such page. */
  openMerchant?: (merchant: MerchantListRow) => unknown
}

const openFeeSearch = ({ id }: MerchantListRow) =>
  push('pages/userModule/school/tuitionfees/studentsearch', { merchant_id: id })

/** Categories in which the app lists schools and utility companies. The keys are the server's category ids. */
const serviceCategories: Record<number, ServiceCategory> = {
  255: {
    title: '校园卡',
    openMerchant: ({ id, school_code, bashu }) =>
      push('pages/userModule/school/login', { merchant_id: id, school_code, bashu }),
  },
  609: { title: '学杂费', openMerchant: openFeeSearch },
  1312: { title: '延时费', openMerchant: openFeeSearch },
  347: { title: '学生保险' },
  345: {
    title: '水费',
    openMerchant: ({ id }) => push('pages/userModule/waterRate/waterQuery', { merchant_id: id }),
  },
  630: {
    title: '燃气费',
    openMerchant: ({ id }) => push('pages/userModule/fuelGas/fuelGas', { merchant_id: id }),
  },
}

/** Returns the category with this id. For an unknown id, the title is empty and merchants open no page. */
export const getServiceCategory = (id: Numeric): ServiceCategory => serviceCategories[Number(id)] ?? { title: '' }
