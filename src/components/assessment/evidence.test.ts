import { expect, it } from 'vitest'
import { recordingsWith } from './evidence'

const hit = (speechName: string, beginTime: number, speechId = '1') => ({ beginTime, speechList: [{ speechName, speechId }] })
const recordings = [
  { audioId: 'a', hitItemList: [hit('学区', 0), hit('地铁', 9000), hit('学区', 5000)] },
  { audioId: 'b', hitItemList: [hit('价格', 100, '')] },
  { audioId: 'c', hitItemList: [hit('地铁', 300)] },
]

it('lists each recording once, and starts at the first hit with a known time', () => {
  expect(recordingsWith(['学区', '地铁'], recordings)).toEqual({ ids: ['a', 'c'], startTime: 5000 })
  expect(recordingsWith(['价格', '绿化'], recordings)).toEqual({ ids: [], startTime: undefined })
})
