import { fileUploadComplete, getFileUrlsByIds, getFileUrlsByResourceFileIds, uploadFiled, uploadPre } from '@/api/file'
import { setCommonCache } from '@/api/portraitCache'
import { filePreviewDetail, recordsList, updatedList } from '@/api/resource'
import { createSortLinkApi } from '@/api/voiceShare'
import { changes, reads } from '../../core/writes'
import { library } from '../library'

const anyone = { open: 'anyone' } as const
const file = new File(['x'], 'a.png', { type: 'image/png' })
const plan = { filename: 'a.png', fileSize: 1, extension: '.png', partNumber: 1, isPrivate: true }

export default [
  changes(uploadFiled, { file }, anyone),
  changes(uploadPre, plan, anyone),
  changes(fileUploadComplete, async ask => [(await ask(uploadPre, { ...plan, fileSize: 0 })).data.fileId], anyone),
  changes(setCommonCache, { cacheStr: '{}' }, anyone),
  changes(createSortLinkApi, { url: 'http://localhost/#/a', appId: 'ipellow' }, anyone),
  changes(filePreviewDetail, { id: library.find(({ url }) => url)!.id, attachment: false }, anyone),
]

export const reading = reads(getFileUrlsByIds, getFileUrlsByResourceFileIds, recordsList, updatedList)
