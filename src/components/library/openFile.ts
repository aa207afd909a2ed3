import type { AnyFile } from './kinds'
import { filePreviewDetail } from '@/api/resource'
import { toast, withLoading } from '@/kit/feedback'
import { previewImages } from '@/kit/media'
import { navigate, whileHere } from '@/kit/pages'
import { idOf, kindOf } from './kinds'
import { openDocument } from './openDocument'

/** Why the user may not open a file; empty if they may. */
export function getBlockedReason({ risk, state }: AnyFile): string {
  if (risk !== 'NORMAL')
    return '风险文件，无法预览'
  return state === 'RECYCLED' ? '文件已删除，无法预览' : ''
}

const getFileUrl = async (id: string) => (await filePreviewDetail({ id, attachment: false })).url

const openers: Record<string, (id: string, file: AnyFile) => unknown> = {
  video: (id, { name }) => navigate('/plapp-resources/resources/previewMedia', { id, name, type: 'video' }),
  audio: (id, { name }) => navigate('/plapp-resources/resources/previewMedia', { id, name, type: 'audio' }),
  picture: async (id) => {
    const url = await whileHere(withLoading(getFileUrl(id), { mask: true }))
    if (url)
      await previewImages([url])
  },
  doc: id => openDocument(getFileUrl(id)),
}

const openFolder = (file: AnyFile): unknown => navigate('/plapp-resources/resources/projectLib', { dirId: idOf(file) })

/** Opens a file or a folder of the library. A tap on a file of the kind "other" does nothing. */
export function openLibraryFile(file: AnyFile, openDir = openFolder): void {
  const refusal = getBlockedReason(file)
  if (refusal)
    toast(refusal)
  else if (kindOf(file) === 'dir')
    openDir(file)
  else
    openers[kindOf(file)]?.(idOf(file), file)
}
