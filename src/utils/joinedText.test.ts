import { expect, it } from 'vitest'
import { adjustCaret } from './joinedText'

it.each([
  ['a line was added below', '三房|\n周六', '三房|\n周六\n带合同'],
  ['lines were changed above and below', '预算300万\n三|房\n周六', '预算300万，可贷款\n三|房\n周六复访'],
  ['the caret was at the end, and a line was added', '三房|', '三房|\n周六'],
  ['the caret was in a new line, and the text above was changed', '三房\n|', '三房，南向\n周六\n|'],
  ['the words around the caret were deleted', '预算\n三房|南向\n周六', '预算\n|周六'],
])('keeps the caret at the same words when %s', (_, before, now) => {
  const [was, is] = [before, now].map(text => text.replace('|', '')) as [string, string]
  expect(adjustCaret(is, was, before.indexOf('|'))).toBe(now.indexOf('|'))
})
