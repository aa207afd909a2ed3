import type { Comment } from '@/api/customerDetail'
import { addComment, getComment } from '@/api/customerDetail'
import { sendOnce } from '@/components/sendOnce'
import { getUserInfoSync } from '@/pl-base/utils/storage'

/** Nobody says the same about one thing twice in a row: then it has arrived already. */
export function writeComment(comment: Parameters<typeof addComment>[0]) {
  const { tavoId, comments, targetName = '' } = comment
  const isOwn = ({ commentatorName, commentField = '' }: Comment) => commentatorName === getUserInfoSync().name && commentField === targetName
  return sendOnce(addComment, comment, async () => (await getComment({ tavoId }))?.find(isOwn)?.comments === comments)
}
