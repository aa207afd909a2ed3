import { expect, it } from 'vitest'
import { networkProblem } from './network'

const signs = '\'!@?._-#%^*~,:"><()'

it.each([
  { name: 'Sales-Hall_5G', password: '', problem: '' },
  { name: signs, password: signs, problem: '' },
  { name: 'a'.repeat(32), password: 'b'.repeat(64), problem: '' },
  { name: '', password: '', problem: '请输入' },
  { name: 'a'.repeat(33), password: '', problem: '名称' },
  { name: 'Sales Hall', password: '', problem: '名称' },
  { name: 'a/b', password: '', problem: '名称' },
  { name: 'hall', password: '1234567', problem: '密码' },
  { name: 'hall', password: 'b'.repeat(65), problem: '密码' },
  { name: 'hall', password: '1234 5678', problem: '密码' },
])('"$name" with "$password": $problem', ({ name, password, problem }) => {
  expect(networkProblem({ name, password }).slice(0, problem.length || undefined)).toBe(problem)
})
