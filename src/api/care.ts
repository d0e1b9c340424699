type Test = (path: string) => boolean

/**
 * Which requests need care: `neverTwice.ts`, whose list comes with the catalogue. What goes out before only asks for
 * something.
 */
export const care: { neverTwice: Test; isDeed: Test } = { neverTwice: () => false, isDeed: () => false }
