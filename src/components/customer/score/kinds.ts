interface ScoreKind {
  label: string
  /** The figure on which the score is based: `note` for the card, `detail` for the explanation. */
  note: (figure: number | string) => string
  detail: (figure: number | string) => string
  title: string
}

/** The parts of a service score, by `scoringType`. */
export const scoreKinds: Record<number, ScoreKind> = {
  1: { label: '销讲', title: '销讲评分', note: rate => `（执行率：${rate}%）`, detail: rate => `销讲执行率：${rate}%` },
  2: { label: '挖需', title: '挖需评分', note: rate => `（执行率：${rate}%）`, detail: rate => `挖需执行率：${rate}%` },
  3: { label: '时长', title: '接待时长评分', note: minutes => `（接待时长：${minutes}分钟）`, detail: minutes => `接待时长：${minutes}分钟` },
  4: { label: '互动', title: '互动评分', note: share => `（客户互动：${share}%）`, detail: share => `客户说话占比：${share}%` },
  5: { label: '标签beta', title: '客户标签获取评分', note: count => `（客户标签：${count}）`, detail: count => `提取标签：${count} 个` },
}

/** -1 means that there is no score. */
export const formatScore = (score?: number) => score == null || score === -1 ? '无评分' : String(score)
