export interface OrderStatus {
  label: string
  /** Whether the order is unpaid (red), in progress (amber) or closed (grey). */
  progress: 'unpaid' | 'active' | 'over'
}
