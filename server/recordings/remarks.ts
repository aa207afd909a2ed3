import type { Recording } from './recordings'
import type { RemarkThread } from '@/api/recording'
import { DAY } from '@/utils/date'
import { isShort, recordings } from './recordings'
import '../visits/visits'

export interface RemarkFact { userId: string, createTime: number, toUserIds: string[], text: string }

/** A talk between colleagues about a recording, or about one sentence of it. */
export interface ThreadFact extends Omit<RemarkThread, 'userInfo'> { audioId: string, remarks: RemarkFact[] }

const talks: { words?: string, said: [userId: string, text: string, toUserIds?: string[]][] }[] = [
  { said: [['104', '整体节奏很好，先问需求再讲产品。下次可以早一点带客户去样板间。'], ['108', '可以放进新人培训的案例里。', ['104']]] },
  { words: '今年刚划进学区', said: [['104', '这里把文件拿出来讲，客户马上就放心了，值得大家学习。'], ['101', '谢谢，文件我都放在接待夹里。', ['104']]] },
  { words: '肯定会涨', said: [['104', '不能承诺涨幅，这句以后改成讲配套和供应量。', ['101']]] },
]

let nextThread = 7100

function talksAbout({ id: audioId, startTime: recordedAt, transcriptList }: Recording): ThreadFact[] {
  return talks.flatMap(({ words, said }) => {
    const sentence = transcriptList.find(({ text }) => words && text.includes(words))
    if (words && !sentence)
      return []
    const { text = '', beginTime: startTime = 0, endTime = 0 } = sentence ?? {}
    const remarks = said.map(([userId, text, toUserIds = []], at) => {
      const createTime = Math.min(recordedAt + DAY / 4 + at * 1900000, Date.now())
      return { userId, text, toUserIds, createTime }
    })
    return {
      commentaryId: String(++nextThread),
      audioId,
      type: sentence ? 2 : 1,
      text,
      startTime,
      endTime,
      remarks,
    }
  })
}

/** In the demo, one recording in ten has remarks. */
export const threads: ThreadFact[] = recordings
  .filter(({ id }) => Number(id) % 10 === 0)
  .filter(recording => recording.transcriptList.length && !isShort(recording) && recording.duration < DAY / 24)
  .flatMap(talksAbout)

export const threadsOf = (audioId: string) => threads.filter(thread => thread.audioId === audioId)

export function remarkCount(audioId: string, beginTime: number) {
  return threads
    .filter(thread => thread.audioId === audioId && thread.type === 2 && thread.startTime === beginTime)
    .reduce((sum, { remarks }) => sum + remarks.length, 0)
}
