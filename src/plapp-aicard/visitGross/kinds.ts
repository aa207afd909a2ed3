/** How the page shows a figure. The cockpit card passes the type of the figure. */
export interface FigureKind {
  title: string
  /** The label of the figure below a team's name. Without it, the figure is not shown. */
  teamLabel?: string
  columns: [third: string, fourth: string]
  /** The page that opens from a consultant's figure. */
  page: string
  /** A rise is bad. */
  reversed?: true
  /** The fourth column shows a share instead of a change. */
  share?: true
  /** The fourth column shows a second number, which opens the list with this type. */
  secondType?: string
}

const [visitList, archives, voiceList] = ['/plapp-aicard/aiCard/visitList', '/plapp-aicard/aiCard/archivesList', '/plapp-aicard/resouce/voiceList']
const visits: Omit<FigureKind, 'title'> = { teamLabel: '接访数', columns: ['接访数', '环比'], page: visitList }

const kinds: Record<string, FigureKind> = {
  2: { title: '首访总量', ...visits },
  3: { title: '复访总量', ...visits },
  4: { title: '多次来访', ...visits },
  5: { title: '特殊来访', ...visits, reversed: true },
  6: { title: '来访客户', ...visits, page: archives },
  7: { title: '来访总量', ...visits, columns: ['录音总量', '环比'] },
  8: { title: '仅主销/有辅销', columns: ['仅主销', '有辅销'], page: visitList, secondType: '11' },
  9: { title: '录音总量', teamLabel: '录音数', columns: ['接访数', '绑定占比'], page: voiceList, share: true },
  10: { title: '录音异常', teamLabel: '录音数', columns: ['录音异常', '占比'], page: voiceList, share: true },
}

export const kindOf = (type = ''): FigureKind => kinds[type] ?? { title: '来访总量', ...visits }
