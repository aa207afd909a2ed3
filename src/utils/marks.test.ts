import { expect, it } from 'vitest'
import { excerpt, splitByKey } from './marks'

/** The text with its marks in brackets. */
const marked = (...input: Parameters<typeof splitByKey>) => splitByKey(...input).map(({ text, marked }) => marked ? `[${text}]` : text).join('')

it.each([
  ['only the first hit', marked('学区好，学区近', '学区'), '[学区]好，学区近'],
  ['every hit, in any letter case', marked('Loft loft LOFT', 'loft', true), '[Loft] [loft] [LOFT]'],
  ['characters with a meaning in regular expressions', marked('三室(南) 三室(南)', '(南)', true), '三室[(南)] 三室[(南)]'],
  ['several words, in the order of the text', marked('孩子上学看学区', ['学区', '孩子'], true), '[孩子]上学看[学区]'],
  ['no word inside another marked word', marked('云栖实验小学', ['实验小学', '小学'], true), '云栖[实验小学]'],
  ['nothing for an empty search', marked('学区', ''), '学区'],
])('marks %s', (_, text, expected) => expect(text).toBe(expected))

const sentence = '零一二三四五六七八九'.repeat(4)

it.each([
  ['in the middle', sentence.replace(/^(.{20})../, '$1学区'), `...${sentence.slice(12, 20)}学区${sentence.slice(22, 30)}...`],
  ['near the end', `${sentence.slice(0, 20)}学区近`, `...${sentence.slice(12, 20)}学区近`],
  ['at the beginning', `学区${sentence}`, `学区${sentence.slice(0, 16)}...`],
  ['in another letter case', `${sentence}VR`, `...${sentence.slice(-8)}VR`, 'vr'],
  ['that is missing', sentence, `${sentence.slice(0, 18)}...`],
])('cuts a sentence around a hit %s', (_, text, expected, key = '学区') => expect(excerpt(text, key)).toBe(expected))
