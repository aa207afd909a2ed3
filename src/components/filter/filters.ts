export interface Choice { value: string | number | boolean, label: string }

export interface Filter {
  title: string
  kind: 'date' | 'choice' | 'people' | 'range'
  /** The text of the chip while nothing is chosen. Without it, the chip shows the first option, or the title. */
  label?: string
  /** The option with an empty value stands for "all". The options of tags come from the project. */
  options?: Choice[]
  multiple?: true
  /** The user may also choose all days. */
  all?: true
  /** The filter offers people from the user's own teams, not from the project's teams. */
  ownTeams?: true
  tags?: 'groups' | 'values'
  /** The unit of a range; without it, percent. */
  suffix?: string
  max?: number
  /** The filter has no chip. It is shown only in the list of all filters. */
  hidden?: true
}

type Options = [value: Choice['value'], label: string][]

function choice(title: string, options: Options, more: Partial<Filter> = {}): Filter {
  return {
    title,
    kind: 'choice',
    options: options.map(([value, label]) => ({ value, label })),
    ...more,
  }
}
const people = (title: string, label = `全部${title}`, more: Partial<Filter> = { multiple: true }): Filter => ({ title, kind: 'people', label, ...more })
const range = (title: string, more: Partial<Filter> = {}): Filter => ({ title, kind: 'range', ...more })

/** Every filter of the lists, by the field that it fills. */
export const filters = {
  date: { title: '日期筛选', kind: 'date' },
  dateAll: { title: '日期筛选', kind: 'date', all: true },

  intentLevelAi: choice('客户意向', [['', '全部意向'], ['A', 'A'], ['B', 'B'], ['C', 'C'], ['D', 'D'], ['E', 'E']]),
  cusStatus: choice('来访阶段', [['', '不限'], ['31', '首访'], ['32', '复访'], ['33', '三访'], ['34', '四访'], ['35', '五访及以上']], { label: '全部来访阶段' }),
  dealStatuses: choice('成交阶段', [['', '全部成交状态'], ['1', '认筹'], ['2', '认购'], ['3', '签约']], { label: '全部成交阶段' }),
  visitSpecial: choice('特殊来访', [['', '全部'], ['0', '正常来访'], ['1', '特殊来访']], { label: '全部来访' }),
  hasWarn: choice('风控预警', [['', '全部'], [false, '无预警'], [true, '有预警']], { label: '全部预警' }),
  hasAudio: choice('录音绑定', [['', '全部'], [true, '有录音'], [false, '无录音']], { label: '全部录音' }),
  warn: choice('预警状态', [['', '全部'], [1, '已触发'], [0, '未触发']]),
  status: choice('分析状态', [['', '全部'], ['2', '分析成功'], ['-1', '分析失败']], { label: '全部' }),
  hasValid: choice('录音状态', [['', '全部录音状态'], ['1', '有效录音'], ['0', '无效录音']]),
  audioStatus: choice('处理阶段', [['', '全部处理阶段'], ['0', '待转写'], ['1', '文本转取中'], ['2', '文本转写成功'], ['5', '文本转取失败']]),
  visitGroup: choice('是否为来访组录音', [['', '全部'], ['1', '是'], ['0', '否']]),
  pkStatus: choice('全部状态', [['', '全部'], [1, '已完善'], [0, '未完善']], { label: '全部状态' }),
  dizevStatus: choice('全部状态', [['', '全部'], ['1', '已完善'], ['0', '未完善'], ['-1', '无需完善']], { label: '全部状态', multiple: true }),
  pkHasSpecialStatus: choice('全部状态', [['', '全部'], [1, '已完善'], [0, '未完善'], [-1, '无需完善']], { label: '全部状态' }),
  portraitTypeIds: choice('标签组', [['', '全部标签组']], { multiple: true, tags: 'groups' }),
  portraitValueIds: choice('标签点', [['', '全部标签点']], { multiple: true, tags: 'values' }),

  userList: people('录音所属销售', '全部销售顾问', { multiple: true, ownTeams: true }),
  ownerConsultantIds: people('归属销售', '全部归属销售', {}),
  majorUserIds: people('主销'),
  minorUserIds: people('辅销'),
  masterList: people('主销'),
  deputyList: people('辅销'),
  allUserIds: people('成员'),
  dizevAllUserIds: people('销售顾问'),
  userIds: people('销售顾问'),

  compRate: range('执行率', { hidden: true }),
  demandRate: range('挖需率'),
  interactionRate: range('互动率'),
  serviceScore: range('服务分', { suffix: '分' }),
  visitTimer: range('接待时长', { suffix: '分钟', max: 1000 }),
} satisfies Record<string, Filter>

export type FilterKey = keyof typeof filters
export const filterOf = (key: FilterKey): Filter => filters[key]
