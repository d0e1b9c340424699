/**
 * Returns whether the user can type into an element. While such an element has the focus, the phone's keyboard may be
 * open. It closes if the focus moves elsewhere.
 */
export const isTextField = (element: Element | null): element is HTMLInputElement | HTMLTextAreaElement =>
  element?.matches('input:not([type=checkbox]):not([type=radio]), textarea') ?? false
