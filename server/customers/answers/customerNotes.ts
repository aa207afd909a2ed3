import type { CommentFact } from '../comments'
import type { Customer } from '../customers'
import type { MemoFact } from '../memos'
import { outCommentList } from '@/api/collaborate'
import { addComment, fetchMemoApi, fetchMemoDetailApi, fetchMemoDoneApi, getComment, getCommentField } from '@/api/customerDetail'
import { toTime } from '@/utils/date'
import { personOf } from '../../account/people'
import { answer, answerAnyone, newId, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { collaborationBy } from '../collaborations'
import { comments, commentsOn } from '../comments'
import { customerFor, customerForToken, customerToEdit } from '../customerAccess'
import { isReminderSent, memoOf, memos } from '../memos'
import '../memoReminders'

function toComment({ id, userId, time, text, targetName }: CommentFact) {
  const { name, avatar } = personOf(userId)!
  return { id, avatar, commentatorName: name, commentTime: formatTimestamp(time).slice(0, -3), commentField: targetName, comments: text }
}
const allCommentsOn = ({ id }: Customer) => comments.filter(({ customerId }) => customerId === id).map(toComment)
answer(getComment, ({ tavoId }, me) => allCommentsOn(customerFor(me, tavoId)))
answerAnyone(outCommentList, ({ token, collaborateId }) => allCommentsOn(customerForToken(token, collaborationBy(collaborateId)?.customerId ?? '')))
answer(getCommentField, ({ tavoId, fieldId }, me) => commentsOn(customerFor(me, tavoId).id, fieldId).map(toComment))
answer(addComment, ({ tavoId, comments: text, targetId, targetName }, me) => {
  const { id: customerId } = customerToEdit(me, tavoId)
  comments.unshift({ id: newId(), customerId, targetId, targetName, userId: me.userId, time: Date.now(), text })
  return null
})

// ── Memo ────────────────────────────────────────────────────────────────────

function asRecord({ userId, ...memo }: MemoFact) {
  return {
    ...memo,
    reminderTime: memo.reminderTime ? formatTimestamp(memo.reminderTime) : '',
    done: Number(memo.done),
    push: Number(isReminderSent(memo)),
    updateTime: formatTimestamp(memo.updateTime),
  }
}

answer(fetchMemoDetailApi, ({ tavoId }, me) => {
  const memo = memoOf(customerFor(me, tavoId).id)
  return memo ? asRecord(memo) : null
})
answer(fetchMemoApi, ({ tavoId, memo: text, reminderTime }, me) => {
  const { id: customerId } = customerToEdit(me, tavoId)
  const next = { memo: text, reminderTime: reminderTime ? toTime(reminderTime) : 0, updateTime: Date.now() }
  const memo = memoOf(customerId)
  const reminder = memo?.reminderTime === next.reminderTime ? {} : { userId: me.userId, done: false }
  if (memo)
    Object.assign(memo, next, reminder)
  else
    memos.push({ id: newId(), customerId, userId: me.userId, done: false, ...next })
  return null
})
answer(fetchMemoDoneApi, ({ id }, me) => {
  const memo = memos.find(memo => memo.id === id) ?? refuse('该备忘不存在')
  customerToEdit(me, memo.customerId)
  memo.done = true
  return null
})
