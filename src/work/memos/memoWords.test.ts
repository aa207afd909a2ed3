import { expect, it } from 'vitest'
import { mergeMemo } from './memoWords'

const words = (memo: string, reminderTime = '') => ({ memo, reminderTime })
const before = words('回电')

it.each([
  ['only the user has written', { own: words('回电，带合同'), before }, before, words('回电，带合同')],
  ['the last save has arrived', { own: words('回电，带合同'), before, tried: words('回电，带') }, words('回电，带'), words('回电，带合同')],
  ['the last save has arrived, and a colleague has replaced the line above', { own: words('回电\n约周六'), before, tried: words('回电\n约周六') }, words('已签约\n约周六'), words('已签约\n约周六')],
  ['the last save has arrived, a colleague has added a line, and the user has gone on writing', { own: words('回电，带合同'), before, tried: words('回电，带') }, words('回电，带\n约周六'), words('回电，带合同\n约周六')],
  ['the user and a colleague have both changed the only line', { own: words('带合同'), before }, words('已回电'), words('已回电\n带合同')],
  ['a colleague has added a line, and the user has continued the first line', { own: words('回电，带合同'), before }, words('回电\n已约'), words('回电，带合同\n已约')],
  ['the user has shortened the text, and a colleague has added a line', { own: words('打电话'), before: words('不要打电话') }, words('不要打电话\n约周六'), words('打电话\n约周六')],
  ['a colleague has removed a line, and the user has added one', { own: words('回电\n发户型图\n约周六'), before: words('回电\n发户型图') }, words('发户型图'), words('发户型图\n约周六')],
  ['both have corrected different lines', { own: words('预算300万\n周六复访'), before: words('预算300万\n本周复访') }, words('预算450万\n本周复访'), words('预算450万\n周六复访')],
  ['a colleague has corrected the line between two lines corrected by the user', { own: words('四房\n首付三成\n周六复访'), before: words('三房\n首付三成\n本周复访') }, words('三房\n首付四成\n本周复访'), words('四房\n首付四成\n周六复访')],
  ['both have corrected different words of a sentence', { own: words('预算450万，两房'), before: words('预算300万，两房') }, words('预算300万，三房'), words('预算450万，三房')],
  ['the user has shortened the end, and a colleague has added a line', { own: words('回电'), before: words('回电，带合同') }, words('回电，带合同\n约周六'), words('回电\n约周六')],
  ['the user has emptied the memo, and a colleague has added a line', { own: words(''), before }, words('回电\n约周六'), words('约周六')],
  ['the user has added a line, and a colleague has changed the first line', { own: words('回电\n约周六'), before }, words('已回电'), words('已回电\n约周六')],
  ['the server has removed a space at the end', { own: words('回电 带合同'), before: words('回电 ') }, before, words('回电 带合同')],
  ['a colleague has changed the text, and the user only the reminder', { own: words('回电', '2026-06-01 10:00:00'), before }, words('已回电'), words('已回电', '2026-06-01 10:00:00')],
  ['a colleague has replaced the sentence that the user has continued', { own: words('回电，带合同'), before }, words('已签约'), words('已签约\n回电，带合同')],
  ['both have continued the same line', { own: words('三房\n预算300万，可贷款'), before: words('三房\n预算300万') }, words('三房\n预算300万，首付三成'), words('三房\n预算300万，首付三成\n预算300万，可贷款')],
  ['both have added a line at the same place', { own: words('三房\n南向\n周六复访'), before: words('三房\n周六复访') }, words('三房\n高楼层\n周六复访'), words('三房\n高楼层\n南向\n周六复访')],
  ['a colleague has saved without the user\'s last words, and the user has gone on writing', { own: words('回电，带合同'), before: words('回电，带') }, words('回电'), words('回电，带合同')],
  ['the user has shortened the line, and a colleague has continued it', { own: words('可贷款'), before: words('可贷款，全款') }, words('可贷款，全款，月底付清'), words('可贷款，全款，月底付清\n可贷款')],
  ['a colleague has emptied the last line, and the user has added a line', { own: words('回电\n发户型图\n约周六'), before: words('回电\n发户型图') }, words('回电\n'), words('回电\n\n约周六')],
  ['both have added notes with the same ending', { own: words('三房\n妻子：\n喜欢'), before: words('三房') }, words('三房\n丈夫：\n喜欢'), words('三房\n丈夫：\n喜欢\n妻子：\n喜欢')],
  ['the user has begun a new line, and a colleague has added a line', { own: words('三房\n'), before: words('三房') }, words('三房\n周六复访'), words('三房\n周六复访\n')],
  ['the user has begun a second new line, and a colleague has filled the first', { own: words('三房\n\n'), before: words('三房\n') }, words('三房\n周六复访'), words('三房\n周六复访\n')],
  ['both have corrected different parts of the same time', { own: words('周六10:30复访'), before: words('周六10:00复访') }, words('周六11:00复访'), words('周六11:00复访\n周六10:30复访')],
  ['both have corrected different parts of the same date', { own: words('3月5日复访'), before: words('3月4日复访') }, words('4月4日复访'), words('4月4日复访\n3月5日复访')],
  ['both have replaced the same word in different ways', { own: words('有意向'), before: words('待定') }, words('没有意向'), words('没有意向\n有意向')],
  ['the user has removed a line, and a colleague has corrected the next line', { own: words('回电\n约周六'), before: words('回电\n发户型图\n约周六') }, words('回电\n发户型图\n已约周日'), words('回电\n已约周日')],
  ['both have removed different lines', { own: words('发户型图\n约周六'), before: words('回电\n发户型图\n约周六') }, words('回电\n约周六'), words('约周六')],
  ['both have set a reminder', { own: words('回电', '2026-06-01 10:00:00'), before }, words('回电', '2026-06-02 10:00:00'), words('回电', '2026-06-02 10:00:00')],
])('merges an unsent memo with the saved memo when %s', (_, unsent, now, expected) => {
  expect(mergeMemo(unsent, now)).toEqual(expected)
})
