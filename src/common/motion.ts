/** Whether he has asked his phone for less motion. The styles see to what they move themselves. */
export const calm = matchMedia('(prefers-reduced-motion: reduce)').matches

/** How a page scrolls to what was chosen. */
export const smooth: ScrollBehavior = calm ? 'auto' : 'smooth'
