/** The status of an order in a list. */
export interface OrderStatus {
  label: string
  /** Whether the user still has to pay (red), the order is under way (amber), or it is over (grey). */
  state: 'unpaid' | 'active' | 'over'
}
