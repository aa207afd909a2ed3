import { expect, it } from 'vitest'
import { updateAppDelegate, updateSceneDelegate, updateXcodeProject } from './xcode'

const lines = (...all: string[]) => all.map(line => `${line}\n`).join('')

it.each([
  [
    'AppDelegate.swift',
    updateAppDelegate,
    lines('class AppDelegate: UIResponder, UIApplicationDelegate {', 'didFinishLaunchingWithOptions launchOptions', '}'),
    ['didRegisterForRemoteNotificationsWithDeviceToken ', 'URLCache.shared = '],
  ],
  [
    'SceneDelegate.swift',
    updateSceneDelegate,
    lines('import Capacitor', 'scene(scene, willConnectTo: session, options: connectionOptions)', 'scene(scene, continue: userActivity)'),
    ['import UserNotifications', 'connectionOptions.notificationResponse', 'forName: .capacitorStatusBarTapped', '"capacitorContinueUserActivity"'],
  ],
  [
    'project.pbxproj',
    updateXcodeProject,
    lines('ASSETCATALOG_COMPILER_APPICON_NAME = AppIcon;', 'IPHONEOS_DEPLOYMENT_TARGET = 15.0;', '2FAD9762203C412B000D30F8 /* config.xml */,'),
    ['CODE_SIGN_ENTITLEMENTS = App/App.entitlements;', 'IPHONEOS_DEPLOYMENT_TARGET = 16.4;', '5A7E5762203C412B000D30F8 /* PrivacyInfo.xcprivacy */,'],
  ],
])('adds the missing parts to the generated %s only once', (_, change, generated, parts) => {
  const changed = change(generated)
  for (const part of parts)
    expect(changed.split(part)).toHaveLength(2)
  expect(change(changed)).toBe(changed)
})
