import { androidPermissions, iosUsageTexts, manifest } from '../src/pl-base/manifest'

/** Puts each piece before the closing tag unless it is there already, so that it can run again. */
function insert(text: string, closing: string, pieces: string[]): string {
  const missing = pieces.filter(piece => !text.includes(piece))
  const at = text.lastIndexOf(closing)
  return text.slice(0, at) + missing.map(piece => `${piece}\n`).join('') + text.slice(at)
}

export function inAndroidManifest(text: string): string {
  const link = `<intent-filter><action android:name="android.intent.action.VIEW" /><category android:name="android.intent.category.DEFAULT" /><category android:name="android.intent.category.BROWSABLE" /><data android:scheme="${manifest.scheme}" /></intent-filter>`
  return insert(insert(text, '</activity>', [link]), '</manifest>', [
    ...androidPermissions.map(name => `<uses-permission android:name="android.permission.${name}" />`),
    ...['camera', 'camera.autofocus'].map(name => `<uses-feature android:name="android.hardware.${name}" android:required="false" />`),
  ])
}

const list = (values: string[]) => `<array>${values.map(value => `<string>${value}</string>`).join('')}</array>`

export function inInfoPlist(text: string): string {
  const entries = {
    ...Object.fromEntries(Object.entries(iosUsageTexts).map(([key, reason]) => [key, `<string>${reason}</string>`])),
    UIBackgroundModes: list(['audio']),
    LSApplicationQueriesSchemes: list([manifest.sisterScheme]),
    CFBundleURLTypes: `<array><dict><key>CFBundleURLSchemes</key>${list([manifest.scheme])}</dict></array>`,
  }
  return insert(text, '</dict>', Object.entries(entries).map(([key, value]) => `<key>${key}</key>${value}`))
}
