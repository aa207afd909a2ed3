import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

export type FileKind = 'doc' | 'picture' | 'dir' | 'other' | 'video' | 'audio'

export interface LibraryFile {
  id: string
  name: string
  type: FileKind
  state: 'NORMAL' | 'RECYCLED'
  /** Any value but "NORMAL": the file must not be opened. */
  risk: string
  updateTime: number
  /** One line of text about the file. */
  content?: string
}

/** In the two lists of recent files `type` says where a file comes from, by 0, 1 or 2. */
export type RecentFile = Omit<LibraryFile, 'id' | 'type'> & { id?: string, resourceId?: string, type: number, fileType: FileKind }

export type SharedFile = Pick<LibraryFile, 'id' | 'name' | 'type' | 'updateTime'>

export interface Folder { id: string, name: string, children?: Folder[] }

const { get, post } = service(services.RESOURCES)

/** The files of a folder ("0" is the top one) or, with `keyword`, those that match in the whole library. */
export const getFilesList = get<{ page: number, size: number, dirId?: string, keyword?: string }, PageOf<LibraryFile>>('/files/list')
/** Everything in a folder. */
export const listByDir = get<{ dirId: string }, LibraryFile[]>('/files/{dirId}/list:dir', { pathValuesOnce: true })
export const listByDirTree = get<{ dirId: string }, Folder>('/files/{dirId}/dir:tree', { pathValuesOnce: true })
export const updatedList = post<undefined, RecentFile[]>('/files/recent/updated-list')
export const recordsList = post<undefined, RecentFile[]>('/files/recent/records-list')
export const filePreviewDetail = post<{ id: string, attachment: false }, { url: string }>('/files/preview/{id}', { pathValuesOnce: true })

// ── Shared by a link, also with people who have no login ────────────────────

/** `dirId`: a folder inside the share. `float`: its level, 0 for the top folder. */
export const sharesFiles = get<{ id: string, dirId?: string, name: string, float: number }, { share?: { sharer: string }, files?: SharedFile[] }>('/shares/{id}/files')
export const sharesFilesUrl = get<{ id: string, fileId: string }, { url: string }>('/shares/{id}/files/{fileId}')
