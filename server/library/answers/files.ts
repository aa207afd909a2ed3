import { fileUploadComplete, getFileUrlsByIds, uploadFiled, uploadPre } from '@/api/file'
import { getMimeType, saveUpload, uploads, uploadUrl } from '../../core/files'
import { answer, newId, refuse } from '../../core/http'
import { joinParts, startMultipartUpload } from '../../core/multipartUploads'

answer(uploadFiled, async ({ file }) => {
  if (!(file instanceof File))
    refuse('请选择文件')
  const id = await saveUpload(file, getMimeType(file.name))
  return { id, url: uploadUrl(id) }
})

answer(uploadPre, ({ filename, fileSize, partNumber }) => {
  const fileId = newId()
  const preSignedUrls = startMultipartUpload(fileId, getMimeType(filename), fileSize, partNumber)
  return { fileId, uploadId: newId(), previewUrl: uploadUrl(fileId), preSignedUrls, headers: {} }
})

answer(fileUploadComplete, ([fileId]) => joinParts(fileId!) ? null : refuse('文件不完整，请重新上传'))

/** An id belongs to an upload, or is the path of a customer's picture, such as `faces/bob.svg`. */
const fileUrlOf = (id: string) => uploads.has(id) ? uploadUrl(id) : /^faces\/\w+\.svg$/.test(id) && `/files/${id}`

answer(getFileUrlsByIds, ids => ids.flatMap((id) => {
  const url = fileUrlOf(id)
  return url ? { id, url } : []
}))
