import type { Block } from '@/api/agent'
import type { StoredFile } from '@/api/file'
import { imgIdsToUrls, replaceFileIds } from '@/components/assistant/fileLinks'
import { extractMarkdown } from '@/components/assistant/markdown'

/** A part of an answer, with the pictures that it names. */
export type ShownBlock = Block & { pictures?: StoredFile[] }

/** Replaces the ids of pictures by their addresses. If these cannot be read, the answer is shown without pictures. */
export async function withPictures(answerBlocks?: Block[] | null): Promise<ShownBlock[]> {
  // Servers may send null instead of a block or its data. All other blocks are shown.
  const blocks = (answerBlocks ?? []).filter(block => block?.data)
  const texts = blocks.flatMap(block => block.type === 'markdown' ? block.data : [])
  const people = blocks.flatMap(block => block.type === 'list' ? block.data : [])
  const pictures = await imgIdsToUrls({
    ftr_pictures: [...texts.flatMap(({ ftr_pictures = [] }) => ftr_pictures), ...people.flatMap(({ avatar }) => avatar || [])],
    resource_pictures: texts.flatMap(({ resource_pictures = [] }) => resource_pictures),
  }).catch(() => [])

  return blocks.map((block) => {
    if (block.type === 'markdown') {
      const { content = '', ftr_pictures = [], resource_pictures = [] } = block.data
      const blockPictures = pictures.filter(({ id }) => [...ftr_pictures, ...resource_pictures].map(String).includes(id))
      return { ...block, data: { ...block.data, content: replaceFileIds(content, blockPictures) }, pictures: blockPictures }
    }
    if (block.type === 'list')
      return { ...block, data: block.data.map(item => ({ ...item, avatar: pictures.find(({ id }) => id === String(item.avatar))?.url })) }
    return block
  })
}

/** The text of an answer, for the clipboard; undefined if it has none. */
export function getCopyText(blocks: Block[] = []): string | undefined {
  const text = blocks.find(block => block.type === 'markdown')?.data.content
  return text && extractMarkdown(text).replace(/!\[[^[\]]*\]\([^)[]*\)/g, '【图片】').replace(/<video[\s\S]*?<\/video>/gi, '【视频】')
}

/** The text of an answer that came without blocks. Empty if the text is JSON, which users cannot read. */
export function plainText(context = ''): string {
  try {
    return typeof JSON.parse(context) === 'object' ? '' : context
  }
  catch {
    return context
  }
}
