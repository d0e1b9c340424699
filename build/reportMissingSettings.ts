/*
 * Tells whoever runs a build which features lack settings. `configResolved` compares the table
 * with the loaded environment and keeps the finished text in `lines`. `writeBundle` then notes
 * that output exists, and `closeBundle` prints the text only if both have left something to
 * report.
 */
import { loadEnv, type Plugin } from 'vite'

/** What people do without, as long as these settings are missing. */
const needs: Record<string, string[]> = {
  'the hotline': ['HOTLINE'],
  'the chat with customer service': ['WECOM_CHAT'],
  'sending pictures and films': ['UPLOAD_ADDRESS'],
  'paying in WeChat': ['MINI_PROGRAM', 'WECHAT_APP', 'OFFICIAL_ACCOUNT'],
  'linking their WeChat': ['WECHAT_PROFILES'],
  'bank transfers for feed': ['PAYEE_NAME', 'PAYEE_ACCOUNT', 'PAYEE_BANK'],
  'smart devices at home': ['DEVICE_TOKEN_HOST', 'DEVICE_HOST', 'DEVICE_ACCOUNT', 'DEVICE_SERVICE', 'DEVICE_KEY'],
  'pictures of maps': ['MAP_TILES'],
  'what ear tags measure, the partner bank and the map of the epidemic': ['EAR_TAG_HOST', 'LOAN_BANK', 'EPIDEMIC_MAP'],
  'the institute for cattle research': [
    'INSTITUTE_NAME',
    'INSTITUTE_CONTACT',
    'INSTITUTE_PHONE',
    'INSTITUTE_EMAIL',
    'INSTITUTE_ADDRESS',
  ],
  'the bureau for talents': ['TALENT_BUREAU', 'TALENT_ADDRESS', 'TALENT_PHONE', 'TALENT_ADMINISTRATOR'],
  'who cooks for the old': ['CANTEEN_NAME', 'CANTEEN_LOGO', 'CANTEEN_INTRODUCTION'],
  'a name, a number or a picture on single pages': [
    'FARM_SHOP_PICTURE',
    'FIRST_PASSWORD',
    'GENE_LABORATORY',
    'PARTNER_FIRM',
    'PICKUP_SHOP',
    'POINTS_COUNTER',
  ],
}

/** A build ends with what its users do without. The town has all of it. */
export function reportMissingSettings(): Plugin {
  let lines: string[] = []
  /** What has failed ends, too. */
  let isWritten = false
  return {
    name: 'missing',
    apply: 'build',
    configResolved({ mode, envDir }) {
      // Without a third argument, `loadEnv` returns only variables that begin with `VITE_`, hence
      // the prefix added to each name below.
      const known = loadEnv(mode, envDir || process.cwd())
      const missing = Object.entries(needs).map(
        ([what, names]) => [what, names.map((name) => `VITE_${name}`).filter((name) => !known[name])] as const,
      )
      // An unset `VITE_HOTLINE` gives "  the hotline: VITE_HOTLINE". In mode `town` the list stays
      // empty, which also keeps `closeBundle` silent.
      lines = missing.flatMap(([what, names]) =>
        mode === 'town' || !names.length ? [] : `  ${what}: ${names.join(', ')}`,
      )
    },
    // This hook runs only after the files have been written, so a build that fails earlier leaves
    // the flag false.
    writeBundle: () => void (isWritten = true),
    closeBundle: {
      order: 'post',
      handler() {
        if (isWritten && lines.length)
          console.info(['\nPeople do without', ...lines, 'until these are set: see the README.'].join('\n'))
      },
    },
  }
}
