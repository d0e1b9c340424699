/**
 * Whether the user has turned off animations in the phone's settings. Only needed for animations that start in a
 * script, because the stylesheet already turns off CSS animations.
 */
export const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches

/** The `behavior` option for scrolling to an element. */
export const scrollBehavior: ScrollBehavior = prefersReducedMotion ? 'auto' : 'smooth'
