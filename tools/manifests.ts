import type { Document, Element } from '@xmldom/xmldom'
import type { PlistValue } from 'plist'
import { DOMParser, XMLSerializer } from '@xmldom/xmldom'
import { build, parse } from 'plist'
import { manifest } from '../src/pl-base/manifest'
import { appNeeds, pluginNeeds } from './pluginNeeds'

const needs = [appNeeds, ...Object.values(pluginNeeds)]
const unique = <T>(values: T[]) => [...new Set(values)]
const collectNeeds = (name: 'permissions' | 'manifest' | 'application' | 'activity' | 'schemes') => unique(needs.flatMap(need => need[name] ?? []))

// ── Android ─────────────────────────────────────────────────────────────────

const readXml = (text: string) => new DOMParser().parseFromString(text, 'text/xml')
const writeXml = (node: Document | Element) => new XMLSerializer().serializeToString(node)
const elementsOf = (parent: Element) => [...parent.childNodes].filter(node => node.nodeType === node.ELEMENT_NODE) as Element[]

/** How an element is found again: `application` by its tag, others by `android:name`. Elements without a name are compared by all that they contain. */
function identityOf(element: Element): string {
  const { tagName } = element
  return tagName === 'application' ? tagName : tagName + (element.getAttribute('android:name') ?? writeXml(element).replace(/\s+(?=<)/g, ''))
}

/** Adds missing elements, and updates the attributes of existing ones. */
function merge(into: Element, source: Element, indent = '\n'): void {
  const file = into.ownerDocument!
  for (const { name, value } of source.attributes)
    into.setAttribute(name, value)
  for (const element of elementsOf(source)) {
    const same = elementsOf(into).find(other => identityOf(other) === identityOf(element))
    if (same)
      merge(same, element, `${indent}    `)
    else
      [file.createTextNode('    '), file.importNode(element, true), file.createTextNode(indent)].forEach(node => into.appendChild(node))
  }
}

const requiredManifest = `<manifest xmlns:android="http://schemas.android.com/apk/res/android">
  ${collectNeeds('permissions').map(name => `<uses-permission android:name="android.permission.${name}" />`).join('')}
  ${collectNeeds('manifest').join('')}
  <!-- No backup to the phone owner's cloud: recordings and messages that are not sent yet contain customers' names and conversations. -->
  <application android:allowBackup="false">
    <activity android:name=".MainActivity">${collectNeeds('activity').join('')}</activity>
    ${collectNeeds('application').join('')}
  </application>
</manifest>`

export function updateAndroidManifest(text: string): string {
  const file = readXml(text)
  // If the app's package was renamed, the manifest has the full name of the main activity.
  const [mainActivity = '.MainActivity'] = text.match(/(?<=")[^"]*\.MainActivity(?=")/) ?? []
  merge(file.documentElement!, readXml(requiredManifest.replace('.MainActivity', mainActivity)).documentElement!)
  return writeXml(file)
}

/** Raises `minSdkVersion` to the oldest Android version that all plugins support. */
export function updateGradleVariables(text: string): string {
  const oldest = Math.max(...needs.map(({ minSdk = 0 }) => minSdk))
  return text.replace(/(minSdkVersion\s*=\s*)(\d+)/, (_, name: string, level: string) => name + Math.max(Number(level), oldest))
}

export function updateGradleBuild(text: string): string {
  return text.replace(/(?<=versionCode\W*)\d+/, String(manifest.versionCode)).replace(/(?<=versionName\W*")[^"]*/, manifest.versionName)
}

/** The name under the app's icon. */
export const updateStrings = (text: string) => text.replace(/(?<="(?:app_name|title_activity_main)">)[^<]*/g, manifest.name)

/** In the DayNight theme, some phones colour the space behind their bars themselves. */
export const updateStyles = (text: string) => text.replace('.DayNight.', '.Light.')

/** The icon in the status bar while the app records. */
export const microphoneIcon = `<vector xmlns:android="http://schemas.android.com/apk/res/android" android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
    <path android:fillColor="#ffffff" android:pathData="M12,2a3,3 0 0 0 -3,3v6a3,3 0 0 0 6,0v-6a3,3 0 0 0 -3,-3zM6,11a6,6 0 0 0 5,5.9v3.1h2v-3.1a6,6 0 0 0 5,-5.9h-2a4,4 0 0 1 -8,0z" />
</vector>
`

// ── iOS ─────────────────────────────────────────────────────────────────────

/** Replaces texts, but only adds to lists. Lists may have other entries, such as those that Xcode adds for a capability. */
function withNeeds(text: string, name: 'plist' | 'entitlements') {
  const entries = parse(text) as Record<string, PlistValue>
  for (const [key, value] of needs.flatMap(need => Object.entries(need[name] ?? {})))
    entries[key] = Array.isArray(value) ? unique([...entries[key] as string[] ?? [], ...value]) : value
  return entries
}

export function updateInfoPlist(text: string): string {
  const { CFBundleURLTypes = [], ...entries } = withNeeds(text, 'plist')
  const links = CFBundleURLTypes as { CFBundleURLSchemes?: string[] }[]
  const missing = collectNeeds('schemes').filter(scheme => !links.some(({ CFBundleURLSchemes = [] }) => CFBundleURLSchemes.includes(scheme)))
  return build({ ...entries, CFBundleURLTypes: missing.length ? [...links, { CFBundleURLSchemes: missing }] : links })
}

export const updateEntitlements = (text: string) => build(withNeeds(text, 'entitlements'))
