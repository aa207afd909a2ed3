import type { VisitGroup } from '@/components/visit/visitGroups'
import { reactive } from 'vue'
import { bindVisitApi } from '@/api/binding'
import { succeeded } from '@/api/endpoint'
import { audioBindGroupApi } from '@/api/visit'
import { confirm } from '@/components/popup/confirm'
import { useAnalysisChoice } from '@/components/visit/useAnalysisChoice'
import { toast, withLoading } from '@/kit/feedback'

interface Recording { id: string, userList?: unknown[] }

/** The way from the ticked visits to a binding: what is bound already is shown first, then the models of the new analysis. */
export function useBinding({ id: audioId, userList = [] }: Recording, visitIds: () => string[], end: (bound: boolean) => void) {
  const rebind = userList.length > 0
  const group = reactive({ visible: false, groups: [] as VisitGroup[] })
  const analysis = useAnalysisChoice()

  async function bind(modelIds?: string[]) {
    const sent = withLoading(bindVisitApi({ visitIds: visitIds(), audioId, modelIds, rebind }), { mask: true })
    const done = await sent.then(() => true, () => false)
    if (!done)
      return
    end(true)
    toast({ title: '操作成功', icon: 'success' })
  }

  const chooseModels = () => analysis.open(visitIds())

  async function showGroups() {
    const reply = await withLoading(audioBindGroupApi([audioId]), { mask: true })
    if (!succeeded(reply))
      return
    const text = '该条录音已经绑定了来访单，系统将自动判断为同时接待'
    group.groups = (reply.data ?? []).map(({ customerInfoVOList }) => ({ text, cardInfos: customerInfoVOList ?? [] }))
    if (group.groups.length)
      group.visible = true
    else
      await chooseModels()
  }

  async function start() {
    if (!visitIds().length)
      return toast('请选择')
    if (visitIds().length === 1)
      return chooseModels()
    if (rebind)
      return showGroups()
    if (await confirm({ title: '绑定同一条录音的来访单将自动判断为同时接待，是否确认绑定?', confirmText: '确定' }))
      await bind()
    else
      end(false)
  }

  return { group, analysis, start, chooseModels, bind }
}
