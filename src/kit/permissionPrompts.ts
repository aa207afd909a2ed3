import { createEventHook } from './events'

export type PermissionName = 'microphone' | 'camera' | 'photos' | 'location' | 'notifications' | 'dictation' | 'contacts'
/** "forever": the system will not ask again; only its settings help. */
export type Permission = 'granted' | 'refused' | 'forever' | 'undecided'

const prompt = createEventHook<[name: PermissionName, answer: Promise<Permission>]>()
/** Called when `askPermission` asks the system, so that the app can explain the prompt. */
export const onPermissionPrompt = prompt.on
export const reportPrompt = prompt.run
