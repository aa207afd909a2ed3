import type { Page } from 'playwright-core'

type Values = Record<string, any>

/** The global `fakePhone` in the page, with which a journey controls the simulated phone. */
interface FakePhone {
  /** "Plugin.method" of every call, in order. */
  calls: string[]
  fire: (plugin: string, event: string, data?: object) => void
  /** Answers the system's open permission dialog. */
  decide: (answer: 'granted' | 'prompt-with-rationale' | 'denied') => void
  /** How many of the next file parts get lost during the upload. */
  partsToLose: number
  qr: string
  /** The position of a sound that the locked screen shows, in seconds. */
  lockScreenPosition: number
  /** `ring`: a phone call takes the microphone. `decline`: the user declines the call, and the app may record again. */
  ring: () => void
  decline: () => void
  /** The recorder fails, and its recording is lost. */
  failRecorder: () => void
  /** Locks the phone. An iPhone then hides what an app may only read while the phone is unlocked. */
  lock: () => void
  /** The page becomes that of a new iPhone that was set up from this one. It lacks what may not leave this phone. */
  moveToNewPhone: () => void
  /** The user swipes the app away. The recorder ends, too, but its file stays. */
  swipeAway: () => void
}

declare global {
  // eslint-disable-next-line vars-on-top
  var fakePhone: FakePhone
}

/**
 * Runs in the page before the app, and answers the calls of the plugins in place
 * of the native code. A reload is a new start of the app: the phone keeps its data.
 */
