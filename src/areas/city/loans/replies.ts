declare module '@/api/replies' {
  interface Replies {
    'user.apply_loan': null
    'user.applyJiangJin': null
  }

  interface RequestParams {
    /** An application for a loan (with `loan_lines`), or as a service provider (with `loan_company`). */
    'user.apply_loan': {
      /** Type of partner, such as "hardware". */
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
