import type { Me } from '../../account/sessions'
import type { LibraryNode } from '../library'
import type { Folder, LibraryFile, RecentFile } from '@/api/resource'
import { getFileUrlsByResourceFileIds } from '@/api/file'
import { filePreviewDetail, getFilesList, listByDir, listByDirTree, recordsList, sharesFiles, sharesFilesUrl, updatedList } from '@/api/resource'
import { answer, answerAnyone, refuse } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { containsText } from '../../core/texts'
import { addOpened, isBelow, isReadable, library, openedBy, shares } from '../library'

const projectNodes = ({ estateId }: Me) => library.filter(node => node.estateId === estateId)

function fileOf({ id, name, type, state, risk, updateTime, content }: LibraryNode): LibraryFile {
  return { id, name, type, state, risk, updateTime, content }
}
function recentOf({ source, type, ...node }: LibraryNode): RecentFile {
  return { ...fileOf({ source, type, ...node }), type: source, fileType: type }
}

/** Folders first, then the newest. */
const sorted = (nodes: LibraryNode[]) => nodes.toSorted((a, b) => Number(b.type === 'dir') - Number(a.type === 'dir') || b.updateTime - a.updateTime)

answer(getFilesList, ({ page, size, dirId, keyword }, me) => {
  const isHere = ({ parent }: LibraryNode) => dirId === undefined || parent === dirId
  const nodes = projectNodes(me).filter(node => keyword ? containsText(node.name + node.content, keyword) : isHere(node))
  return pageOf(sorted(nodes), parsePaging({ page, size }), fileOf)
})

answer(listByDir, ({ dirId }, me) => sorted(projectNodes(me).filter(node => node.parent === dirId)).map(fileOf))
answer(listByDirTree, ({ dirId }, me) => {
  const below = (parent: string): Folder[] => projectNodes(me)
    .filter(node => node.parent === parent && node.type === 'dir')
    .map(({ id, name }) => ({ id, name, children: below(id) }))
  return { id: dirId, name: '', children: below(dirId) }
})

const files = (me: Me) => projectNodes(me).filter(({ type }) => type !== 'dir')
answer(updatedList, (_, me) => files(me).toSorted((a, b) => b.updateTime - a.updateTime).slice(0, 10).map(recentOf))
answer(recordsList, (_, me) => openedBy(me.userId).flatMap(id => files(me).filter(node => node.id === id)).map(recentOf))

answer(filePreviewDetail, ({ id }, me) => {
  const file = files(me).find(node => node.id === id && node.url && isReadable(node)) ?? refuse('文件不存在')
  addOpened(me.userId, id)
  return { url: file.url }
})

answer(getFileUrlsByResourceFileIds, ({ ids }, me) => files(me).filter(({ id }) => ids.includes(id)).map(({ id, url }) => ({ id, url })))

const shareOf = (id: string) => shares.find(share => share.id === id) ?? refuse('分享不存在或已失效')

answerAnyone(sharesFiles, ({ id, dirId }) => {
  const { sharer, folderId } = shareOf(id)
  if (dirId && !isBelow(dirId, folderId))
    refuse('文件夹不存在')
  const shown = library.filter(node => node.parent === (dirId || folderId) && isReadable(node))
  return { share: { sharer }, files: sorted(shown).map(({ id, name, type, updateTime }) => ({ id, name, type, updateTime })) }
})

answerAnyone(sharesFilesUrl, ({ id, fileId }) => {
  const { folderId } = shareOf(id)
  const file = library.find(node => node.id === fileId && node.url && isReadable(node) && isBelow(fileId, folderId)) ?? refuse('文件不存在')
  return { url: file.url }
})
