import type { PermissionState } from '@capacitor/core'
import type { Permission, PermissionName } from './permissionPrompts'
import { isNative } from './native'
import { reportPrompt } from './permissionPrompts'

export type { Permission, PermissionName }

interface PermissionHandler { check: () => Promise<Permission>, ask: () => Promise<Permission> }

// ── Phone ───────────────────────────────────────────────────────────────────

type Status = Record<string, unknown>
interface PermissionRequest { permissions: any[] }
interface Plugin { checkPermissions: () => Promise<object>, requestPermissions: (request: PermissionRequest) => Promise<object> }

const meanings: Record<PermissionState, Permission> = {
  'granted': 'granted',
  'denied': 'forever',
  'prompt-with-rationale': 'refused',
  'prompt': 'undecided',
}

/** Each permission belongs to a plugin. `alias` is the plugin's own name for the permission. */
function fromPlugin(load: () => Promise<Plugin>, alias: string): PermissionHandler {
  const read = (status: object) => meanings[(status as Status)[alias] as PermissionState] ?? 'granted'
  return {
    check: async () => read(await (await load()).checkPermissions()),
    // Without this list, a plugin with several permissions would ask the user for all of them.
    ask: async () => read(await (await load()).requestPermissions({ permissions: [alias] })),
  }
}

// A plugin seems to have a method of every name, also `then`. A promise that resolves to the plugin itself would never end, so `wrap` hides the plugin.
const plugins: Record<PermissionName, () => PermissionHandler> = {
  microphone: () => fromPlugin(async () => wrap((await import('@capgo/capacitor-audio-recorder')).CapacitorAudioRecorder), 'recordAudio'),
  camera: () => fromPlugin(async () => wrap((await import('@capacitor/camera')).Camera), 'camera'),
  photos: () => fromPlugin(async () => wrap((await import('@capacitor/camera')).Camera), 'photos'),
  location: () => fromPlugin(async () => wrap((await import('@capacitor/geolocation')).Geolocation), 'location'),
  notifications: () => fromPlugin(async () => wrap((await import('@capacitor/local-notifications')).LocalNotifications), 'display'),
  // An iPhone asks for this permission separately from the microphone.
  dictation: () => fromPlugin(async () => wrap((await import('@capgo/capacitor-speech-recognition')).SpeechRecognition), 'speechRecognition'),
  // No page reads the contacts yet. Before you add such a page, install @capacitor-community/contacts: without this plugin, the permission is never granted.
  contacts: () => fromPlugin(async () => wrap((await import('@capacitor/core')).registerPlugin('Contacts')), 'contacts'),
}

function wrap(plugin: Plugin): Plugin {
  return {
    checkPermissions: () => plugin.checkPermissions(),
    requestPermissions: request => plugin.requestPermissions(request),
  }
}

// ── Browser ─────────────────────────────────────────────────────────────────

const browserMeanings = { granted: 'granted', denied: 'forever', prompt: 'undecided', default: 'undecided' } as const

async function query(name: string): Promise<Permission> {
  return browserMeanings[(await navigator.permissions.query({ name: name as 'geolocation' })).state]
}

/** A browser asks the user for a permission only when the app uses the device. */
function byUse(name: string, use: () => Promise<unknown>): PermissionHandler {
  const ask = () => use().then(() => 'granted' as const, async () => await query(name) === 'forever' ? 'forever' : 'refused')
  return { check: () => query(name), ask }
}

async function useMedia(kind: 'audio' | 'video'): Promise<void> {
  const stream = await navigator.mediaDevices.getUserMedia({ [kind]: true })
  stream.getTracks().forEach(track => track.stop())
}

const alwaysGranted: PermissionHandler = { check: async () => 'granted', ask: async () => 'granted' }

const browser: Record<PermissionName, PermissionHandler> = {
  microphone: byUse('microphone', () => useMedia('audio')),
  camera: byUse('camera', () => useMedia('video')),
  photos: alwaysGranted,
  dictation: alwaysGranted,
  location: byUse('geolocation', () => new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(resolve, reject))),
  contacts: { check: async () => 'undecided', ask: async () => 'refused' },
  notifications: {
    // The browser of an iPhone, or inside another app, has no `Notification`.
    check: async () => 'Notification' in window ? browserMeanings[Notification.permission] : 'forever',
    ask: async () => browserMeanings[await Notification.requestPermission()],
  },
}

// ── Both ────────────────────────────────────────────────────────────────────

const getHandler = (name: PermissionName) => isNative ? plugins[name]() : browser[name]

/** Returns "undecided" if the platform cannot check the permission. */
export const checkPermission = (name: PermissionName) => getHandler(name).check().catch(() => 'undecided' as const)

export async function askPermission(name: PermissionName): Promise<Permission> {
  const current = await checkPermission(name)
  if (current === 'granted')
    return current
  const reply = getHandler(name).ask().catch(() => 'refused' as const)
  // "forever" makes the app explain where to change the permission. A user who has just refused in the system's dialog needs no explanation.
  const answer = reply.then(reply => reply === 'forever' && current !== 'forever' ? 'refused' : reply)
  reportPrompt(name, answer)
  return answer
}
