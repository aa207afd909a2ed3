import { expect, it } from 'vitest'
import { mergeMemo } from './memoWords'

const words = (memo: string, reminderTime = '') => ({ memo, reminderTime })
const before = words('回电')

it.each([
  ['nobody else wrote', { own: words('回电，带合同'), before }, before, words('回电，带合同')],
  ['the last try arrived', { own: words('回电，带合同'), before, tried: words('回电，带') }, words('回电，带'), words('回电，带合同')],
  ['the last try arrived, and a colleague has replaced the line above', { own: words('回电\n约周六'), before, tried: words('回电\n约周六') }, words('已签约\n约周六'), words('已签约\n约周六')],
  ['the last try arrived, a colleague added a line, and this one went on', { own: words('回电，带合同'), before, tried: words('回电，带') }, words('回电，带\n约周六'), words('回电，带合同\n约周六')],
  ['a colleague wrote', { own: words('带合同'), before }, words('已回电'), words('已回电\n带合同')],
  ['a colleague wrote while this one went on', { own: words('回电，带合同'), before }, words('回电\n已约'), words('回电，带合同\n已约')],
  ['it was shortened here, and a colleague added a line', { own: words('打电话'), before: words('不要打电话') }, words('不要打电话\n约周六'), words('打电话\n约周六')],
  ['a colleague shortened it, and a line was added here', { own: words('回电\n发户型图\n约周六'), before: words('回电\n发户型图') }, words('发户型图'), words('发户型图\n约周六')],
  ['each side has corrected another line', { own: words('预算300万\n周六复访'), before: words('预算300万\n本周复访') }, words('预算450万\n本周复访'), words('预算450万\n周六复访')],
  ['a colleague has corrected the line between two that were corrected here', { own: words('四房\n首付三成\n周六复访'), before: words('三房\n首付三成\n本周复访') }, words('三房\n首付四成\n本周复访'), words('四房\n首付四成\n周六复访')],
  ['each side has corrected another word of a sentence', { own: words('预算450万，两房'), before: words('预算300万，两房') }, words('预算300万，三房'), words('预算450万，三房')],
  ['it was shortened at its end, and a colleague added a line', { own: words('回电'), before: words('回电，带合同') }, words('回电，带合同\n约周六'), words('回电\n约周六')],
  ['it was emptied here, and a colleague added a line', { own: words(''), before }, words('回电\n约周六'), words('约周六')],
  ['a line was added here', { own: words('回电\n约周六'), before }, words('已回电'), words('已回电\n约周六')],
  ['the server keeps no space at the end', { own: words('回电 带合同'), before: words('回电 ') }, before, words('回电 带合同')],
  ['a colleague wrote, and only the reminder was set here', { own: words('回电', '2026-06-01 10:00:00'), before }, words('已回电'), words('已回电', '2026-06-01 10:00:00')],
  ['a colleague replaced the sentence that went on here', { own: words('回电，带合同'), before }, words('已签约'), words('已签约\n回电，带合同')],
  ['each side went on at the end of the same line', { own: words('三房\n预算300万，可贷款'), before: words('三房\n预算300万') }, words('三房\n预算300万，首付三成'), words('三房\n预算300万，首付三成\n预算300万，可贷款')],
  ['both have added a line between the same two', { own: words('三房\n南向\n周六复访'), before: words('三房\n周六复访') }, words('三房\n高楼层\n周六复访'), words('三房\n高楼层\n南向\n周六复访')],
  ['a colleague has saved without the last words from here, and this one went on', { own: words('回电，带合同'), before: words('回电，带') }, words('回电'), words('回电，带合同')],
  ['it was shortened here, and a colleague has gone on', { own: words('可贷款'), before: words('可贷款，全款') }, words('可贷款，全款，月底付清'), words('可贷款，全款，月底付清\n可贷款')],
  ['a colleague has emptied the last line, and one was added here', { own: words('回电\n发户型图\n约周六'), before: words('回电\n发户型图') }, words('回电\n'), words('回电\n\n约周六')],
  ['both have added notes that end alike', { own: words('三房\n妻子：\n喜欢'), before: words('三房') }, words('三房\n丈夫：\n喜欢'), words('三房\n丈夫：\n喜欢\n妻子：\n喜欢')],
  ['a line was just begun here, and a colleague added one', { own: words('三房\n'), before: words('三房') }, words('三房\n周六复访'), words('三房\n周六复访\n')],
  ['a second line was begun here, and a colleague wrote in the first', { own: words('三房\n\n'), before: words('三房\n') }, words('三房\n周六复访'), words('三房\n周六复访\n')],
  ['each side has corrected another part of one time', { own: words('周六10:30复访'), before: words('周六10:00复访') }, words('周六11:00复访'), words('周六11:00复访\n周六10:30复访')],
  ['each side has corrected another part of one date', { own: words('3月5日复访'), before: words('3月4日复访') }, words('4月4日复访'), words('4月4日复访\n3月5日复访')],
  ['each side has judged otherwise', { own: words('有意向'), before: words('待定') }, words('没有意向'), words('没有意向\n有意向')],
  ['a line was removed here, and a colleague has corrected the next one', { own: words('回电\n约周六'), before: words('回电\n发户型图\n约周六') }, words('回电\n发户型图\n已约周日'), words('回电\n已约周日')],
  ['each side has removed another line', { own: words('发户型图\n约周六'), before: words('回电\n发户型图\n约周六') }, words('回电\n约周六'), words('约周六')],
  ['a colleague set another reminder', { own: words('回电', '2026-06-01 10:00:00'), before }, words('回电', '2026-06-02 10:00:00'), words('回电', '2026-06-02 10:00:00')],
])('joins an unsent memo with the stored one when %s', (_, unsent, now, expected) => {
  expect(mergeMemo(unsent, now)).toEqual(expected)
})
