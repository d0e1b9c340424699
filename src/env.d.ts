/// <reference types="vite/client" />
/// <reference types="vant" />

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string | undefined
}

/** Whether a state is one of a few can be asked whatever else it can be: `[OrderState.paid, OrderState.sent].includes(status)`. */
interface Array<T> {
  includes(one: T extends number ? number : never, from?: number): boolean
}
interface ReadonlyArray<T> {
  includes(one: T extends number ? number : never, from?: number): boolean
}