export function installFakePhone(platform: 'android' | 'ios'): void {
  if (window !== top || !location.protocol.startsWith('http'))
    return
  const stored: Values = JSON.parse(sessionStorage.phone ?? '{"files":{},"cache":["recording-20200101-080000.m4a"],"permissions":{},"recorder":"INACTIVE"}')
  const keep = () => sessionStorage.phone = JSON.stringify(stored)
  const listeners: { plugin: string, eventName: string, callback: (data: object) => void }[] = []
  const sealed: string[] = []
  const bound: string[] = []
  let decide: FakePhone['decide'] = () => {}
  const phone: FakePhone = {
    calls: [],
    fire: (plugin, event, data: Values = {}) => {
      stored.link = event === 'appUrlOpen' ? data.url : stored.link
      listeners.filter(one => one.plugin === plugin && one.eventName === event).forEach(({ callback }) => callback(data))
      keep()
    },
    decide: answer => decide(answer),
    partsToLose: 0,
    qr: '',
    lockScreenPosition: 0,
    ring: () => {
      stored.recorder = 'PAUSED'
      phone.fire('CapacitorAudioRecorder', 'recordingInterruptionBegan')
    },
    decline: () => phone.fire('CapacitorAudioRecorder', 'recordingInterruptionEnded', { shouldResume: false }),
    failRecorder: () => {
      stored.recorder = 'INACTIVE'
      phone.fire('CapacitorAudioRecorder', 'recordingError')
    },
    lock: () => sealed.forEach(key => localStorage.removeItem(key)),
    moveToNewPhone: () => bound.forEach(key => localStorage.removeItem(key)),
    swipeAway: () => {
      stored.recorder = 'INACTIVE'
      keep()
    },
  }
  const permissionsOf: Values = { CapacitorAudioRecorder: 'recordAudio', SpeechRecognition: 'speechRecognition' }
  const state = (plugin: string, alias: string) => ({ [permissionsOf[plugin] ?? alias]: stored.permissions[alias] ?? 'prompt' })

  const native: Record<string, (options: Values, plugin: string) => any> = {
    // An iPhone returns the last link that has opened the app, also after a new start.
    'App.getLaunchUrl': () => platform === 'ios' && stored.link && { url: stored.link },
    'Device.getInfo': () => ({ operatingSystem: platform, manufacturer: 'Test', model: 'One', osVersion: '15' }),
    'Network.getStatus': () => ({ connected: true, connectionType: 'wifi' }),
    'Preferences.keys': () => ({ keys: Object.keys(localStorage) }),
    'Preferences.get': ({ key }) => ({ value: localStorage.getItem(key) }),
    'Preferences.set': ({ key, value }) => localStorage.setItem(key, value),
    'Preferences.remove': ({ key }) => localStorage.removeItem(key),
    'SecureStorage.internalGetItem': ({ prefixedKey }) => ({ data: localStorage.getItem(prefixedKey.split('storage_')[1]) }),
    'SecureStorage.internalSetItem': ({ prefixedKey, data, access }) => {
      const key = prefixedKey.split('storage_')[1]
      localStorage.setItem(key, data)
      if (!access)
        sealed.push(key)
      // "This device only".
      if ([1, 3, 4].includes(access))
        bound.push(key)
    },
    'SecureStorage.internalRemoveItem': ({ prefixedKey }) => localStorage.removeItem(prefixedKey.split('storage_')[1]),
    'PushNotifications.register': () => phone.fire('PushNotifications', 'registration', { value: 'push-token' }),
    'CapacitorBarcodeScanner.scanBarcode': () => ({ ScanResult: phone.qr }),
    'CapacitorWechat.isInstalled': () => ({ installed: true }),
    'MediaSession.setPositionState': ({ position }) => void (phone.lockScreenPosition = position),
    'CapacitorAudioRecorder.getRecordingStatus': () => ({ status: stored.recorder }),
    'CapacitorAudioRecorder.startRecording': () => {
      stored.recorder = 'RECORDING'
      stored.cache.push(`recording-${new Date().toLocaleString('sv').replace(/[-:]/g, '').replace(' ', '-')}.m4a`)
    },
    'CapacitorAudioRecorder.resumeRecording': () => void (stored.recorder = 'RECORDING'),
    'CapacitorAudioRecorder.stopRecording': () => {
      if (stored.recorder === 'INACTIVE')
        throw new Error('No active recording to stop.')
      stored.recorder = 'INACTIVE'
      phone.fire('CapacitorAudioRecorder', 'recordingStopped', { uri: `file:///cache/${stored.cache.at(-1)}`, duration: 907000 })
    },
    'Filesystem.readdir': () => ({ files: stored.cache.map((name: string) => ({ name, uri: `file:///cache/${name}` })) }),
    'Filesystem.mkdir': () => void (stored.hasFolder = true),
    'Filesystem.rename': ({ from, to }) => {
      if (platform === 'ios' && !stored.hasFolder)
        throw new Error('no such folder')
      stored.cache = stored.cache.filter((name: string) => !from.endsWith(name))
      stored.files[to] = from
    },
    'Filesystem.stat': ({ path }) => path in stored.files ? { uri: `file:///data/${path}` } : Promise.reject(new Error('no such file')),
    'Filesystem.deleteFile': ({ path }) => delete stored.files[path],
    'Filesystem.writeFile': () => Promise.reject(new Error('no space left on device')),
    // A picture in a format that only the phone itself can read.
    'Camera.chooseFromGallery': () => ({ results: [{ webPath: 'data:image/heic;base64,AAAA', thumbnail: document.createElement('canvas').toDataURL('image/jpeg').split(',')[1] }] }),
    'Camera.takePhoto': () => Promise.reject(new Error('no space left on device')),
    'CapacitorHttp.request': async ({ url, method, headers, data, dataType }) => {
      if (method === 'PUT' && phone.partsToLose > 0) {
        phone.partsToLose--
        setTimeout(() => phone.fire('Network', 'networkStatusChange', { connected: true, connectionType: 'cellular' }), 50)
        throw new Error('connection lost')
      }
      const body = dataType === 'file' ? Uint8Array.from(atob(data), letter => letter.charCodeAt(0)) : typeof data === 'object' ? JSON.stringify(data) : data
      const answer = await fetch(url, { method, headers, body }).catch((error) => {
        throw Object.assign(new Error(error.message), { code: 'SocketException' })
      })
      return { status: answer.status, data: await answer.text() }
    },
    'checkPermissions': ({ permissions: [alias] = ['camera'] }, plugin) => ({ ...state(plugin, permissionsOf[plugin] ?? alias), ...state('', 'photos'), ...state('', 'display') }),
    'requestPermissions': async ({ permissions: [alias] }, plugin) => {
      if (stored.permissions[alias] !== 'denied')
        stored.permissions[alias] = await new Promise(resolve => decide = resolve)
      return state(plugin, alias)
    },
  }

  async function call(plugin: string, method: string, options: Values = {}) {
    // The iPhone's bridge refuses Vue's reactive values, as `structuredClone` does.
    if (platform === 'ios')
      structuredClone(options)
    phone.calls.push(`${plugin}.${method}`)
    const result = await (native[`${plugin}.${method}`] ?? native[method])?.(options, plugin)
    keep()
    return result ?? {}
  }

  // This file has 1632960 bytes, so it is uploaded in two parts.
  const sound = '/files/speech.mp3?times=3'
  const { fetch } = window
  window.fetch = async (...parameters) => {
    const answer = await fetch(...parameters)
    // An iPhone answers requests for sound files with the status 0.
    return platform === 'ios' && parameters[0] === sound ? Object.defineProperties(answer, { status: { value: 0 }, ok: { value: false } }) : answer
  }

  const named = [...Object.keys(native), 'App.minimizeApp', 'Badge.set', 'Browser.open', 'CapacitorAudioRecorder.cancelRecording', 'CapacitorWechat.share', 'ForegroundService.startForegroundService', 'ForegroundService.stopForegroundService', 'Haptics.impact', 'Haptics.vibrate', 'Keyboard.hide', 'LocalNotifications.schedule', 'MediaSession.setMetadata', 'MediaSession.setPlaybackState', 'MediaSession.setActionHandler', 'NativeSettings.openAndroid', 'NativeSettings.openIOS', 'NativeSettings.open', 'ScreenOrientation.lock', 'Share.share', 'SplashScreen.hide', 'removeListener', 'removeAllListeners']
  const methods = [{ name: 'addListener', rtype: 'callback' }, ...named.map(name => ({ name: name.split('.').pop(), rtype: 'promise' }))]
  const plugins = [...new Set(named.filter(name => name.includes('.')).map(name => name.split('.')[0]))]
  Object.assign(window, {
    fakePhone: phone,
    ...platform === 'ios' ? { webkit: { messageHandlers: { bridge: {} } } } : { androidBridge: {} },
    Capacitor: {
      isNativePlatform: () => true,
      getPlatform: () => platform,
      PluginHeaders: plugins.map(name => ({ name, methods })),
      // The recorder's cache still contains an old voice message from a chat.
      convertFileSrc: (uri: string) => uri.includes('recording-2020') ? '/files/speech.mp3' : sound,
      nativePromise: call,
      nativeCallback: (plugin: string, _: string, { eventName }: Values, callback: (data: object) => void) => {
        listeners.push({ plugin, eventName, callback })
        if (sessionStorage[eventName])
          setTimeout(callback, 0, JSON.parse(sessionStorage[eventName]))
        sessionStorage.removeItem(eventName)
        return Promise.resolve(String(listeners.length))
      },
    },
  })
}

let notices = 0
/** What the system passes to the app when the user taps a notice. */
export const notificationOf = (target: object) => ({ notification: { id: `${++notices}`, data: { code: '0', data: JSON.stringify({ notification: JSON.stringify(target) }) } } })

export async function tapNotice(page: Page, target: object): Promise<void> {
  await page.evaluate(tapped => fakePhone.fire('PushNotifications', 'pushNotificationActionPerformed', tapped), notificationOf(target))
}
