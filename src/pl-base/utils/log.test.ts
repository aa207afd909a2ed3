import { expect, it } from 'vitest'
import { masked } from './log'

it('keeps Wi-Fi passwords out of the log, also those inside a text', () => {
  const wifiList = [{ name: 'Hall', password: 'key-in-the-air' }]
  const logged = masked({ data: { deviceNo: 'F1', personalConfig: JSON.stringify({ wifiList }), projectConfig: '', wifiList } })
  expect(logged).toEqual({ data: { deviceNo: 'F1', personalConfig: '***', projectConfig: '', wifiList: [{ name: 'Hall', password: '***' }] } })
})

it('keeps SMS codes out of the log, but not the code of an answer', () => {
  expect(masked([{ token: 't1', code: '123456' }, { code: '403' }])).toEqual([{ token: '***', code: '***' }, { code: '403' }])
})
