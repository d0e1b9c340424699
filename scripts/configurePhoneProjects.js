/**
 * Adds the app's permissions, links and other settings to the Android and iPhone projects that Capacitor creates.
 * Capacitor runs this script after each `npx cap sync`, because package.json names it `capacitor:sync:after`. Settings
 * that are already in a project stay as they are, so you can change them by hand.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const settingsFile = '.env.production.local'
if (existsSync(settingsFile)) process.loadEnvFile(settingsFile)
const { VITE_APP_LINK = '', VITE_WECHAT_APP, VITE_UPDATES } = process.env

/** Links with this scheme open the app. Android only recognises schemes in lower case. */
const linkScheme = /^(?!https?:)[a-z][a-z\d+.-]*(?=:\/\/)/.exec(VITE_APP_LINK.toLowerCase())?.[0] ?? 'lumaro'

/**
 * Changes a file. Each edit replaces `search` with `replacement`, unless the original file contains `marker`. The
 * marker shows that an earlier run of this script, or a developer, has already made the change.
 */
function editFile(file, edits) {
  const originalText = readFileSync(file, 'utf8')
  let text = originalText
  for (const { marker, search, replacement } of edits) {
    if (originalText.includes(marker)) continue
    if (!text.includes(search)) {
      throw new Error(
        `Can't change ${file}, because it doesn't contain "${search}". Capacitor may have changed its template. Change ` +
          `the file yourself, so that it contains the text below, and then run \`npx cap sync\` again.\n${replacement}`,
      )
    }
    text = text.replace(search, () => replacement)
  }
  if (text !== originalText) writeFileSync(file, text)
}

// ---- Android ----

const createPermissionTag = (name) => `    <uses-permission android:name="android.permission.${name}" />\n`
const permissionTags = [
  'CAMERA',
  'READ_CONTACTS',
  // The app only reads contacts, but the contacts plugin always requests both permissions.
  'WRITE_CONTACTS',
  'REQUEST_IGNORE_BATTERY_OPTIMIZATIONS',
].map(createPermissionTag)

/** Lets the app install its own updates. Google Play rejects apps that request this permission. */
const installPermissionTag = createPermissionTag('REQUEST_INSTALL_PACKAGES')

const weChatActivity = 'ee.forgr.plugin.capacitor_wechat.WechatResponseActivity'
const createWeChatAlias = (name) => `        <activity-alias
            android:name="\${applicationId}.wxapi.${name}"
            android:exported="true"
            android:targetActivity="${weChatActivity}" />
`
/** WeChat sends its results to two activities with fixed names. Both are aliases of the WeChat plugin's activity. */
const weChatActivityTags = `        <activity
            android:name="${weChatActivity}"
            android:exported="false"
            android:launchMode="singleTask"
            android:taskAffinity="\${applicationId}"
            android:theme="@android:style/Theme.Translucent.NoTitleBar" />
${createWeChatAlias('WXEntryActivity')}${createWeChatAlias('WXPayEntryActivity')}`

const linkFilterTag = `
            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="${linkScheme}" />
            </intent-filter>
`

/** Without this list, Android hides WeChat and the camera app from the app. */
const queriesTag = `
    <queries>
        <package android:name="com.tencent.mm" />
        <intent>
            <action android:name="android.media.action.VIDEO_CAPTURE" />
        </intent>
    </queries>
`

/** Creates an edit that adds a tag to the end of the Android manifest. */
const createManifestEdit = (tag, marker = tag) => ({ marker, search: '</manifest>', replacement: `${tag}</manifest>` })

function removeInstallPermission(manifestFile) {
  const manifest = readFileSync(manifestFile, 'utf8')
  if (manifest.includes(installPermissionTag)) writeFileSync(manifestFile, manifest.replace(installPermissionTag, ''))
}

