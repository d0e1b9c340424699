declare module '@/api/replies' {
  interface Replies {
    'user.apply_loan': null
    'user.applyJiangJin': null
  }

  interface RequestParams {
    'user.apply_loan': { loan_company?: string; loan_name: string; loan_mobile: string; loan_lines?: string }
    'user.applyJiangJin': {
      businessa: string
      businessb: string
      businessc: string
      businessd: string
      businesse: string
    }
  }
}

export {}
