import type { TodoTarget } from '@/components/customer/openTodo'

interface EventKind {
  art: 'writing' | 'success' | 'badge'
  title: string
  lines: readonly string[]
  confirmText: string
  /** True: the user can always ignore it; false: never. Undefined: `showIgnore` decides. */
  ignore?: boolean
  /** Records with the phone's microphone, which only one recording can use at a time. */
  records?: true
}

const meeting = { art: 'writing', title: '数智盘客会', lines: ['记录盘客过程，自动生成盘客档案，事后有效追踪'], records: true } as const

type EventType = 'research-customer' | 'continue-reception' | 'summary-finish' | 'fill-form' | 'bind-audio'

/** What a customer's page asks the user to do. */
export const eventKinds: Record<EventType, EventKind> = {
  'research-customer': { ...meeting, confirmText: '立即语音盘客' },
  'continue-reception': { ...meeting, confirmText: '继续语音盘客' },
  'summary-finish': { art: 'success', title: '数智盘客', lines: ['盘客总结已生成，点击查看'], confirmText: '查看盘客总结', ignore: false },
  'fill-form': { art: 'writing', title: '客户来访案场，需完善盘客表', lines: ['该客户到访项目触发的盘客收集表需要完善', '为避免影响盘客，请及时完善'], confirmText: '填写盘客表', ignore: true },
  'bind-audio': { art: 'badge', title: '客户来访案场，需绑定录音', lines: ['该客户到访项目需绑定录音进行分析', '请及时完成录音绑定操作'], confirmText: '绑定录音', ignore: true },
}

export interface CustomerEvent {
  type: EventType
  target: TodoTarget
  todoId?: string
  showIgnore?: boolean
}
