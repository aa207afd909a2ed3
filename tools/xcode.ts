/** Adds something after each line that holds `place`. If the file holds `word` already, it stays as it is: somebody may have added it by hand. */
function insertAfter(place: string, word: string, text: string, added: (line: string) => string): string {
  if (text.includes(word))
    return text
  const changed = text.replace(/.*\n/g, line => line.includes(place) ? line + added(line) : line)
  if (changed === text)
    console.warn(`The iOS project lacks "${word}": no line there holds "${place}" any more. tools/xcode.ts has what belongs behind it.`)
  return changed
}

/** Tells the app the address (device token) to which Apple sends the phone's notices. */
export function updateAppDelegate(text: string): string {
  return insertAfter('UIApplicationDelegate {', 'didRegisterForRemoteNotifications', text, () => `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`)
}

/** Hands over the notice that has started the app, taps on the status bar, and the way back from WeChat, which asks for it before a user's first share. */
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
  // Older iPhones would install the app, but cannot run all of it.
  const newer = text.replace(/(?<=IPHONEOS_DEPLOYMENT_TARGET = )[\d.]+/g, version => Number(version) < 16.4 ? '16.4' : version)
  const entitled = insertAfter('ASSETCATALOG_COMPILER_APPICON_NAME', 'CODE_SIGN_ENTITLEMENTS', newer, () =>
    '\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n')
  // The project names each file in four places. The privacy file is added after config.xml in each of them, with ids of its own.
  return insertAfter('/* config.xml', 'PrivacyInfo.xcprivacy', entitled, line =>
    line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replace(/\b[0-9A-F]{6}(?=[0-9A-F]{18}\b)/g, '5A7E57'))
}

/** What the plugins read of the phone, and why: the App Store refuses a package that does not say so. */
export const privacyInfo = {
  NSPrivacyAccessedAPITypes: [
    { NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryUserDefaults', NSPrivacyAccessedAPITypeReasons: ['CA92.1'] },
    { NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryFileTimestamp', NSPrivacyAccessedAPITypeReasons: ['C617.1'] },
  ],
}
