import { loadEnv, type Plugin } from 'vite'

/** The settings that each feature needs, without their prefix `VITE_`. */
const settingsByFeature: Record<string, string[]> = {
  'customer hotline': ['HOTLINE'],
  'chat with customer service': ['WECOM_CHAT'],
  'uploading pictures and videos': ['UPLOAD_ADDRESS'],
  'WeChat Pay': ['MINI_PROGRAM', 'WECHAT_APP', 'OFFICIAL_ACCOUNT'],
  'linking a WeChat account': ['WECHAT_PROFILES'],
  'bank transfers for cattle feed': ['PAYEE_NAME', 'PAYEE_ACCOUNT', 'PAYEE_BANK'],
  'smart home devices': ['DEVICE_TOKEN_HOST', 'DEVICE_HOST', 'DEVICE_ACCOUNT', 'DEVICE_SERVICE', 'DEVICE_KEY'],
  'map images': ['MAP_TILES'],
  'ear tag measurements': ['EAR_TAG_HOST'],
  'loans of the partner bank': ['LOAN_BANK'],
  'epidemic map': ['EPIDEMIC_MAP'],
  'contact details of the cattle research institute': [
    'INSTITUTE_NAME',
    'INSTITUTE_CONTACT',
    'INSTITUTE_PHONE',
    'INSTITUTE_EMAIL',
    'INSTITUTE_ADDRESS',
  ],
  'contact details of the talent bureau': ['TALENT_BUREAU', 'TALENT_ADDRESS', 'TALENT_PHONE', 'TALENT_ADMINISTRATOR'],
  'information about the canteen for elderly people': ['CANTEEN_NAME', 'CANTEEN_LOGO', 'CANTEEN_INTRODUCTION'],
  'names, numbers and pictures on a few other pages': [
    'FARM_SHOP_PICTURE',
    'FIRST_PASSWORD',
    'GENE_LABORATORY',
    'PARTNER_FIRM',
    'PICKUP_SHOP',
    'POINTS_COUNTER',
  ],
}

/** Returns a line of text for each feature with missing settings. */
function describeMissingSettings(env: Record<string, string>) {
  const lines: string[] = []
  for (const [feature, settings] of Object.entries(settingsByFeature)) {
    const missingSettings = settings.map((setting) => `VITE_${setting}`).filter((setting) => !env[setting])
    if (missingSettings.length) lines.push(`  ${feature}: ${missingSettings.join(', ')}`)
  }
  return lines
}

/** Prints which features the built app lacks because their settings are missing. */
export function reportMissingSettingsPlugin(): Plugin {
  let reportLines: string[] = []
  let isBuildWritten = false
  return {
    name: 'report-missing-settings',
    apply: 'build',
    configResolved({ mode, envDir }) {
      // Builds for the local server need no settings.
      if (mode !== 'town') reportLines = describeMissingSettings(loadEnv(mode, envDir || process.cwd()))
    },
    writeBundle() {
      isBuildWritten = true
    },
    closeBundle: {
      order: 'post',
      handler() {
        // Vite also calls this hook after a failed build, which needs no report.
        if (!isBuildWritten || !reportLines.length) return
        const report = [
          '\nThe build is ready, but the following features will be missing or incomplete, because they need more settings:',
          ...reportLines,
          'To enable a feature, add its settings to `.env.production.local` and build again. The README explains each setting.',
        ]
        console.info(report.join('\n'))
      },
    },
  }
}
