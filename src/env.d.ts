/// <reference types="vite/client" />
/// <reference types="vant" />

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string | undefined
}

/**
 * Lets `includes` look for any number in a list of enum members: `[OrderState.paid, OrderState.sent].includes(status)`.
 * By default, TypeScript only accepts the members that are in the list.
 */
interface Array<T> {
  includes(value: T extends number ? number : never, fromIndex?: number): boolean
}
interface ReadonlyArray<T> {
  includes(value: T extends number ? number : never, fromIndex?: number): boolean
}
