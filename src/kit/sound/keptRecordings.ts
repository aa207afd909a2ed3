import type { LocalFile } from '../files'
import type { SavedFile } from './recorder'
import { reactive } from 'vue'
import { toFile } from '../files'
import { isNative } from '../native'
import { withTimeout } from '../timeout'
import { withWindowLock } from '../windowLock'

interface RecordingStore {
  /** `source`: on a phone the address of the recorder's own file. */
  put: (name: string, source: Blob | string) => Promise<void>
  read: (name: string) => Promise<Blob | undefined>
  remove: (name: string) => Promise<void>
}

const DATABASE = 'recordings'
/** Some browsers never finish opening the database. */
const OPEN_TIMEOUT_MS = 5000

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(DATABASE)
    opening.onupgradeneeded = () => opening.result.createObjectStore(DATABASE)
    opening.onerror = () => reject(opening.error)
    opening.onsuccess = () => resolve(opening.result)
  })
}

/** A browser's `localStorage` is too small for recordings, so they are kept in IndexedDB. */
async function inDatabase<T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const database = await withTimeout(OPEN_TIMEOUT_MS, openDatabase())
  try {
    const transaction = database.transaction(DATABASE, mode)
    const request = work(transaction.objectStore(DATABASE))
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    })
    return request.result
  }
  finally {
    database.close()
  }
}

const browserStore: RecordingStore = {
  put: async (name, blob) => void await inDatabase('readwrite', store => store.put(blob, name)),
  read: name => inDatabase('readonly', store => store.get(name)),
  remove: async name => void await inDatabase('readwrite', store => store.delete(name)),
}

const getStore = async () => isNative ? (await import('./phoneStore')).phoneStore : browserStore
const readSource = async (source: Blob | string) => typeof source === 'string' ? (await import('./phoneStore')).readPhoneFile(source) : source

/** The recordings that have been read. Reading one again would hold its sound in memory twice. */
const filesInMemory = new Map<string, LocalFile>()

/** The names of recordings that could not be stored. They are lost when the app ends. */
export const unsavedRecordings = reactive(new Set<string>())
function warnBeforeLeaving(event: BeforeUnloadEvent): void {
  if (unsavedRecordings.size)
    event.returnValue = true
}

/** Stores a recording until the `remove` of its file is called. If it cannot be stored, it stays in memory until the app ends. */
export async function saveRecording(name: string, source: Blob | string): Promise<SavedFile> {
  try {
    await (await getStore()).put(name, source)
  }
  catch (error) {
    console.warn('recording', error)
    keepInMemory(name, await readSource(source))
    unsavedRecordings.add(name)
    globalThis.addEventListener?.('beforeunload', warnBeforeLeaving)
    // Until this window closes, the lock shows other windows of this browser that the recording is here.
    withWindowLock(name, () => new Promise(() => {}))
  }
  return { name }
}

/** Reads the recording that `record` has saved under this name, also after a restart of the app. Undefined if there is none. */
export async function readSavedRecording(name: string): Promise<LocalFile | undefined> {
  const inMemory = filesInMemory.get(name)
  const sound = inMemory ? undefined : await (await getStore()).read(name)
  return sound ? keepInMemory(name, sound) : inMemory
}

function keepInMemory(name: string, sound: Blob): LocalFile {
  const file = toFile(sound, name)
  const savedFile = { ...file, remove: () => {
    file.remove()
    filesInMemory.delete(name)
    unsavedRecordings.delete(name)
    getStore().then(store => store.remove(name)).catch(error => console.warn('recording', error))
  } }
  filesInMemory.set(name, savedFile)
  return savedFile
}
