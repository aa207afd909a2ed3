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

export const uploadFiled = saas.file<{ file: unknown, name?: string, formData?: Record<string, string> }, StoredFile>('/file/upload')
export const uploadPre = saas.whole.post<{ filename: string, fileSize: number, extension: string, partNumber: number, isPrivate: boolean }, UploadPlan>('/file/upload:pre')
export const fileUploadComplete = service(services.FILE).whole.post<string[], null>('/upload/complete')
