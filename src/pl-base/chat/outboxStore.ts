import type { Message } from '@/api/chat'

/** A message stored on the phone, with the file that must still be uploaded. The app's common storage can hold only texts. */
export interface Kept { message: Message, file?: Blob }

const STORE = 'messages'

function answerOf<T>(request: IDBRequest<T>) {
  return new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

let opened: Promise<IDBDatabase> | undefined

function open(): Promise<IDBDatabase> {
  const request = indexedDB.open('outbox')
  request.onupgradeneeded = () => request.result.createObjectStore(STORE, { keyPath: 'message.ID' })
  return answerOf(request)
}

/** An iPhone closes the database while the app is in the background. Then the database is opened again. */
async function run<T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest<T>, isRetry = false): Promise<T> {
  try {
    const database = await (opened ??= open())
    return await answerOf(work(database.transaction(STORE, mode).objectStore(STORE)))
  }
  catch (error) {
    opened = undefined
    if (isRetry)
      throw error
    return run(mode, work, true)
  }
}

export const keep = (entry: Kept) => run('readwrite', store => store.put(entry))
export const drop = (ID: string) => run('readwrite', store => store.delete(ID))
/** Sorted by account, then by time: each id begins with these two. */
export const readAll = () => run('readonly', store => store.getAll() as IDBRequest<Kept[]>)
