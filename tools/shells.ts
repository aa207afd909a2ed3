import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { build } from 'plist'
import { inAndroidManifest, inBuild, inEntitlements, inInfoPlist, inStyles, inVariables, microphoneIcon } from './manifests'
import { inAppDelegate, inProject, inSceneDelegate, privacyInfo } from './xcode'

/** Runs after each `npx cap sync`: the packages get what tools/pluginNeeds.ts names, and what their generator leaves out. */
const shells = {
  'android/app/src/main/AndroidManifest.xml': inAndroidManifest,
  'android/app/src/main/res/values/styles.xml': inStyles,
  'android/variables.gradle': inVariables,
  'android/app/build.gradle': inBuild,
  'ios/App/App/Info.plist': inInfoPlist,
  'ios/App/App/App.entitlements': inEntitlements,
  'ios/App/App/AppDelegate.swift': inAppDelegate,
  'ios/App/App/SceneDelegate.swift': inSceneDelegate,
  'ios/App/App.xcodeproj/project.pbxproj': inProject,
}

const missing = {
  'android/app/src/main/res/drawable/ic_stat_microphone.xml': microphoneIcon,
  'ios/App/App/App.entitlements': build({}),
  'ios/App/App/PrivacyInfo.xcprivacy': build(privacyInfo),
}

for (const [file, text] of Object.entries(missing)) {
  if (existsSync(dirname(file)) && !existsSync(file))
    writeFileSync(file, text)
}

for (const [file, change] of Object.entries(shells)) {
  if (existsSync(file))
    writeFileSync(file, change(readFileSync(file, 'utf8')))
}
