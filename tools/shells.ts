import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { inAndroidManifest, inInfoPlist } from './manifests'

/** Runs after each `npx cap sync`: the packages ask for what src/pl-base/manifest.ts names. */
const shells = {
  'android/app/src/main/AndroidManifest.xml': inAndroidManifest,
  'ios/App/App/Info.plist': inInfoPlist,
}

for (const [file, change] of Object.entries(shells)) {
  if (existsSync(file))
    writeFileSync(file, change(readFileSync(file, 'utf8')))
}
