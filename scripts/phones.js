/**
 * Writes into the phones' folders what the app needs there. Capacitor runs it each time it has filled them
 * (`capacitor:sync:after` in package.json); what stands there already stays as it is.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const servers = '.env.production.local'
if (existsSync(servers)) process.loadEnvFile(servers)
const { VITE_APP_LINK = '', VITE_WECHAT_APP, VITE_UPDATES } = process.env

/** Links with this scheme open the app. Android only finds schemes that the app registers in lower case. */
const linkScheme = /^(?!https?:)[a-z][a-z\d+.-]*(?=:\/\/)/.exec(VITE_APP_LINK.toLowerCase())?.[0] ?? 'lumaro'

/** Each change names what shows that it has been made, the text to find, and what comes in its place, if anything. */
function change(file, changes) {
  const before = readFileSync(file, 'utf8')
  let text = before
  for (const [mark, place, better] of changes) {
    if (better ? before.includes(mark) : !text.includes(place)) continue
    if (!text.includes(place)) throw new Error(`${file}: write "${better}" by hand, "${place}" isn't there any more`)
    text = text.replace(place, () => better)
  }
  if (text !== before) writeFileSync(file, text)
}

const may = (name) => `    <uses-permission android:name="android.permission.${name}" />\n`
/** Nothing is written into the address book, but its plugin asks for both rights together. */
const contacts = ['READ_CONTACTS', 'WRITE_CONTACTS']
const permissions = ['CAMERA', ...contacts, 'REQUEST_IGNORE_BATTERY_OPTIMIZATIONS'].map(may)
/** Google Play refuses apps that ask for it. */
const install = may('REQUEST_INSTALL_PACKAGES')

/** WeChat looks for these two names, and finds the plugin's one activity. */
const weChat = `        <activity
            android:name="ee.forgr.plugin.capacitor_wechat.WechatResponseActivity"
            android:exported="false"
            android:launchMode="singleTask"
            android:taskAffinity="\${applicationId}"
            android:theme="@android:style/Theme.Translucent.NoTitleBar" />
${['WXEntryActivity', 'WXPayEntryActivity']
  .map(
    (name) => `        <activity-alias
            android:name="\${applicationId}.wxapi.${name}"
            android:exported="true"
            android:targetActivity="ee.forgr.plugin.capacitor_wechat.WechatResponseActivity" />
`,
  )
  .join('')}`

const links = `
            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="${linkScheme}" />
            </intent-filter>
`

const queries = `
    <queries>
        <package android:name="com.tencent.mm" />
        <intent>
            <action android:name="android.media.action.VIDEO_CAPTURE" />
        </intent>
    </queries>
`

function android() {
  const main = 'android/app/src/main'
  const activity = 'android:name=".MainActivity"'
  change(`${main}/AndroidManifest.xml`, [
    ['usesCleartextTraffic', '<application', '<application\n        android:usesCleartextTraffic="true"'],
    // The login would come along.
    ['allowBackup="false"', 'allowBackup="true"', 'allowBackup="false"'],
    ['screenOrientation', activity, `${activity}\n            android:screenOrientation="portrait"`],
    [`android:scheme="${linkScheme}"`, '            </intent-filter>\n', `            </intent-filter>\n${links}`],
    ['wxapi', '    </application>', `\n${weChat}    </application>`],
    ['com.tencent.mm', '</manifest>', `${queries}</manifest>`],
    ...permissions.map((line) => [line, '</manifest>', `${line}</manifest>`]),
    VITE_UPDATES === 'store' ? [install, install, ''] : [install, '</manifest>', `${install}</manifest>`],
  ])
  const title = '<item name="windowNoTitle">true</item>'
  change(`${main}/res/values/styles.xml`, [
    ['AppCompat.Light.NoActionBar', 'AppCompat.DayNight.NoActionBar', 'AppCompat.Light.NoActionBar'],
    ['windowBackground', title, `${title}\n        <item name="android:windowBackground">#f8f8f8</item>`],
  ])
  change('android/variables.gradle', [['minSdkVersion = 29', 'minSdkVersion = 24', 'minSdkVersion = 29']])
}

const text = (words) => `<string>${words}</string>`
const list = (...words) => `<array>${words.map(text).join('')}</array>`
const link = (scheme) => `\n\t\t<dict><key>CFBundleURLSchemes</key>${list(scheme)}</dict>`

