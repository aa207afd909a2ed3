import type { PluginListenerHandle } from '@capacitor/core'
import { isNative } from './native'

let token: Promise<string> | undefined

async function register(): Promise<string> {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  let listeners: PluginListenerHandle[] = []
  try {
    return await new Promise((resolve, reject) => {
      Promise.all([
        PushNotifications.addListener('registration', ({ value }) => resolve(value)),
        PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error))),
      ]).then((handles) => {
        listeners = handles
        return PushNotifications.register()
      }).catch(reject)
    })
  }
  finally {
    listeners.forEach(handle => handle.remove())
  }
}

/** The address for push notices to this phone; undefined in a browser. After a failure, the next call asks the system again. */
export async function getPushToken(): Promise<string | undefined> {
  if (!isNative)
    return
  token ??= register()
  return token.catch((error) => {
    token = undefined
    throw error
  })
}
