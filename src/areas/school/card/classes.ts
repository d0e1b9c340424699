import type { Numeric } from '@/common/numeric'
import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

interface ServiceClass {
  title: string
  /** What a merchant of the class is opened for. */
  open?: (merchant: MerchantListRow) => unknown
}

const searchFees = ({ id }: MerchantListRow) =>
  push('pages/userModule/school/tuitionfees/studentsearch', { merchant_id: id })

/** What the list of schools and companies can be opened for. */
const classes: Record<number, ServiceClass> = {
  255: {
    title: '校园卡',
    open: ({ id, school_code, bashu }) =>
      push('pages/userModule/school/login', { merchant_id: id, school_code, bashu }),
  },
  609: { title: '学杂费', open: searchFees },
  1312: { title: '延时费', open: searchFees },
  347: { title: '学生保险' },
  345: { title: '水费', open: ({ id }) => push('pages/userModule/waterRate/waterQuery', { merchant_id: id }) },
  630: { title: '燃气费', open: ({ id }) => push('pages/userModule/fuelGas/fuelGas', { merchant_id: id }) },
}

export const classOf = (id: Numeric): ServiceClass => classes[Number(id)] ?? { title: '' }
