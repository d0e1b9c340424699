declare module '@/api/replies' {
  interface Replies {
    'user.apply_loan': null
    'user.applyJiangJin': null
  }

  interface RequestParams {
    /** Either a loan application, with `loan_lines`, or a service provider's application, with `loan_company`. */
    'user.apply_loan': {
      /** Type of partner that the company wants to become, as Chinese text. */
      loan_company?: string
      loan_name: string
      loan_mobile: string
      /** Amount of the loan. */
      loan_lines?: string
    }
    /** A company's application for storage space in the warehouse. */
    'user.applyJiangJin': {
      /** Name of the company. */
      businessa: string
      /** Name of the contact person. */
      businessb: string
      /** Phone number of the contact person. */
      businessc: string
      /** Whether the company needs an advance payment, as Chinese text. */
      businessd: string
      /** Amount of the advance payment. */
      businesse: string
    }
  }
}

export {}