function configureAndroidProject() {
  const mainFolder = 'android/app/src/main'
  const manifestFile = `${mainFolder}/AndroidManifest.xml`
  const mainActivity = 'android:name=".MainActivity"'
  const updatesComeFromStore = VITE_UPDATES === 'store'
  editFile(manifestFile, [
    {
      marker: 'usesCleartextTraffic',
      search: '<application',
      replacement: '<application\n        android:usesCleartextTraffic="true"',
    },
    // A backup would contain the user's login.
    { marker: 'allowBackup="false"', search: 'allowBackup="true"', replacement: 'allowBackup="false"' },
    {
      marker: 'screenOrientation',
      search: mainActivity,
      replacement: `${mainActivity}\n            android:screenOrientation="portrait"`,
    },
    {
      marker: `android:scheme="${linkScheme}"`,
      search: '            </intent-filter>\n',
      replacement: `            </intent-filter>\n${linkFilterTag}`,
    },
    { marker: 'wxapi', search: '    </application>', replacement: `\n${weChatActivityTags}    </application>` },
    createManifestEdit(queriesTag, 'com.tencent.mm'),
    ...permissionTags.map((tag) => createManifestEdit(tag)),
    ...(updatesComeFromStore ? [] : [createManifestEdit(installPermissionTag)]),
  ])
  if (updatesComeFromStore) removeInstallPermission(manifestFile)

  const titleStyle = '<item name="windowNoTitle">true</item>'
  editFile(`${mainFolder}/res/values/styles.xml`, [
    // The app has no dark mode.
    {
      marker: 'AppCompat.Light.NoActionBar',
      search: 'AppCompat.DayNight.NoActionBar',
      replacement: 'AppCompat.Light.NoActionBar',
    },
    {
      marker: 'windowBackground',
      search: titleStyle,
      replacement: `${titleStyle}\n        <item name="android:windowBackground">#f8f8f8</item>`,
    },
  ])
  editFile('android/variables.gradle', [
    { marker: 'minSdkVersion = 29', search: 'minSdkVersion = 24', replacement: 'minSdkVersion = 29' },
  ])
}

// ---- iPhone ----

const createStringTag = (text) => `<string>${text}</string>`
const createArrayTag = (...texts) => `<array>${texts.map(createStringTag).join('')}</array>`

/**
 * Entries for the iPhone project's Info.plist. iOS shows the usage descriptions when it asks the user for a permission.
 */
const infoEntries = {
  NSCameraUsageDescription: createStringTag('用于拍照、录像和扫码'),
  NSMicrophoneUsageDescription: createStringTag('用于录制视频的声音'),
  NSPhotoLibraryUsageDescription: createStringTag('用于选择要上传的照片和视频'),
  NSPhotoLibraryAddUsageDescription: createStringTag('用于把图片保存到相册'),
  // If the user has only allowed access to some photos, don't ask again after each start of the app. The user can still
  // select other photos.
  PHPhotoLibraryPreventAutomaticLimitedAccessAlert: '<true/>',
  NSContactsUsageDescription: createStringTag('用于从通讯录选择联系人'),
  NSLocationWhenInUseUsageDescription: createStringTag('用于查找附近的商家、填写地址和记录运输轨迹'),
  NSLocationAlwaysAndWhenInUseUsageDescription: createStringTag('用于在运输途中持续记录轨迹'),
  NSAppTransportSecurity: '<dict><key>NSAllowsArbitraryLoadsInWebContent</key><true/></dict>',
  UIBackgroundModes: createArrayTag('location'),
  LSApplicationQueriesSchemes: createArrayTag('weixin', 'weixinULAPI', 'weixinURLParamsAPI'),
  CFBundleLocalizations: createArrayTag('zh_CN'),
  CFBundleURLTypes: '<array>\n\t</array>',
}

/** Creates an edit that adds an entry to Info.plist. */
const createInfoEntryEdit = ([key, value]) => {
  const endOfFile = '</dict>\n</plist>'
  return {
    marker: `<key>${key}</key>`,
    search: endOfFile,
    replacement: `\t<key>${key}</key>\n\t${value}\n${endOfFile}`,
  }
}

/** Creates an edit that registers a scheme in Info.plist. iOS then opens links with this scheme in the app. */
function createLinkSchemeEdit(scheme) {
  const startOfList = '<key>CFBundleURLTypes</key>\n\t<array>'
  const schemeTag = `<dict><key>CFBundleURLSchemes</key>${createArrayTag(scheme)}</dict>`
  return { marker: createStringTag(scheme), search: startOfList, replacement: `${startOfList}\n\t\t${schemeTag}` }
}

/** Swift code that passes the result of the push registration to Capacitor. */
const pushRegistrationCode = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

/**
 * Swift code that passes WeChat's results to the WeChat plugin, which only receives them through this notification.
 */
const weChatResultCode = `
        NotificationCenter.default.post(
            name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": userActivity])`

/**
 * Swift code for starting the app by tapping a push notification. iOS reports the tap before Capacitor listens for
 * taps, so this code passes the tap on. If Capacitor reports the tap twice, the app still opens the page only once.
 */
const notificationLaunchCode = `

        if let response = connectionOptions.notificationResponse,
           let controller = window?.rootViewController as? CAPBridgeViewController {
            controller.loadViewIfNeeded()
            controller.bridge?.notificationRouter.userNotificationCenter(.current(), didReceive: response) {}
        }`

