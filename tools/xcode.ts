/** Adds text after each line that contains `place`. If the file already contains `word`, it stays as it is: a developer may have added the text by hand. */
function insertAfter(place: string, word: string, text: string, added: (line: string) => string): string {
  if (text.includes(word))
    return text
  const changed = text.replace(/.*\n/g, line => line.includes(place) ? line + added(line) : line)
  if (changed === text)
    console.warn(`The iOS project lacks "${word}": no line there holds "${place}" any more. tools/xcode.ts has what belongs behind it.`)
  return changed
}

/** Passes the device token to the app: the address to which Apple sends the phone's notices. Keeps the servers' answers off the disk, where customers' data would stay after a sign-out. */
export function updateAppDelegate(text: string): string {
  const withCacheOff = insertAfter('didFinishLaunchingWithOptions', 'URLCache', text, () =>
    '        URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)\n')
  return insertAfter('UIApplicationDelegate {', 'didRegisterForRemoteNotifications', withCacheOff, () => `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`)
}

/** Passes to the app the notice that has started it, taps on the status bar, and the link by which WeChat returns to it. WeChat tests that link before a user's first share. */
export function updateSceneDelegate(text: string): string {
  const withImport = insertAfter('import Capacitor', 'import UserNotifications', text, () => 'import UserNotifications\n')
  const withTaps = insertAfter('willConnectTo: session, options: connectionOptions)', 'capacitorStatusBarTapped', withImport, () => `
        let bridge = (window?.rootViewController as? CAPBridgeViewController)?.bridge
        NotificationCenter.default.addObserver(forName: .capacitorStatusBarTapped, object: nil, queue: .main) { [weak bridge] _ in
            bridge?.triggerWindowJSEvent(eventName: "statusTap")
        }
`)
  const withNotice = insertAfter('willConnectTo: session, options: connectionOptions)', 'notificationResponse', withTaps, () => `
        if let response = connectionOptions.notificationResponse, let app = window?.rootViewController as? CAPBridgeViewController {
            app.loadViewIfNeeded()
            app.bridge?.notificationRouter.userNotificationCenter(.current(), didReceive: response) {}
        }
`)
  return insertAfter('continue: userActivity)', 'capacitorContinueUserActivity', withNotice, () =>
    '        NotificationCenter.default.post(name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": userActivity])\n')
}

export function updateXcodeProject(text: string): string {
  // With an older iOS, the app could be installed, but parts of it would not work.
  const newer = text.replace(/(?<=IPHONEOS_DEPLOYMENT_TARGET = )[\d.]+/g, version => Number(version) < 16.4 ? '16.4' : version)
  const entitled = insertAfter('ASSETCATALOG_COMPILER_APPICON_NAME', 'CODE_SIGN_ENTITLEMENTS', newer, () =>
    '\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n')
  // The project names each file in four places. The privacy file is added after config.xml in each of them, with ids of its own.
  return insertAfter('/* config.xml', 'PrivacyInfo.xcprivacy', entitled, line =>
    line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replace(/\b[0-9A-F]{6}(?=[0-9A-F]{18}\b)/g, '5A7E57'))
}

/** Which data of the phone the plugins read, and why. The App Store refuses an app without this list. */
export const privacyInfo = {
  NSPrivacyAccessedAPITypes: [
    { NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryUserDefaults', NSPrivacyAccessedAPITypeReasons: ['CA92.1'] },
    { NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryFileTimestamp', NSPrivacyAccessedAPITypeReasons: ['C617.1'] },
  ],
}
