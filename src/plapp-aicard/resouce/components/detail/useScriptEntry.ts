import type { ScriptCut } from './scriptCut'
import type { ScriptTitle } from '@/api/rhetoric'
import { computed, reactive, ref } from 'vue'
import { standardRhetoricAddContext, standardRhetoricContextTitle, standardRhetoricInfo } from '@/api/rhetoric'
import { useLatest } from '@/components/list/useLatest'
import { unsent } from '@/components/unsent'
import { toast, withLoading } from '@/kit/feedback'
import { withoutEmoji } from './emoji'

const missingTexts = { script: '请选择说辞名', title: '请选择标题', text: '请输入内容' }
type Part = keyof typeof missingTexts

const asOption = ({ id, rhetoricContext }: ScriptTitle) => ({ value: id, text: rhetoricContext })

/** The form that adds a part of a recording to the script centre: it asks for the script, the title in it, and the text. */
export function useScriptEntry(cut: () => Partial<ScriptCut>) {
  const text = ref('')
  const scripts = useLatest(standardRhetoricInfo)
  const titles = useLatest(standardRhetoricContextTitle)
  const scriptPath = ref<string[]>([])
  const titlePath = ref<string[]>([])

  const scriptOptions = computed(() => scripts.data.value?.map(({ id, rhetoricInfoName }) => ({ value: id, text: rhetoricInfoName })) ?? [])
  /** Sentences are filed under titles of the second level. */
  const parents = computed(() => titles.data.value?.filter(({ children }) => children?.length) ?? [])
  const titleOptions = computed(() => parents.value.map(title => ({ ...asOption(title), children: title.children!.map(asOption) })))

  const kept = () => unsent<string>(`script-${[cut().audioId, cut().rhetoricBeginTime, cut().rhetoricEndTime].join('-')}`)

  /** Only the text is new each time: script and title stay as the user chose them last. */
  function begin() {
    text.value = kept().read() || cut().rhetoricContext || ''
    scripts.load()
  }

  /** Removes emoji from the text, and also from the field. */
  function write(field: HTMLTextAreaElement) {
    text.value = withoutEmoji(field.value)
    if (field.value !== text.value)
      field.value = text.value
    kept().keep(text.value)
  }

  const chooseTitle = (path: string[]) => titlePath.value = path
  function chooseScript(path: string[]) {
    scriptPath.value = path
    titlePath.value = []
    titles.reset({ id: path[0]! })
  }

  function retryFailed() {
    if (scripts.error.value)
      scripts.load()
    if (titles.error.value)
      titles.load({ id: scriptPath.value[0]! })
  }

  /** Saves the text, or tells the user the first part in `order` that is missing. Returns true if the server has saved the text. */
  async function send(order: Part[]): Promise<boolean> {
    const [infoId] = scriptPath.value
    const [, titleId] = titlePath.value
    const parts = { script: infoId, title: titleId, text: text.value }
    const missing = order.find(part => !parts[part])
    if (missing) {
      toast(missingTexts[missing])
      return false
    }
    const { audioId, rhetoricBeginTime: beginTime, rhetoricEndTime: endTime } = cut()
    const line = { infoId: infoId!, titleId: titleId!, audioId, beginTime, endTime, rhetoricContext: text.value }
    const sent = await withLoading(standardRhetoricAddContext(line), { mask: true }).then(() => true, () => false)
    if (sent) {
      kept().drop()
      toast('添加成功')
    }
    return sent
  }

  return reactive({ text, scriptPath, titlePath, scriptOptions, titleOptions, begin, write, chooseScript, chooseTitle, retryFailed, send })
}

export type ScriptEntry = ReturnType<typeof useScriptEntry>
