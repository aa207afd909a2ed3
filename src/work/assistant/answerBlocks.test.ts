import type { Block } from '@/api/agent'
import { expect, it } from 'vitest'
import { getCopyText, plainText, withPictures } from './answerBlocks'

const markdown = (content: string): Block => ({ type: 'markdown', data: { content } })

it.each([
  ['names pictures and videos', [markdown('看图 ![图](/a.png)\n<VIDEO controls>\n<source src="/b.mp4"></video>完')], '看图 【图片】\n【视频】完'],
  ['contains only the words of a block sent as JSON', [markdown(JSON.stringify([markdown('要点"一"')]))], '要点"一"'],
  ['is missing for an answer without words', [{ type: 'ref', data: [] } as Block], undefined],
])('the copied text %s', (_, blocks, text) => {
  expect(getCopyText(blocks)).toBe(text)
})

it('keeps the other parts of an answer if one part has no words', async () => {
  const blocks = await withPictures([{ type: 'markdown', data: {} } as Block, markdown('学区')])
  expect(blocks.map(({ data }) => data)).toEqual([{ content: '' }, { content: '学区' }])
})

it('shows an answer without blocks as text, but not its JSON', () => {
  expect(['学区', '108', '{"type":"ref"}', undefined].map(plainText)).toEqual(['学区', '108', '', ''])
})
