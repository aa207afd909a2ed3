import type { Endpoint } from '@/api/endpoint'
import { expect, it } from 'vitest'
import { answeredEndpoints } from './http'
import '../index'

const tables = import.meta.glob<Record<string, unknown>>(['../../src/api/*.ts', '!**/*.test.ts'], { eager: true })
const isEndpoint = (value: unknown): value is Endpoint => typeof value === 'function' && 'path' in value

/** Two endpoints in `src/api` can have the same address: then one answer serves both. */
const addressOf = ({ method, path }: Endpoint) => `${method} ${path}`

it('answers every endpoint of the contract', () => {
  const endpoints = Object.values(tables).flatMap(Object.values).filter(isEndpoint).map(addressOf)
  const answered = answeredEndpoints().map(addressOf)
  expect(endpoints).not.toEqual([])
  expect(endpoints.filter(address => !answered.includes(address))).toEqual([])
})
