/**
 * Whether the user has turned off animations in the phone's settings. Only scripts need to check this, because the
 * stylesheet already turns off CSS animations.
 */
export const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches

/** Pass this as the `behavior` option when scrolling to an element. */
export const scrollBehavior: ScrollBehavior = prefersReducedMotion ? 'auto' : 'smooth'
