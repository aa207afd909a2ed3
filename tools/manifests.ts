import { manifest } from '../src/pl-base/manifest'
import { appNeeds, pluginNeeds } from './pluginNeeds'

const needs = [appNeeds, ...Object.values(pluginNeeds)]
const unique = <T>(values: T[]) => [...new Set(values)]
const all = (name: 'permissions' | 'manifest' | 'application' | 'activity' | 'schemes') => unique(needs.flatMap(need => need[name] ?? []))

// ── Android ─────────────────────────────────────────────────────────────────

/** An element that is there already, perhaps as an earlier version wrote it. */
function sameElement(element: string): RegExp | undefined {
  const [, tag, name] = element.match(/^<([\w-]+) android:name="([^"]+)"/) ?? []
  const exact = name?.replace(/[.$(){}]/g, '\\$&')
  return name ? new RegExp(`<${tag} [^>]*android:name="${exact}"(?:[^>]*/>|[^>]*>[\\s\\S]*?</${tag}>)\\n?`, 'g') : undefined
}

/** Puts the elements before the last closing tag of that name, in place of what they replace. */
function insert(text: string, closing: string, elements: string[]): string {
  const cleared = elements.reduce((text, element) => text.replace(sameElement(element) ?? `${element}\n`, ''), text)
  const at = cleared.lastIndexOf(closing)
  return cleared.slice(0, at) + elements.map(element => `${element}\n`).join('') + cleared.slice(at)
}

export function inAndroidManifest(text: string): string {
  // What waits to be sent holds customers' talks and names: it stays out of the cloud of whoever owns the phone.
  const unshared = text.replace('android:allowBackup="true"', 'android:allowBackup="false"')
  const inActivity = insert(unshared, '</activity>', all('activity'))
  const inApplication = insert(inActivity, '</application>', all('application'))
  return insert(inApplication, '</manifest>', [
    ...all('permissions').map(name => `<uses-permission android:name="android.permission.${name}" />`),
    ...all('manifest'),
  ])
}

/** The oldest system that all plugins can live with. */
export function inVariables(text: string): string {
  const oldest = Math.max(...needs.map(({ minSdk = 0 }) => minSdk))
  return text.replace(/(minSdkVersion\s*=\s*)(\d+)/, (_, name: string, level: string) => name + Math.max(Number(level), oldest))
}

export function inBuild(text: string): string {
  return text.replace(/(?<=versionCode\W*)\d+/, String(manifest.versionCode)).replace(/(?<=versionName\W*")[^"]*/, manifest.versionName)
}

/** Some phones colour the room of their bars themselves. */
export const inStyles = (text: string) => text.replace('.DayNight.', '.Light.')

/** What the notice of a running recording shows in the status bar. */
export const microphoneIcon = `<vector xmlns:android="http://schemas.android.com/apk/res/android" android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
    <path android:fillColor="#ffffff" android:pathData="M12,2a3,3 0 0 0 -3,3v6a3,3 0 0 0 6,0v-6a3,3 0 0 0 -3,-3zM6,11a6,6 0 0 0 5,5.9v3.1h2v-3.1a6,6 0 0 0 5,-5.9h-2a4,4 0 0 1 -8,0z" />
</vector>
`

// ── iOS ─────────────────────────────────────────────────────────────────────

function textOf(value: string | string[]): string {
  return Array.isArray(value) ? `<array>${value.map(textOf).join('')}</array>` : `<string>${value}</string>`
}

/** An entry with all that stands inside its value; an empty text when there is none. */
function entryOf(text: string, key: string): string {
  const from = text.indexOf(`<key>${key}</key>`)
  if (from < 0)
    return ''
  const tags = /<[^>]+>/g
  tags.lastIndex = from + `<key>${key}</key>`.length
  let depth = 0
  do {
    const [tag] = tags.exec(text)!
    depth += tag.startsWith('</') ? -1 : tag.endsWith('/>') ? 0 : 1
  } while (depth)
  return text.slice(from, tags.lastIndex)
}

const stringsIn = (entry: string) => [...entry.matchAll(/<string>([^<]*)<\/string>/g)].map(([, text]) => text!)

/** Texts are ours; lists keep what others have added, such as Xcode for a capability. */
function inPropertyList(text: string, name: 'plist' | 'entitlements', more: Record<string, string> = {}): string {
  const entries: Record<string, string | string[]> = {}
  for (const [key, value] of needs.flatMap(need => Object.entries(need[name] ?? {})))
    entries[key] = Array.isArray(value) ? unique([...entries[key] ?? stringsIn(entryOf(text, key)), ...value]) : value
  const written = { ...Object.fromEntries(Object.entries(entries).map(([key, value]) => [key, textOf(value)])), ...more }
  const cleared = Object.keys(written).reduce((text, key) => text.replace(entryOf(text, key), '').replace(/\n\s*\n/, '\n'), text)
  const at = cleared.lastIndexOf('</dict>')
  return cleared.slice(0, at) + Object.entries(written).map(([key, value]) => `<key>${key}</key>${value}\n`).join('') + cleared.slice(at)
}

export function inInfoPlist(text: string): string {
  const schemes = unique([...stringsIn(entryOf(entryOf(text, 'CFBundleURLTypes'), 'CFBundleURLSchemes')), ...all('schemes')])
  return inPropertyList(text, 'plist', { CFBundleURLTypes: `<array><dict><key>CFBundleURLSchemes</key>${textOf(schemes)}</dict></array>` })
}

export const inEntitlements = (text: string) => inPropertyList(text, 'entitlements')
