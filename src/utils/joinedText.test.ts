import { expect, it } from 'vitest'
import { adjustCaret } from './joinedText'

it.each([
  ['a line was added below', '三房|\n周六', '三房|\n周六\n带合同'],
  ['lines were changed above and below', '预算300万\n三|房\n周六', '预算300万，可贷款\n三|房\n周六复访'],
  ['it was at the end, and a line was added', '三房|', '三房|\n周六'],
  ['its line was just begun, and others came above', '三房\n|', '三房，南向\n周六\n|'],
  ['the words around it are gone', '预算\n三房|南向\n周六', '预算\n|周六'],
])('finds the caret where it was among the words when %s', (_, before, now) => {
  const [was, is] = [before, now].map(text => text.replace('|', '')) as [string, string]
  expect(adjustCaret(is, was, before.indexOf('|'))).toBe(now.indexOf('|'))
})
