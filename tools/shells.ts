import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { inAndroidManifest, inBuild, inInfoPlist, inStyles, inVariables, microphoneIcon } from './manifests'

/** Runs after each `npx cap sync`: the packages get what tools/pluginNeeds.ts names. */
const shells = {
  'android/app/src/main/AndroidManifest.xml': inAndroidManifest,
  'android/app/src/main/res/values/styles.xml': inStyles,
  'android/variables.gradle': inVariables,
  'android/app/build.gradle': inBuild,
  'ios/App/App/Info.plist': inInfoPlist,
}

for (const [file, change] of Object.entries(shells)) {
  if (existsSync(file))
    writeFileSync(file, change(readFileSync(file, 'utf8')))
}

const drawables = 'android/app/src/main/res/drawable'
if (existsSync(drawables))
  writeFileSync(`${drawables}/ic_stat_microphone.xml`, microphoneIcon)
