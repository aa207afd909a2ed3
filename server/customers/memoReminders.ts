import { card, openButton, rows } from '../chat/cards'
import { notify } from '../chat/notify'
import { customerOf } from './customers'
import { memos } from './memos'

const SECOND = 1000
let lastCheck = Date.now()

/** Sends each due reminder to the user who set it, even if a colleague has changed the memo since. */
function remind(): void {
  const now = Date.now()
  const due = memos.filter(({ reminderTime, done }) => !done && reminderTime > lastCheck && reminderTime <= now)
  lastCheck = now
  for (const { userId, customerId: id, memo } of due) {
    const { name, estateId } = customerOf(id)!
    notify([{ id: userId }], card(2, '备忘提醒', rows({ 客户: name, 备忘: memo }), [openButton('查看客户', '/plapp-customer/detail/index', { id, memo: 1 })], estateId))
  }
}
setInterval(remind, SECOND).unref()
