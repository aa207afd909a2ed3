import { createEventHook } from './events'

export type PermissionName = 'microphone' | 'camera' | 'photos' | 'location' | 'notifications' | 'dictation' | 'contacts'
/** "forever": the system will not ask again; only its settings help. */
export type Permission = 'granted' | 'refused' | 'forever' | 'undecided'

export const asking = createEventHook<[PermissionName]>()
export const answered = createEventHook<[PermissionName, Permission]>()

interface Listener {
  asking: (name: PermissionName) => void
  answered: (name: PermissionName, answer: Permission) => void
}

/** Calls the listener before and after `askPermission` asks the system, so that the app can explain the prompt. */
export function onPermissionPrompt(listener: Listener): void {
  asking.on(listener.asking)
  answered.on(listener.answered)
}
