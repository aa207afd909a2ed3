interface Bridge { isNativePlatform: () => boolean, getPlatform: () => string }

/** The phone's bridge is on the window before any of our code runs; in a browser there is none. */
const bridge = (globalThis as { Capacitor?: Bridge }).Capacitor

export const isNative = bridge?.isNativePlatform() ?? false
export const platform = (isNative ? bridge!.getPlatform() : 'web') as 'ios' | 'android' | 'web'
