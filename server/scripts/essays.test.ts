import { Buffer } from 'node:buffer'
import { afterEach, expect, it, vi } from 'vitest'
import { editContributeApi, essayCommitApi, essayCommitInfoApi, essayRecordApi, getContributeApi, getEssayDetailApi, getEssayListApi, getMyEssayListApi } from '@/api/essay'
import { asUser } from '../core/asUser'
import { uploads } from '../core/files'

const everything = { page: 1, size: 50, modelId: null, dimensionId: null, speechId: null, studyStatus: null }
const MINUTE = 60000

afterEach(() => void vi.restoreAllMocks())

function wait(ms: number) {
  const later = Date.now() + ms
  vi.spyOn(Date, 'now').mockReturnValue(later)
}

it('rejects a very short essay, accepts a longer one, and lets colleagues study it', async () => {
  const [chen, colleague] = [await asUser('13600002085'), await asUser('13600002102')]
  const before = await chen(getContributeApi)
  const speeches = await chen(essayCommitInfoApi)
  const commit = (text: string) => {
    const essayCollectCommitInfos = speeches.map((speech, at) => ({ ...speech, essayList: at ? ['', ' '] : [text] }))
    return chen(essayCommitApi, { essayCollectCommitInfos })
  }
  const newest = async () => (await chen(getMyEssayListApi, { ...everything, status: null })).content![0]!

  await expect(commit(' ')).rejects.toMatchObject({ msg: '请先填写范文' })
  await commit('您是第一次来吗？')
  const refused = await newest()
  expect(refused).toMatchObject({ status: 0, speechName: speeches[0]!.speechName })
  wait(2 * MINUTE)
  expect(await newest()).toMatchObject({ status: 2 })
  await expect(chen(editContributeApi, { essayId: refused.essayId, essay: '再改一次' })).rejects.toMatchObject({ data: null })

  await commit('您是第一次来江湾吗？来过的话，我直接带您看您关心的那几栋。')
  const { essayId } = await newest()
  const lessons = async () => (await colleague(getEssayListApi, { ...everything, studyStatus: 0 })).content!.map(({ essayId }) => essayId)
  expect(await lessons()).not.toContain(essayId)
  wait(2 * MINUTE)
  expect(await lessons()).toContain(essayId)
  expect(await chen(getContributeApi)).toEqual({ contributedNum: before.contributedNum + 2, acceptedNum: before.acceptedNum + 1 })

  const study = (fileId: string) => colleague(essayRecordApi, { essayId, fileId, fileSize: '', duration: 7 })
  await expect(study('nothing')).rejects.toMatchObject({ msg: '没有收到录音' })
  uploads.set('take', { type: 'audio/webm', body: Buffer.from('sound') })
  await study('take')
  expect(await colleague(getEssayDetailApi, { essayId })).toMatchObject({
    studyUserList: [{ userId: '102' }],
    essayRecordList: [{ fileId: { url: '/files/uploads/take' } }],
  })
  expect(await lessons()).not.toContain(essayId)
  expect((await chen(getEssayDetailApi, { essayId })).essayRecordList).toEqual([])
})

it('stores an essay of the greatest length whole, also with emoji', async () => {
  const [me, essay] = [await asUser('13600002102'), '👍'.repeat(500)]
  const [speech] = await me(essayCommitInfoApi)
  await me(essayCommitApi, { essayCollectCommitInfos: [{ ...speech!, essayList: [essay] }] })
  expect((await me(getMyEssayListApi, { ...everything, status: null })).content![0]).toMatchObject({ essay })
})
