declare module '@/api/replies' {
  interface Replies {
    'user.apply_loan': null
    'user.applyJiangJin': null
  }
}

export {}
