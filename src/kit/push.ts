import { isNative } from './native'

let token: Promise<string> | undefined

/** Where the system delivers notices for this app on this phone; a browser has no such place. */
export async function pushToken(): Promise<string | undefined> {
  if (!isNative)
    return
  const { PushNotifications } = await import('@capacitor/push-notifications')
  return token ??= new Promise((resolve, reject) => {
    PushNotifications.addListener('registration', ({ value }) => resolve(value))
    PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error)))
    PushNotifications.register()
  })
}
