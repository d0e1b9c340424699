/*
 * Checks a fixed table of features against the variables that Vite loads for the current mode, and
 * lists those that lack a setting once the bundle closes; `configResolved` fills `lines` and
 * `closeBundle` prints them, so both share that variable.
 */
import { loadEnv, type Plugin } from 'vite'

/** What people do without, as long as these settings are missing. */
const needs: Record<string, string[]> = {
  'the hotline': ['HOTLINE'],
  'the chat with customer service': ['WECOM_CHAT'],
  'paying in WeChat': ['MINI_PROGRAM', 'WECHAT_APP'],
  'paying in its own browser': ['OFFICIAL_ACCOUNT'],
  'bank transfers for feed': ['PAYEE_NAME', 'PAYEE_ACCOUNT', 'PAYEE_BANK'],
  'pictures of maps': ['MAP_TILES'],
  'smart devices at home': ['DEVICE_TOKEN_HOST', 'DEVICE_HOST', 'DEVICE_ACCOUNT', 'DEVICE_SERVICE', 'DEVICE_KEY'],
  'whom to ask, and where to go': ['INSTITUTE_NAME', 'TALENT_BUREAU', 'CANTEEN_NAME', 'POINTS_COUNTER'],
}

/** A build ends with what its users do without. The town has all of it. */
export function missing(): Plugin {
  let lines: string[] = []
  return {
    name: 'missing',
    apply: 'build',
    configResolved({ mode, envDir }) {
      const known = loadEnv(mode, envDir || process.cwd())
      // An empty value counts as missing, just like an absent one. If `VITE_PAYEE_BANK` alone is
      // unset, the bank transfers keep only that name.
      const missing = Object.entries(needs).map(
        ([what, names]) => [what, names.map((name) => `VITE_${name}`).filter((name) => !known[name])] as const,
      )
      // `flatMap` drops the empty arrays, so complete features leave no line.
      lines = missing.flatMap(([what, names]) =>
        mode === 'town' || !names.length ? [] : `  ${what}: ${names.join(', ')}`,
      )
    },
    closeBundle: {
      order: 'post',
      handler() {
        if (lines.length)
          console.info(['\nPeople do without', ...lines, 'until these are set: see the README.'].join('\n'))
      },
    },
  }
}
