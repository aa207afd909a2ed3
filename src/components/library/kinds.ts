import type { Component } from 'vue'
import type { FileKind, LibraryFile, RecentFile } from '@/api/resource'
import { IconFile, IconFileTextFilled, IconFolderFilled, IconHeadphonesFilled, IconPhotoFilled, IconPlayerPlayFilled } from '@tabler/icons-vue'

export type AnyFile = LibraryFile | RecentFile

interface Kind { label: string, icon: Component, look: string }

export const fileKinds: Record<FileKind, Kind> = {
  doc: { label: '文档', icon: IconFileTextFilled, look: 'bg-brand-soft text-brand' },
  picture: { label: '图片', icon: IconPhotoFilled, look: 'bg-success-soft text-success' },
  dir: { label: '文件夹', icon: IconFolderFilled, look: 'bg-warn-soft text-star' },
  other: { label: '其他', icon: IconFile, look: 'bg-ground text-note' },
  video: { label: '视频', icon: IconPlayerPlayFilled, look: 'bg-danger-soft text-danger' },
  audio: { label: '音频', icon: IconHeadphonesFilled, look: 'bg-[#f5e8ff] text-[#a871e3]' },
}

/** Where a recent file comes from, by its `type`. */
export const sourceType = ['PC后台上传', '联网搜索', '说辞中心更新']

export const idOf = (file: AnyFile) => (file.id ?? ('resourceId' in file ? file.resourceId : '')) || ''
export const kindOf = (file: AnyFile) => 'fileType' in file ? file.fileType : file.type
export const sourceOf = (file: AnyFile) => 'fileType' in file ? sourceType[file.type] : undefined
