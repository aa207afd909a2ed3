import type { LocalFile } from '../files'
import type { KeptFile } from './recorder'
import { reactive } from 'vue'
import { toFile } from '../files'
import { isNative } from '../native'
import { within } from '../patience'
import { oneWindow } from '../windows'

interface Shelf {
  /** `source`: on a phone the address of the recorder's own file. */
  put: (name: string, source: Blob | string) => Promise<void>
  read: (name: string) => Promise<Blob | undefined>
  remove: (name: string) => Promise<void>
}

const DATABASE = 'recordings'
/** Some browsers never answer. */
const SILENT_MS = 5000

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
  const database = await within(SILENT_MS, openDatabase())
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

const browserShelf: Shelf = {
  put: async (name, blob) => void await inDatabase('readwrite', store => store.put(blob, name)),
  read: name => inDatabase('readonly', store => store.get(name)),
  remove: async name => void await inDatabase('readwrite', store => store.delete(name)),
}

const shelf = async () => isNative ? (await import('./phoneShelf')).phoneShelf : browserShelf
const open = async (source: Blob | string) => typeof source === 'string' ? (await import('./phoneShelf')).readPhoneFile(source) : source

/** The recordings that have been read. Reading one again would hold its sound in memory twice. */
const read = new Map<string, LocalFile>()

/** The names of recordings that could not be stored. They are lost when the app ends. */
export const unkept = reactive(new Set<string>())
function askFirst(event: BeforeUnloadEvent): void {
  if (unkept.size)
    event.returnValue = true
}

/** Puts a recording where nothing but its own `remove` clears it. Where there is no room, it lasts as long as the app runs. */
export async function keepRecording(name: string, source: Blob | string): Promise<KeptFile> {
  try {
    await (await shelf()).put(name, source)
  }
  catch (error) {
    console.warn('recording', error)
    hold(name, await open(source))
    unkept.add(name)
    globalThis.addEventListener?.('beforeunload', askFirst)
    // A lock tells other windows of this browser that this one holds the recording, until it closes.
    oneWindow(name, () => new Promise(() => {}))
  }
  return { name }
}

/** What `record` has kept by that name, also after a new start of the app; undefined when there is nothing. */
export async function keptRecording(name: string): Promise<LocalFile | undefined> {
  const known = read.get(name)
  const sound = known ? undefined : await (await shelf()).read(name)
  return sound ? hold(name, sound) : known
}

function hold(name: string, sound: Blob): LocalFile {
  const file = toFile(sound, name)
  const held = { ...file, remove: () => {
    file.remove()
    read.delete(name)
    unkept.delete(name)
    shelf().then(shelf => shelf.remove(name)).catch(error => console.warn('recording', error))
  } }
  read.set(name, held)
  return held
}
