/** Whether he has asked his phone for less motion. The styles see to what they move themselves. */
export const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches

/** How a page scrolls to what was chosen. */
export const scrollBehavior: ScrollBehavior = prefersReducedMotion ? 'auto' : 'smooth'
