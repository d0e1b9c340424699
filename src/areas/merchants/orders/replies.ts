export {}

declare module '@/api/replies' {
  interface Replies {
    'user.createOrderT': { order_id?: number } | null
  }
}
