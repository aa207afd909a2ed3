import type { Call, Endpoint } from './endpoint'
import { expect, it } from 'vitest'
import { getRefusalReason, service, setSender } from './endpoint'

const { get, put } = service('/app')

it.each<[what: string, endpoint: Endpoint, input: object, url: string, sent: object]>([
  ['in the path and among the parameters', get('/group/{id}'), { id: '7', size: 10 }, '/app/group/7', { id: '7', size: 10 }],
  ['only in the path', put('/badge/{id}/fail?type={type}', { pathValuesOnce: true }), { id: '7', type: 1, note: '' }, '/app/badge/7/fail?type=1', { note: '' }],
  ['encoded', get('/cache/{key}', { pathValuesOnce: true }), { key: 'a/b?c=学区' }, '/app/cache/a%2Fb%3Fc%3D%E5%AD%A6%E5%8C%BA', {}],
])('sends values %s', async (_, endpoint, input, url, sent) => {
  let call: Call | undefined
  setSender(async (made) => {
    call = made
    return { code: 0, data: null }
  })
  await endpoint(input)
  expect(call).toMatchObject({ url, input: sent })
  expect(Object.keys(call!.input as object)).toEqual(Object.keys(sent))
})

it.each([
  ['what was refused', { code: '403', msg: '没有权限' }, '没有权限'],
  ['a broken server', { code: '502', msg: 'Bad Gateway' }, ''],
  ['a lost network', { code: '-98', msg: '网络开小差' }, ''],
  ['a fault of our own', new TypeError('no list'), ''],
])('returns the reason for %s: $2', (_, error, reason) => expect(getRefusalReason(error)).toBe(reason))
