/// <reference types="vite/client" />
/// <reference types="vant" />

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string | undefined
}
