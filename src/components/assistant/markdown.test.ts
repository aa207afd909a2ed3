import { expect, it } from 'vitest'
import { setSender } from '@/api/endpoint'
import { getFileUrlsByResourceFileIds } from '@/api/file'
import { getCopyText } from '@/work/assistant/answerBlocks'
import { imgIdsToUrls, replaceFileIds } from './fileLinks'
import { extractMarkdown, isLong, md } from './markdown'

it.each([
  ['plain markdown', '他说 "**好**"', '他说 "**好**"'],
  ['a block', JSON.stringify({ type: 'md', data: { content: '第一\n"第二"' } }), '第一\n"第二"'],
  ['a list of blocks', JSON.stringify([{ data: { content: '甲' } }, { data: { content: '乙' } }]), '甲'],
  ['a block with raw line breaks', '[{ "data": {\n "content": "第一\n第\\"二\\"" } }]', '第一\n第"二"'],
  ['what a user typed', '[1]', '[1]'],
  ['an object without an answer', '{}', '{}'],
])('reads the answer in %s', (_, message, text) => expect(extractMarkdown(message)).toBe(text))

it.each([
  [Array.from({ length: 11 }).fill('12345').join('\n'), false],
  ['\n'.repeat(15), true],
  ['x'.repeat(330), true],
  ['x'.repeat(329), false],
])('folds long answers only (%#)', (text, long) => expect(isLong(text)).toBe(long))

it.each([
  ['**预算：**300万以下，首付约**30%**左右', '<strong>预算：</strong>300万以下，首付约<strong>30%</strong>左右'],
  ['他提到**“学区”**两次', '他提到<strong>“学区”</strong>两次'],
  ['注：*号为必填，*后可不填', '注：*号为必填，*后可不填'],
  ['张**、李**都来过', '张**、李**都来过'],
  ['138****1234和139****5678', '138****1234和139****5678'],
  ['主卧3*4米，次卧3*3米', '主卧3*4米，次卧3*3米'],
  ['您好，~~欢迎，~~再来', '您好，~~欢迎，~~再来'],
])('renders emphasis in Chinese text: %s', (text, html) => expect(md.renderInline(text)).toBe(html))

it('keeps list numbers, and fits pictures to the width of the text', () => {
  expect(md.render('3. 三\n4. 四')).toContain('<li style="list-style-type: none;">3. 三</li>\n<li style="list-style-type: none;">4. 四</li>')
  expect(md.render('![图](https://a.cn/1.png)')).toContain('<img src="https://a.cn/1.png" alt="" data-src="https://a.cn/1.png" width="100%" height="100%">')
  expect(md.render('![图]()')).not.toContain('<img')
})

it('replaces file IDs with addresses', () => {
  const pictures = [{ id: '1', url: '/one' }, { id: '12', url: '/twelve' }]
  expect(replaceFileIds('![](ftr_file://12) ![](resource_file://1) ![](ftr_file://7)', pictures)).toBe('![](/twelve) ![](/one) ![](ftr_file://7)')
  const film = replaceFileIds('[手册](https://a.cn) [tour.mp4](resource_file://12)', pictures)
  expect(film).toMatch(/^\[手册\]\(https:\/\/a\.cn\) <video .*<source src="\/twelve" type="video\/mp4"><\/video>$/)
})

it.each(['![', '[x.mp4](', '\\"', '![]('])('reads a long answer made only of %s within a second', (piece) => {
  const message = piece.repeat(80000 / piece.length)
  const begun = performance.now()
  expect(replaceFileIds(extractMarkdown(message), [])).toBe(message)
  expect(getCopyText([{ type: 'markdown', data: { content: message } }])).toBe(message)
  expect(performance.now() - begun).toBeLessThan(1000)
})

it('requests addresses only for the files that an answer contains', async () => {
  const requests: unknown[] = []
  setSender(async ({ url, input }) => {
    requests.push([url, input])
    return { code: '0', data: [{ id: '9', url: '/nine' }] }
  })
  expect(await imgIdsToUrls({ ftr_pictures: [] })).toEqual([])
  expect(await imgIdsToUrls({ resource_pictures: ['9'] })).toEqual([{ id: '9', url: '/nine' }])
  expect(requests).toEqual([[getFileUrlsByResourceFileIds.path, { ids: ['9'] }]])
})
