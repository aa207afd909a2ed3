import { expect, it } from 'vitest'
import { networkProblem } from './network'

const signs = '\'!@?._-#%^*~,:"><()'

it.each([
  ['no password', 'Sales-Hall_5G', '', ''],
  ['every allowed sign', signs, signs, ''],
  ['the longest name and password', 'a'.repeat(32), 'b'.repeat(64), ''],
  ['no name', '', '', '请输入'],
  ['too long a name', 'a'.repeat(33), '', '名称'],
  ['a blank in its name', 'Sales Hall', '', '名称'],
  ['a slash in its name', 'a/b', '', '名称'],
  ['too short a password', 'hall', '1234567', '密码'],
  ['too long a password', 'hall', 'b'.repeat(65), '密码'],
  ['a blank in its password', 'hall', '1234 5678', '密码'],
])('checks a network with %s', (_, name, password, problem) => {
  expect(networkProblem({ name, password }).slice(0, problem.length || undefined)).toBe(problem)
})
