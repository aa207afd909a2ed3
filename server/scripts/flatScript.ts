import type { Outline, SentenceDraft } from './scriptCentre'

/** What to say about each flat of the second phase: three towers with 25 storeys of four flats. */
const towers = ['1号楼', '2号楼', '3号楼']
const zones: [name: string, from: number, to: number, view: string][] = [
  ['低区', 2, 9, '推窗就是中央花园，老人孩子下楼方便'],
  ['中区', 10, 18, '越过树梢看得到江面，安静又不压抑'],
  ['高区', 19, 26, '江景一整面，晚上看得到对岸的灯'],
]
const flats: { no: string, area: number, rooms: string, light: string, spoken: number }[] = [
  { no: '01', area: 128, rooms: '四房', light: '东边套，三面采光', spoken: 12 },
  { no: '02', area: 108, rooms: '三房', light: '南北通透', spoken: 10 },
  { no: '03', area: 108, rooms: '三房', light: '南北通透，离电梯最近', spoken: 20 },
  { no: '04', area: 128, rooms: '四房', light: '西边套，客厅带转角窗', spoken: 22 },
]
const authors = ['101', '102', '103', '105', '106']

/** The price rises with the storeys; the loan runs thirty years. */
function sayings(floor: number, view: string): SentenceDraft[] {
  return flats.map(({ no, area, rooms, light, spoken }, at) => {
    const total = Math.round(area * (3.1 + floor * 0.008))
    const down = Math.ceil(total * 0.2)
    const monthly = Math.round((total - down) * 0.042) / 10
    return {
      text: `${floor}${no}室，${area}㎡${rooms}，${light}。${view}。总价约${total}万，首付${down}万，月供${monthly}万上下。`,
      spoken,
      by: authors[(floor + at) % authors.length],
      isKey: floor === 12,
      tags: floor === 12 ? [2] : at === floor % 4 ? [1] : [],
    }
  })
}

export const flatScript: Outline = towers.map(tower => [tower, [], zones.map(([name, from, to, view]) => [
  `${tower}${name}（${from}–${to}层）`,
  Array.from({ length: to - from + 1 }, (_, at) => sayings(from + at, view)).flat(),
])])
