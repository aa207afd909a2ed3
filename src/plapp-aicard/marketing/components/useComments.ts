import type { ScriptComment, ScriptLine } from '@/api/rhetoric'
import { reactive, ref, shallowRef } from 'vue'
import { addComment, deleteComment, feedbackBad, feedbackGood, feedbackInfo, getComments } from '@/api/rhetoric'
import { useLatest } from '@/components/list/useLatest'
import { confirm } from '@/components/popup/confirm'
import { toast, withLoading } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'
import { getUserInfoSync } from '@/pl-base/utils/storage'

/** The comments of colleagues on a paragraph. Readers who have opened a shared link can only read them, with the token of that link. */
export function useComments(infoId: string, outside?: { userId: string, token?: string }) {
  const line = shallowRef<ScriptLine>()
  const reader = { userId: getUserInfoSync().id ?? '', ...outside }
  const comments = useLatest(async (contextId: string) => await getComments({ contextId, ...reader }) ?? [])
  const marks = useLatest((rhetoricContextId: string) => feedbackInfo({ infoId, rhetoricContextId }))
  const isAnonymous = ref(true)

  /** Also updates the number of comments that the paragraph shows. */
  async function loadComments() {
    const currentLine = line.value!
    currentLine.commentCount = (await comments.load(currentLine.id))?.length ?? currentLine.commentCount
  }

  function open(next: ScriptLine) {
    line.value = next
    comments.reset(next.id)
    if (!outside)
      marks.reset(next.id)
  }

  async function send(comment: string): Promise<boolean> {
    try {
      await withLoading(addComment({ contextId: line.value!.id, comment, ifAnon: isAnonymous.value ? 1 : 0 }), { mask: true })
      toast('发送评论成功!')
      return true
    }
    catch {
      return false
    }
    finally {
      // Also after a failure: the server may have saved the comment, and only its answer was lost.
      loadComments()
    }
  }

  async function remove({ id }: ScriptComment) {
    if (!await confirm({ title: '提示', text: '是否确认删除本条评论?', confirmText: '确认' }))
      return
    try {
      await withLoading(deleteComment({ id }), { mask: true })
      toast('删除评论成功!')
    }
    catch (error) {
      logFailure('comment', error)
    }
    loadComments()
  }

  async function mark(value: 1 | -1) {
    const about = { infoId, rhetoricContextId: line.value!.id }
    try {
      await withLoading((value === 1 ? feedbackGood : feedbackBad)(about), { mask: true })
      toast(value === 1 ? '点赞成功' : '点踩成功')
      marks.load(about.rhetoricContextId)
    }
    catch (error) {
      logFailure('mark', error)
    }
  }

  return reactive({
    line,
    comments: comments.data,
    error: comments.error,
    loadComments,
    marks: marks.data,
    isAnonymous,
    setAnonymous: (anonymous: boolean) => isAnonymous.value = anonymous,
    open,
    send,
    remove,
    mark,
  })
}
