import { expect, it } from 'vitest'
import { inAndroidManifest, inInfoPlist } from './manifests'

it.each([
  [inAndroidManifest, '<manifest><application><activity></activity></application></manifest>', ['android.permission.RECORD_AUDIO', 'android:scheme="ipellow"']],
  [inInfoPlist, '<plist><dict><key>A</key><dict></dict></dict></plist>', ['NSMicrophoneUsageDescription', '<string>ipellow</string>', '<string>audio</string>']],
])('%o asks for everything once, however often it runs', (change, shell, parts) => {
  const once = change(shell)
  parts.forEach(part => expect(once.split(part)).toHaveLength(2))
  expect(change(once)).toBe(once)
})
