/** The status of an order in a list. */
export interface OrderStatus {
  label: string
  /** Whether the order is unpaid (red), in progress (amber) or closed (grey). */
  state: 'unpaid' | 'active' | 'over'
}
