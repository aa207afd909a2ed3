import type { Me } from '../../account/sessions'
import type { Recording } from '../../recordings/recordings'
import type { ChatRecord, RecordingQuestion } from '@/api/robot'
import { chatFeedbackApi } from '@/api/customerChat'
import { aiChat, aiChatGet, chatList, chatUp, reportChat } from '@/api/robot'
import { DAY, startOfDay } from '@/utils/date'
import { sleep } from '@/utils/pace'
import { isManager } from '../../account/people'
import { teamsOf } from '../../account/teams'
import { percent } from '../../analytics/measures'
import { answer, newId, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { recordingFor } from '../../recordings/answers/audio'
import { visits } from '../../visits/visits'
import { answerFromRecording, answersOf, chatAbout, promptWords } from '../robotChats'

const THINKING_MS = 1200

function createChatRecord(direct: 0 | 1, content: string, promptId = ''): ChatRecord {
  return { chatRecordId: newId(), direct, content, time: formatTimestamp(Date.now()), promptId, ...direct === 0 && { up: 0 } }
}

answer(aiChatGet, () => ({ promptWords }))
answer(chatList, ({ audioId }, me) => chatAbout(recordingFor(me, audioId).id, me.userId))

type Question = Pick<RecordingQuestion, 'prompt' | 'promptId' | 'chatRecordId'>

/** Saves the question and its answer. A second answer to the same question replaces the first. */
export async function replyIn(chat: ChatRecord[], recording: Recording | undefined, input: Question): Promise<ChatRecord[]> {
  const { prompt, promptId, chatRecordId } = input
  const question = prompt.trim() || refuse('请输入问题')
  await sleep(THINKING_MS)
  const reply = createChatRecord(0, recording ? answerFromRecording(recording, question) : '还没有这位客户的录音', promptId)
  const old = chat.findIndex(({ chatRecordId: id }) => id === chatRecordId)
  if (old < 0)
    chat.push(createChatRecord(1, question, promptId), reply)
  else
    chat[old] = reply
  return [reply]
}
answer(aiChat, ({ audioId, ...question }, me) => {
  const recording = recordingFor(me, audioId)
  return replyIn(chatAbout(audioId, me.userId), recording, question)
})

function rateAnswer({ chatRecordId, up }: Pick<ChatRecord, 'chatRecordId' | 'up'>, { userId }: Me): null {
  const ratedAnswer = answersOf(userId).find(record => record.chatRecordId === chatRecordId && record.direct === 0) ?? refuse('该回答不存在')
  ratedAnswer.up = up
  return null
}
answer(chatUp, rateAnswer)
answer(chatFeedbackApi, rateAnswer)

const DAYS = 30

/** For each team, how many of its visits were recorded. The best team comes first. */
function badgeUse({ estateId }: Me) {
  const recent = visits.filter(visit => visit.estateId === estateId && visit.startTime >= startOfDay() - DAYS * DAY)
  return teamsOf(estateId).map(({ teamName, userInfoList }) => {
    const received = recent.filter(({ userId }) => userInfoList.some(user => user.userId === userId))
    const recorded = received.filter(({ recordingIds }) => recordingIds.length).length
    return { teamName, received: received.length, recorded, rate: percent(recorded, received.length) }
  }).sort((a, b) => b.rate - a.rate)
}

answer(reportChat, async ({ messages }, me) => {
  if (!messages.trim())
    refuse('请输入问题')
  await sleep(THINKING_MS)
  if (!isManager(me))
    return '您没有查看团队数据的权限，可以请项目经理查看。'
  const teams = badgeUse(me)
  if (!teams.length || !/工牌|团队|录音|使用/.test(messages))
    return '我只了解各团队使用工牌的情况，换个问题试试。'
  const lines = teams.map(({ teamName, received, recorded, rate }) => `${teamName}：接待 ${received} 组，录音 ${recorded} 组，使用率 ${rate}%`)
  return `最近 ${DAYS} 天工牌使用最好的是${teams[0]!.teamName}。\n${lines.join('\n')}`
})
