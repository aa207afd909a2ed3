import type { VisitGroup } from '@/components/visit/visitGroups'
import { reactive } from 'vue'
import { bindVisitApi } from '@/api/binding'
import { succeeded } from '@/api/endpoint'
import { audioBindGroupApi } from '@/api/visit'
import { confirm } from '@/components/popup/confirm'
import { useAnalysisChoice } from '@/components/visit/useAnalysisChoice'
import { toast, withLoading } from '@/kit/feedback'
import { mergeLists } from '@/utils/ownChanges'

interface Recording { id: string, userList?: unknown[] }

/**
 * Binds a recording to the ticked visits. Several visits count as received together, which the user confirms first. Then the user chooses the models of the new analysis, except when an unbound recording gets several visits.
 * If colleagues have changed the bindings since the list was read, their changes are kept.
 */
export function useBinding({ id: audioId, userList = [] }: Recording, ticked: () => string[], end: (bound: boolean) => void) {
  const isBound = userList.length > 0
  const former = ticked()
  let current = former
  const visitIds = () => mergeLists(former, ticked(), current)
  const group = reactive({ visible: false, groups: [] as VisitGroup[] })
  const analysis = useAnalysisChoice()

  async function bind(modelIds?: string[]) {
    const binding = { visitIds: visitIds(), audioId, modelIds, rebind: isBound || current.length > 0 }
    const sent = withLoading(bindVisitApi(binding), { mask: true })
    const done = await sent.then(() => true, () => false)
    if (!done)
      return
    end(true)
    toast({ title: '操作成功', icon: 'success' })
  }

  const chooseModels = () => analysis.open(visitIds())

  async function start() {
    if (!ticked().length)
      return toast('请选择')
    const reply = await withLoading(audioBindGroupApi([audioId]), { mask: true })
    if (!succeeded(reply))
      return
    const text = '该条录音已经绑定了来访单，系统将自动判断为同时接待'
    group.groups = (reply.data ?? []).map(({ customerInfoVOList }) => ({ text, cardInfos: customerInfoVOList ?? [] }))
    const named = group.groups.flatMap(({ cardInfos }) => cardInfos.map(({ visitId }) => visitId))
    current = named.length ? named : former
    if (visitIds().length === 1)
      return chooseModels()
    if (group.groups.length)
      group.visible = true
    else if (isBound)
      await chooseModels()
    else if (await confirm({ title: '绑定同一条录音的来访单将自动判断为同时接待，是否确认绑定?', confirmText: '确定', maskClick: false }))
      await bind()
    else
      end(false)
  }

  return { group, analysis, start, chooseModels, bind }
}