/** Swift code that lets the user go back by swiping from the left edge, and zoom with two fingers. */
const viewControllerCode = `
class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        webView?.allowsBackForwardNavigationGestures = true
    }

    override func webViewConfiguration(for instanceConfiguration: InstanceConfiguration) -> WKWebViewConfiguration {
        let configuration = super.webViewConfiguration(for: instanceConfiguration)
        configuration.ignoresViewportScaleLimits = true
        return configuration
    }
}
`

/**
 * Reasons for using certain system functions, as codes that Apple defines. The App Store requires these reasons,
 * because the plugins read the app's own settings and the dates of files.
 */
const privacyReasons = { UserDefaults: 'CA92.1', FileTimestamp: 'C617.1' }
const privacyReasonTags = Object.entries(privacyReasons).map(
  ([category, reason]) => `
\t\t<dict>
\t\t\t<key>NSPrivacyAccessedAPIType</key>
\t\t\t<string>NSPrivacyAccessedAPICategory${category}</string>
\t\t\t<key>NSPrivacyAccessedAPITypeReasons</key>
\t\t\t${createArrayTag(reason)}
\t\t</dict>`,
)
const privacyManifest = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
\t<key>NSPrivacyAccessedAPITypes</key>
\t<array>${privacyReasonTags.join('')}
\t</array>
</dict>
</plist>
`

function configureInfoFile(file) {
  const portraitTag = '<string>UIInterfaceOrientationPortrait</string>'
  const landscapeTags = ['Left', 'Right'].map((side) => `\n\t\t<string>UIInterfaceOrientationLandscape${side}</string>`)
  const linkSchemes = [linkScheme, VITE_WECHAT_APP].filter(Boolean)
  editFile(file, [
    // Only allow the portrait orientation.
    { marker: `${portraitTag}\n\t</array>`, search: portraitTag + landscapeTags.join(''), replacement: portraitTag },
    ...Object.entries(infoEntries).map(createInfoEntryEdit),
    ...linkSchemes.map(createLinkSchemeEdit),
  ])
}

/** Adds Swift code to the files that handle links, notifications and the start of the app. */
function addSwiftCode(appFolder) {
  const endOfLastFunction = '        return config\n    }\n'
  editFile(`${appFolder}/AppDelegate.swift`, [
    {
      marker: 'didRegisterForRemote',
      search: endOfLastFunction,
      replacement: endOfLastFunction + pushRegistrationCode,
    },
  ])

  const capacitorImport = 'import Capacitor\n'
  const continueCall = 'SceneDelegateProxy.shared.scene(scene, continue: userActivity)'
  const connectCall = 'SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)'
  editFile(`${appFolder}/SceneDelegate.swift`, [
    { marker: 'capacitorContinueUserActivity', search: continueCall, replacement: continueCall + weChatResultCode },
    { marker: 'AppViewController()', search: 'CAPBridgeViewController()', replacement: 'AppViewController()' },
    {
      marker: 'class AppViewController',
      search: capacitorImport,
      replacement: `${capacitorImport}import WebKit\n${viewControllerCode}`,
    },
    {
      marker: 'import UserNotifications',
      search: capacitorImport,
      replacement: `${capacitorImport}import UserNotifications\n`,
    },
    { marker: 'notificationResponse', search: connectCall, replacement: connectCall + notificationLaunchCode },
  ])
}

function configureIosProject() {
  const appFolder = 'ios/App/App'
  configureInfoFile(`${appFolder}/Info.plist`)
  addSwiftCode(appFolder)

  // Without these linker flags, WeChat's library crashes the app when it's first used. Each of the two lines below only
  // exists in one build configuration (debug and release), so both configurations get the flags.
  const linkerFlags = '\n\t\t\t\tOTHER_LDFLAGS = "$(inherited) -ObjC -lc++";'
  const configurationLines = ['ONLY_ACTIVE_ARCH = YES;', 'VALIDATE_PRODUCT = YES;']
  editFile(
    `${appFolder}.xcodeproj/project.pbxproj`,
    configurationLines.map((line) => ({ marker: '-ObjC', search: line, replacement: line + linkerFlags })),
  )

  const privacyFile = `${appFolder}/PrivacyInfo.xcprivacy`
  if (!existsSync(privacyFile)) writeFileSync(privacyFile, privacyManifest)
}

if (existsSync('android')) configureAndroidProject()
if (existsSync('ios')) configureIosProject()
