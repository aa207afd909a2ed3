import type { PluginListenerHandle } from '@capacitor/core'
import { isNative } from './native'

let token: Promise<string> | undefined

async function register(): Promise<string> {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  let heard: PluginListenerHandle[] = []
  try {
    return await new Promise((resolve, reject) => {
      Promise.all([
        PushNotifications.addListener('registration', ({ value }) => resolve(value)),
        PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error))),
      ]).then((handles) => {
        heard = handles
        return PushNotifications.register()
      }).catch(reject)
    })
  }
  finally {
    heard.forEach(handle => handle.remove())
  }
}

/** Where the system delivers notices for this app on this phone; a browser has no such place. What has failed is asked for anew the next time. */
export async function pushToken(): Promise<string | undefined> {
  if (!isNative)
    return
  token ??= register()
  return token.catch((error) => {
    token = undefined
    throw error
  })
}
