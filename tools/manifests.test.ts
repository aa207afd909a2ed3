import { existsSync, readFileSync } from 'node:fs'
import { build, parse } from 'plist'
import { expect, it } from 'vitest'
import { manifest } from '../src/pl-base/manifest'
import { updateAndroidManifest, updateEntitlements, updateGradleBuild, updateGradleVariables, updateInfoPlist, updateStrings } from './manifests'
import { pluginNeeds } from './pluginNeeds'
import { privacyInfo } from './xcode'

const read = (file: string) => existsSync(file) ? readFileSync(file, 'utf8') : ''
const { dependencies } = JSON.parse(read('package.json')) as { dependencies: Record<string, string> }
const plugins = Object.keys(dependencies).filter(name => JSON.parse(read(`node_modules/${name}/package.json`)).capacitor)

const androidShell = `<manifest xmlns:android="http://schemas.android.com/apk/res/android">
    <application android:allowBackup="true" android:theme="@style/AppTheme">
        <activity android:name=".MainActivity" android:exported="true">
            <intent-filter><action android:name="android.intent.action.MAIN" /></intent-filter>
        </activity>
    </application>
    <uses-permission android:name="android.permission.INTERNET" />
</manifest>`
const iosShell = build({ CFBundleName: 'App', CFBundleShortVersionString: '$(MARKETING_VERSION)' })

const android = updateAndroidManifest(androidShell)
const ios = updateInfoPlist(iosShell)

it('lists exactly the installed plugins', () => {
  expect(Object.keys(pluginNeeds).sort()).toEqual(plugins.sort())
})

/** What a plugin's documentation asks for, but only for uses that the app doesn't have. */
const needless = [
  'READ_MEDIA_IMAGES', // the user chooses pictures in the system's picker, and the app saves into its own album
  'READ_MEDIA_VIDEO',
  'FOREGROUND_SERVICE_LOCATION', // the documentation's example is a service for the location; ours records sound
  'SYSTEM_ALERT_WINDOW',
  'USE_EXACT_ALARM', // the app schedules no notices
]

it.each(plugins)('gives %s the permissions and settings that its documentation asks for', (name) => {
  const folder = `node_modules/${name}`
  const readme = read(`${folder}/README.md`)
  const declared = android + ios + build(privacyInfo) + read(`${folder}/android/src/main/AndroidManifest.xml`)
  const required = [
    ...readme.matchAll(/android\.permission\.(\w+)/g),
    ...readme.matchAll(/\b(NS\w+UsageDescription)\b/g),
    ...readme.matchAll(/<(?:receiver|service) android:name="(io\.[\w.]+)"/g),
    ...readme.matchAll(/<string>(weixin\w*)<\/string>/g),
    ...readme.matchAll(/<string>(NSPrivacyAccessedAPICategory\w+|\w{4}\.\d)<\/string>/g),
  ].map(([, what]) => what!)
  expect(required.filter(what => !needless.includes(what) && !declared.includes(what))).toEqual([])
  const [, level = 0] = readme.match(/minSdkVersion = (\d+)/) ?? []
  expect(updateGradleVariables('minSdkVersion = 24')).toBe('minSdkVersion = 26')
  expect(Number(level)).toBeLessThanOrEqual(26)
})

it('adds each entry only once, and updates entries from an earlier version', () => {
  const earlier = androidShell.replace('<uses-permission', '<uses-permission\n        android:name="android.permission.BLUETOOTH_SCAN" />\n    $&')
  expect(updateAndroidManifest(earlier).split('\n').sort()).toEqual(android.split('\n').sort())
  expect(updateAndroidManifest(android)).toBe(android)
  expect(updateInfoPlist(ios)).toBe(ios)
  const names = [...android.matchAll(/<uses-permission android:name="([^"]+)"/g)].map(([, name]) => name)
  expect(new Set(names).size).toBe(names.length)
  for (const part of ['android:allowBackup="false"', 'android:usesPermissionFlags="neverForLocation"', 'android:name="firebase_messaging_auto_init_enabled" android:value="false"', 'android:scheme="ipellow"', '.wxapi.WXEntryActivity', 'android.intent.action.MAIN'])
    expect(android.split(part)).toHaveLength(2)
  expect(parse(ios)).toMatchObject({
    CFBundleURLTypes: [{ CFBundleURLSchemes: ['ipellow'] }],
    LSApplicationQueriesSchemes: ['pellow', 'weixin', 'weixinULAPI', 'weixinURLParamsAPI'],
  })
})

it('keeps entries that were added by hand', () => {
  const activity = '<activity android:name="maker.push.Opened"><intent-filter/></activity>'
  const appManifest = android.replace('<application', '$& android:name=".Own"').replace('.MainActivity', 'com.maker.app$&').replace('</application>', `    ${activity}\n    $&`)
  expect(updateAndroidManifest(appManifest)).toBe(appManifest)
  const links = [{ CFBundleURLSchemes: ['map'] }, { CFBundleURLSchemes: ['pay'] }]
  expect(parse(updateInfoPlist(build({ UIBackgroundModes: ['remote-notification'], CFBundleURLTypes: links })))).toMatchObject({
    UIBackgroundModes: ['remote-notification', 'audio'],
    CFBundleURLTypes: [...links, { CFBundleURLSchemes: ['ipellow'] }],
  })
  expect(parse(updateEntitlements(build({})))).toEqual({ 'aps-environment': 'development' })
})

it('gives the Android and iOS packages the app\'s name and version', () => {
  const { name, versionCode, versionName } = manifest
  expect(updateStrings('<string name="app_name">App</string>')).toBe(`<string name="app_name">${name}</string>`)
  expect(updateGradleBuild('versionCode 1\nversionName "1.0"')).toBe(`versionCode ${versionCode}\nversionName "${versionName}"`)
  expect(parse(ios)).toMatchObject({ CFBundleName: 'App', CFBundleDisplayName: name, CFBundleShortVersionString: versionName })
})
