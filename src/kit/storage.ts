import { createEventHook } from './events'
import { isNative } from './native'

interface Store {
  load: () => Promise<[key: string, text: string][]>
  write: (key: string, text: string) => unknown
  remove: (key: string) => unknown
}

/** Holds every value; the stores behind it are only read at start. */
const memory = new Map<string, unknown>()
let storeOf: (key: string) => Store
let isKept: (key: string) => boolean
let perWindowKeys: string[]

/** Texts that this window still has after a reload, unless the browser blocks all storage. */
export const windowTexts: Record<string, string | undefined> = (() => {
  try {
    // Null in a web view or browser whose storage is switched off.
    return sessionStorage ?? {}
  }
  catch {
    return {}
  }
})()

interface Keys {
  secret: string[]
  survivesClear: (key: string) => boolean
  /** Each window of a browser has its own values of these keys: new values from other windows are ignored. */
  perWindow?: string[]
}

export async function openStorage({ secret, survivesClear, perWindow = [] }: Keys): Promise<void> {
  isKept = survivesClear
  perWindowKeys = perWindow
  const { common, safe } = isNative ? await phoneStores(secret) : { common: browserStore, safe: browserStore }
  storeOf = key => secret.includes(key) ? safe : common
  for (const store of new Set([common, safe])) {
    for (const [key, text] of await store.load().catch(logStorageError))
      remember(key, text)
  }
  globalThis.addEventListener?.('storage', syncFromOtherWindow)
}

const otherWindowChanged = createEventHook<[key: string | null]>()
/** Called when another window of this browser has changed the storage, for example by a login. */
export const onOtherWindowChange = otherWindowChanged.on

function syncFromOtherWindow({ key, newValue }: StorageEvent): void {
  if (key === null)
    memory.clear()
  else if (newValue === null)
    memory.delete(key)
  else if (!perWindowKeys.includes(key))
    remember(key, newValue)
  otherWindowChanged.run(key)
}

function logStorageError(error: unknown): [] {
  console.error('storage', error)
  return []
}

/** A value that cannot be read counts as absent. */
function remember(key: string, text: string): void {
  try {
    memory.set(key, JSON.parse(text))
  }
  catch {
    console.warn(`storage: "${key}" cannot be read`)
  }
}

function writeThrough(work: () => unknown): void {
  Promise.resolve().then(work).catch(logStorageError)
}

export const get = <T>(key: string) => memory.get(key) as T | undefined
export const keys = () => [...memory.keys()]

/** Stores a copy: if the caller changes `value` later, the stored value stays the same. */
export function set(key: string, value: unknown): void {
  if (value === undefined)
    return remove(key)
  const text = JSON.stringify(value)
  memory.set(key, JSON.parse(text))
  writeThrough(() => storeOf(key).write(key, text))
}

export function remove(key: string): void {
  memory.delete(key)
  writeThrough(() => storeOf(key).remove(key))
}

export function take<T>(key: string): T | undefined {
  const value = get<T>(key)
  remove(key)
  return value
}

/** Removes everything except the keys in `alsoKeep` and those for which `survivesClear` returns true. */
export function clear(alsoKeep: string[] = []): void {
  keys().filter(key => !isKept(key) && !alsoKeep.includes(key)).forEach(remove)
}

const browserStore: Store = {
  load: async () => Object.entries(localStorage),
  write: (key, text) => localStorage.setItem(key, text),
  remove: key => localStorage.removeItem(key),
}

async function phoneStores(secret: string[]): Promise<{ common: Store, safe: Store }> {
  const [{ Preferences }, { KeychainAccess, SecureStorage }] = await Promise.all([import('@capacitor/preferences'), import('@aparajita/capacitor-secure-storage')])
  // Logins must be readable while the phone is locked. An iPhone that is short of memory may reload the page while it records in the user's pocket.
  // A new iPhone that is set up from this one must not get them: the server has one project for each login, so what is written on one phone could go to the project of the other.
  await SecureStorage.setDefaultKeychainAccess(KeychainAccess.afterFirstUnlockThisDeviceOnly)
  return {
    common: {
      load: async () => {
        const { keys } = await Preferences.keys()
        return Promise.all(keys.map(async key => [key, (await Preferences.get({ key })).value ?? ''] as [string, string]))
      },
      write: (key, value) => Preferences.set({ key, value }),
      remove: key => Preferences.remove({ key }),
    },
    safe: {
      load: async () => {
        // An iPhone keeps the logins when the app is deleted. The next person to install the app would be signed in with them, so they are removed.
        // Missing preferences alone do not prove a new installation: after a restart of the phone the app may be unable to read them for a while.
        if (!localStorage.installed && !(await Preferences.keys()).keys.length)
          await Promise.all(secret.map(key => SecureStorage.removeItem(key)))
        localStorage.installed = true
        const texts = await Promise.all(secret.map(async key => [key, await SecureStorage.getItem(key)] as const))
        return texts.filter((entry): entry is [string, string] => entry[1] !== null)
      },
      write: (key, text) => SecureStorage.setItem(key, text),
      remove: key => SecureStorage.removeItem(key),
    },
  }
}