/** What the iPhone says as it asks for a permission, and what else it must know beforehand. */
const facts = {
  NSCameraUsageDescription: text('用于拍照、录像和扫码'),
  NSMicrophoneUsageDescription: text('用于录制视频的声音'),
  NSPhotoLibraryUsageDescription: text('用于选择要上传的照片和视频'),
  NSPhotoLibraryAddUsageDescription: text('用于把图片保存到相册'),
  // Whoever shows the app only some photos can send the others, too, and would be asked for them after each start.
  PHPhotoLibraryPreventAutomaticLimitedAccessAlert: '<true/>',
  NSContactsUsageDescription: text('用于从通讯录选择联系人'),
  NSLocationWhenInUseUsageDescription: text('用于查找附近的商家、填写地址和记录运输轨迹'),
  NSLocationAlwaysAndWhenInUseUsageDescription: text('用于在运输途中持续记录轨迹'),
  NSAppTransportSecurity: '<dict><key>NSAllowsArbitraryLoadsInWebContent</key><true/></dict>',
  UIBackgroundModes: list('location'),
  LSApplicationQueriesSchemes: list('weixin', 'weixinULAPI', 'weixinURLParamsAPI'),
  CFBundleLocalizations: list('zh_CN'),
  CFBundleURLTypes: '<array>\n\t</array>',
}

const pushed = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

/** The plugin hears of WeChat's answers only so. */
const answered = `
        NotificationCenter.default.post(
            name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": userActivity])`

/** A tap on a notice that starts the app comes before Capacitor listens. The app leads there once, should it hear of it twice. */
const started = `

        if let response = connectionOptions.notificationResponse,
           let controller = window?.rootViewController as? CAPBridgeViewController {
            controller.loadViewIfNeeded()
            controller.bridge?.notificationRouter.userNotificationCenter(.current(), didReceive: response) {}
        }`

/** A swipe from the left edge goes back, and two fingers still zoom. */
const controller = `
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

/** Why plugins read the app's own settings and the dates of files, which Apple's store asks. */
const reasons = { UserDefaults: 'CA92.1', FileTimestamp: 'C617.1' }
const used = Object.entries(reasons).map(
  ([what, why]) => `
\t\t<dict>
\t\t\t<key>NSPrivacyAccessedAPIType</key>
\t\t\t<string>NSPrivacyAccessedAPICategory${what}</string>
\t\t\t<key>NSPrivacyAccessedAPITypeReasons</key>
\t\t\t${list(why)}
\t\t</dict>`,
)
const privacy = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
\t<key>NSPrivacyAccessedAPITypes</key>
\t<array>${used.join('')}
\t</array>
</dict>
</plist>
`

function ios() {
  const app = 'ios/App/App'
  const [end, sideways] = ['</dict>\n</plist>', '\n\t\t<string>UIInterfaceOrientationLandscape']
  const upright = '<string>UIInterfaceOrientationPortrait</string>'
  const links = '<key>CFBundleURLTypes</key>\n\t<array>'
  change(`${app}/Info.plist`, [
    [`${upright}\n\t</array>`, `${upright}${sideways}Left</string>${sideways}Right</string>`, upright],
    ...Object.entries(facts).map(([key, fact]) => [`<key>${key}</key>`, end, `\t<key>${key}</key>\n\t${fact}\n${end}`]),
    ...[linkScheme, VITE_WECHAT_APP].filter(Boolean).map((scheme) => [text(scheme), links, links + link(scheme)]),
  ])
  const last = '        return config\n    }\n'
  change(`${app}/AppDelegate.swift`, [['didRegisterForRemote', last, last + pushed]])
  const goOn = 'SceneDelegateProxy.shared.scene(scene, continue: userActivity)'
  const begin = 'import Capacitor\n'
  const connected = 'SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)'
  change(`${app}/SceneDelegate.swift`, [
    ['capacitorContinueUserActivity', goOn, goOn + answered],
    ['AppViewController()', 'CAPBridgeViewController()', 'AppViewController()'],
    ['class AppViewController', begin, `${begin}import WebKit\n${controller}`],
    ['import UserNotifications', begin, `${begin}import UserNotifications\n`],
    ['notificationResponse', connected, connected + started],
  ])
  // Unless it is linked whole, WeChat's library closes the app at its first task. Debug has a line, and so has Release.
  const flags = '\n\t\t\t\tOTHER_LDFLAGS = "$(inherited) -ObjC -lc++";'
  const kinds = ['ONLY_ACTIVE_ARCH = YES;', 'VALIDATE_PRODUCT = YES;']
  change(
    `${app}.xcodeproj/project.pbxproj`,
    kinds.map((kind) => ['-ObjC', kind, kind + flags]),
  )
  const file = `${app}/PrivacyInfo.xcprivacy`
  if (!existsSync(file)) writeFileSync(file, privacy)
}

if (existsSync('android')) android()
if (existsSync('ios')) ios()
