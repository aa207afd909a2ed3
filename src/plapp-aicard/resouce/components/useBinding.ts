import type { GroupInfo } from '@/components/visits/VisitGroups.vue'
import { reactive } from 'vue'
import { audioBindGroupApi, bindVisitApi, visitDetailInfo } from '@/api/binding'
import { confirm } from '@/components/popup/confirm'
import { toast, withLoading } from '@/kit/feedback'

interface Recording { id: string, userList: unknown[] }

/** The way from the ticked visits to a binding: what is bound already is shown first, then the models of the new analysis. */
export function useBinding({ id: audioId, userList }: Recording, visitIds: () => string[], end: (bound: boolean) => void) {
  const rebind = userList.length > 0

  const group = reactive({ visible: false, groupInfo: { title: '绑定录音', list: [] } as GroupInfo })
  const analysis = reactive({ visible: false, values: [] as string[], groupInfo: { title: '选择模型并重新分析', list: [] } as GroupInfo })

  async function bind(modelIds?: string[]) {
    const done = await withLoading(bindVisitApi({ visitIds: visitIds(), audioId, modelIds, rebind }), { mask: true }).then(() => true, () => false)
    if (!done)
      return
    end(true)
    toast({ title: '操作成功', icon: 'success' })
  }

  async function chooseModels() {
    const details = await withLoading(visitDetailInfo(visitIds()), { mask: true }).catch(() => [])
    analysis.values = details.flatMap(({ analyzeModels }) => analyzeModels.map(({ modelId }) => modelId))
    analysis.groupInfo.list = [{ text: '请选择模型并进行重新分析来访单', cardInfos: details.map(({ customerInfoVO }) => customerInfoVO) }]
    analysis.visible = true
  }

  async function showGroups() {
    const groups = await withLoading(audioBindGroupApi([audioId]), { mask: true }).catch(() => undefined)
    if (!groups)
      return
    group.groupInfo.list = groups.map(({ customerInfoVOList }) => ({ text: '该条录音已经绑定了来访单，系统将自动判断为同时接待', cardInfos: customerInfoVOList }))
    if (groups.length)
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
