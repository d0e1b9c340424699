declare module '@/api/replies' {
  interface Replies {
    'merchant.Apply': null
  }
}
export {}
