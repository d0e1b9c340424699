/*
 * Runs the configuration script as a separate process on freshly unpacked Capacitor projects, then
 * reads the registered link schemes back from the Android manifest and the iPhone's property list.
 * Each test gets its own temporary folder, so schemes can only pile up between runs within one
 * test.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

/** A folder with the empty Android and iPhone projects that Capacitor creates. */
let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'phones-'))
  for (const [name, template] of [
    ['android', 'android-template'],
    ['ios', 'ios-spm-template'],
  ] as const) {
    mkdirSync(join(folder, name))
    const archive = resolve(`node_modules/@capacitor/cli/assets/${template}.tar.gz`)
    execFileSync('tar', ['-xzf', archive], { cwd: join(folder, name) })
  }
})
afterEach(() => rmSync(folder, { recursive: true }))

/** Prepares both projects, like `npx cap sync` does, and returns the link schemes that they register. */
function prepareProjects(settings: { VITE_APP_LINK?: string; VITE_WECHAT_APP?: string } = {}) {
  // Passes on nothing but `PATH` and the given settings, so variables of the developer's shell
  // can't change the result. Node leaves out settings that are undefined.
  const env = { PATH: process.env.PATH, ...settings }
  execFileSync(process.execPath, [resolve('scripts/configurePhoneProjects.js')], { cwd: folder, env })
  const read = (file: string) => readFileSync(join(folder, file), 'utf8')
  // Sorting makes the order in the files irrelevant. Duplicates stay in the list, so a scheme that
  // was registered twice makes a test fail.
  const findSchemes = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, scheme]) => scheme).sort()
  return {
    android: findSchemes(read('android/app/src/main/AndroidManifest.xml'), /android:scheme="(.*?)"/g),
    ios: findSchemes(read('ios/App/App/Info.plist'), /CFBundleURLSchemes<\/key><array><string>(.*?)</g),
  }
}

test.each([
  ['lumaro if no app link is set', undefined, 'lumaro'],
  ['of the app link', 'Qinghe-App://open?from=web', 'qinghe-app'],
  ['lumaro if the app link is a web address', 'https://example.com/app', 'lumaro'],
])('registers the link scheme %s', (_, VITE_APP_LINK, scheme) => {
  expect(prepareProjects({ VITE_APP_LINK })).toEqual({ android: [scheme], ios: [scheme] })
})

test('adds a changed link scheme to an existing project, and each scheme only once', () => {
  prepareProjects()
  const settings = { VITE_APP_LINK: 'qinghe://open', VITE_WECHAT_APP: 'wx1' }
  // Runs twice with the same settings, because the second run must not add `qinghe` or `wx1`
  // again.
  prepareProjects(settings)
  expect(prepareProjects(settings)).toEqual({ android: ['lumaro', 'qinghe'], ios: ['lumaro', 'qinghe', 'wx1'] })
})
