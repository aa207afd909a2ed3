import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { build } from 'plist'
import { microphoneIcon, updateAndroidManifest, updateEntitlements, updateGradleBuild, updateGradleVariables, updateInfoPlist, updateStrings, updateStyles } from './manifests'
import { privacyInfo, updateAppDelegate, updateSceneDelegate, updateXcodeProject } from './xcode'

/** Runs after each `npx cap sync`. Adds to the Android and iOS projects what tools/pluginNeeds.ts lists, and what their generator leaves out. */
const updates = {
  'android/app/src/main/AndroidManifest.xml': updateAndroidManifest,
  'android/app/src/main/res/values/strings.xml': updateStrings,
  'android/app/src/main/res/values/styles.xml': updateStyles,
  'android/variables.gradle': updateGradleVariables,
  'android/app/build.gradle': updateGradleBuild,
  'ios/App/App/Info.plist': updateInfoPlist,
  'ios/App/App/App.entitlements': updateEntitlements,
  'ios/App/App/AppDelegate.swift': updateAppDelegate,
  'ios/App/App/SceneDelegate.swift': updateSceneDelegate,
  'ios/App/App.xcodeproj/project.pbxproj': updateXcodeProject,
}

const newFiles = {
  'android/app/src/main/res/drawable/ic_stat_microphone.xml': microphoneIcon,
  'ios/App/App/App.entitlements': build({}),
  'ios/App/App/PrivacyInfo.xcprivacy': build(privacyInfo),
}

for (const [file, text] of Object.entries(newFiles)) {
  if (existsSync(dirname(file)) && !existsSync(file))
    writeFileSync(file, text)
}

for (const [file, change] of Object.entries(updates)) {
  if (existsSync(file))
    writeFileSync(file, change(readFileSync(file, 'utf8')))
}
