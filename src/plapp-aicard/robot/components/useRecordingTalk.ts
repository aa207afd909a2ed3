import type { Prompt } from '@/api/agent'
import type { ChatRecord, RecordingQuestion } from '@/api/robot'
import type { ChatEntry } from '@/work/assistant/talk'
import { computed, reactive, ref, shallowRef } from 'vue'
import { aiChat, aiChatGet, chatList, chatUp } from '@/api/robot'
import { toast, withLoading } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'
import { toTime } from '@/utils/date'
import { basicPrompt } from '@/utils/labels/customer'
import { awaitAnswer, canSend, createEntry, judge } from '@/work/assistant/talk'
import { reportQuestion, useTyping } from './typeOut'

/** One chip for the many questions about a customer's circumstances. */
const BASICS = '客户基本情况'

/** Questions about the customer of one recording. */
export function useRecordingTalk(audioId: string) {
  const since = Date.now()
  const prompts = ref<Prompt[]>([])
  const entries = ref<ChatEntry[]>([])
  const past = shallowRef<ChatEntry[]>([])
  const sending = ref(false)
  /** By the key of an answer: its record on the server, and the question that the user had asked. */
  const records = new Map<number, ChatRecord>()
  const questions = new Map<number, RecordingQuestion>()
  const typeOut = useTyping()

  const isBasic = ({ alias }: Prompt) => basicPrompt.includes(alias)
  const otherChips = computed(() => prompts.value.filter(prompt => !isBasic(prompt)).map(({ alias }) => alias))

  function entryOf(record: ChatRecord): ChatEntry {
    const { direct, content, time, chatRecordId, up } = record
    const made = createEntry({
      kind: direct === 1 ? 'mine' : 'answer',
      text: content,
      time: toTime(time),
      contextId: String(chatRecordId),
      feedback: up,
    })
    records.set(made.key, record)
    return made
  }

  async function open() {
    await withLoading(async () => {
      const [words, list] = await Promise.allSettled([aiChatGet(), chatList({ audioId })])
      if (words.status === 'fulfilled')
        prompts.value = words.value?.promptWords?.map(({ promptId, alias }) => ({ promptId: String(promptId), alias, category: '' })) ?? []
      if (list.status === 'fulfilled')
        past.value = list.value?.filter(({ time }) => toTime(time) < since).map(entryOf) ?? []
    }, { title: '正在加载', mask: true })
    entries.value = [createEntry({ kind: 'greeting', text: '欢迎回来！想要快速掌握客户信息，试试问我吧~', prompts: prompts.value })]
  }

  async function send(question: RecordingQuestion): Promise<ChatEntry | undefined> {
    reportQuestion()
    const answer = await awaitAnswer(talk, aiChat(question).then(list => entryOf({ ...list.at(-1)!, direct: 0, up: 0 })))
    if (answer) {
      questions.set(answer.key, question)
      typeOut(talk, answer)
    }
    return answer
  }

  function ask(question: string | Prompt): boolean {
    if (!canSend(talk))
      return false
    const { promptId, alias: prompt } = typeof question === 'string' ? { promptId: '', alias: question.trim() } : question
    if (!prompt) {
      toast('请输入内容')
      return false
    }
    delete entries.value[0]?.prompts
    entries.value.push(createEntry({ kind: 'mine', text: prompt }))
    send({ audioId, promptId, prompt, content: '' })
    return true
  }

  /** Asks the same question again, and removes the old answer once the new answer has arrived. */
  async function again(old: ChatEntry) {
    const question = questions.get(old.key)
    if (question && canSend(talk) && await send({ ...question, content: question.prompt, chatRecordId: old.contextId }))
      entries.value = entries.value.filter(({ key }) => key !== old.key)
  }

  function choose(chip: string) {
    if (chip !== BASICS)
      return ask(prompts.value.find(({ alias }) => alias === chip)!)
    if (!canSend(talk))
      return
    delete entries.value[0]?.prompts
    entries.value.push(createEntry({ kind: 'mine', text: BASICS }), createEntry({ kind: 'guide', prompts: prompts.value.filter(isBasic) }))
  }

  const talk = reactive({
    agent: { name: 'AI助理' },
    foldsTools: true,
    failed: false,
    entries,
    past,
    sending,
    /** After the first question, these chips replace the suggestions. */
    chips: computed(() => entries.value.length > 1 ? [BASICS, ...otherChips.value] : []),
    open: () => open().catch(error => logFailure('assistant', error)),
    ask,
    again,
    choose,
    judge: (answer: ChatEntry, verdict: 1 | -1, desc = '') => judge(answer, verdict, up => chatUp({ ...records.get(answer.key)!, up, desc })),
  })
  return talk
}
