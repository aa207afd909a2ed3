import { expect, it } from 'vitest'
import { readJson } from './readJson'

it('drops null values, so that defaults apply', () => {
  expect(readJson('{"footer":[{"text":"前往","action":null,"target":{"url":"/pages/more/index","p":null}}],"ext":null}'))
    .toStrictEqual({ footer: [{ text: '前往', target: { url: '/pages/more/index' } }] })
})
