import { it } from 'vitest'
import * as board from '@/api/board'
import { asUser } from './asUser'
it('x', async () => {
  const m = await asUser('13600002104')
  const day = (n: number) => new Date(Date.now() - n * 864e5 + 8 * 36e5).toISOString().slice(0, 10)
  const q = { startTime: `${day(29)} 00:00:00`, endTime: `${day(0)} 23:59:59`, teamIds: [] }
  const log = async (n: string, p: Promise<unknown>) => { const t = performance.now(); const r = await p; console.log(n, Math.round(performance.now() - t), JSON.stringify(r).slice(0, 900)) }
  await log('visit', m(board.visitStatistic, q))
  await log('audio', m(board.audioStat, q))
  for (const timeType of ['one_week', 'one_month', 'three_month', 'one_year'])
    await log('trans', m(board.transformStat, { visitType: 'first_second', timeType, teamIds: [], modelId: '' }))
  await log('sale', m(board.saleModelStatByUser, { ...q, modelId: '801', modelCategory: '1' }))
  await log('saleT', m(board.saleModelStatByTeam, { ...q, modelId: '801', modelCategory: '1' }))
  await log('saleE', m(board.saleModelStatByEstate, { ...q, modelId: '802', modelCategory: '2' }))
  await log('scene', m(board.sceneStatByUser, { ...q, sceneId: '7101', modelCategory: '1' }))
  await log('speech', m(board.speechRank, q))
  await log('tag', m(board.tagRank, { ...q, cusStatus: '31' }))
  for (let type = 1; type < 12; type++) await log(`team ${type}`, m(board.boardTeam, { ...q, type: String(type) }))
  await log('user', m(board.boardUser, { ...q, type: '8', teamId: '702' }))
})
