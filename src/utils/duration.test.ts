import { expect, it } from 'vitest'
import { durationFormData, formatDuration, msFormMin, secondFormMin } from './duration'

const hour = 3600000

it.each([
  ['padded', '01小时02分05秒', '', '05秒', '25小时00分00秒'],
  ['slot', '1小时02分05秒', '00分00秒', '00分05秒', '25小时00分00秒'],
  ['plain', '1小时2分5秒', '0秒', '5秒', '25小时0分0秒'],
  ['minutes', '1小时2分钟5秒', '0秒', '5秒', '25小时0秒'],
  ['hourMinute', '1小时2分', '0小时0分', '0小时0分', '25小时0分'],
  ['clock', '01:02:05', '00:00:00', '00:00:05', '25:00:00'],
] as const)('writes a length in the style "%s"', (style, ...expected) => {
  expect([3725999, 'none', 5000, 25 * hour].map(ms => formatDuration(ms, style))).toEqual(expected)
})

const formats = { durationFormData, msFormMin, secondFormMin }
it.each([
  ['durationFormData', 0, ''],
  ['durationFormData', 1000, '00:00:01'],
  ['durationFormData', 59999, '00:00:59'],
  ['durationFormData', 3723000, '01:02:03'],
  ['durationFormData', 100 * 3600000, '100:00:00'],
  ['durationFormData', '3600000', ''],
  ['msFormMin', 0, '0秒'],
  ['msFormMin', '65', '1分5秒'],
  ['msFormMin', 3600, '1小时0分0秒'],
  ['secondFormMin', 0, '00:00'],
  ['secondFormMin', 59.5, '01:00'],
  ['secondFormMin', '6005', '100:05'],
] as const)('%s of %s is "%s"', (format, duration, text) => {
  expect((formats[format] as (duration: unknown) => string)(duration)).toBe(text)
})
