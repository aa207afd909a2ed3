import { updateAvatar } from './account'
import { service } from './endpoint'
import { services } from './services'

export interface UploadPlan {
  fileId: string
  uploadId: string
  previewUrl: string
  /** One address for each part, in order. */
  preSignedUrls: string[]
  /** Sent with every part. */
  headers: Record<string, string>
}

export interface StoredFile { id: string, url: string }

const saas = service(services.SAAS)
const file = service(services.FILE)

export const uploadFiled = saas.file<{ file: unknown, name?: string, formData?: Record<string, string> }, StoredFile>('/file/upload')
/** There is no toast for a failure: the code that sends a file tells the user. */
export const uploadPre = saas.whole.post<{ filename: string, fileSize: number, extension: string, partNumber: number, isPrivate: boolean }, UploadPlan>('/file/upload:pre', { toast: 'none' })
export const fileUploadComplete = file.whole.post<string[], null>('/upload/complete', { toast: 'none' })

/** Stores a picture in a single request and makes it the user's avatar. */
export const uploadFace = async (picture: Parameters<typeof uploadFiled>[0]) => updateAvatar({ avatar: (await uploadFiled(picture)).id })

/** Return the addresses of files: the first request for the app's own files, the second for those of the project's library. */
export const getFileUrlsByIds = file.post<string[], StoredFile[]>('/query?includeUrl=true')
export const getFileUrlsByResourceFileIds = service(services.RESOURCES).post<{ ids: string[] }, StoredFile[]>('/files/get-by:ids')
