import { emit } from '@/kit/events'
import { relaunch, useOnTop } from '@/kit/pages'
import { boardChanged } from '@/utils/eventNames'

/** After a change of the board: whoever has not gone on meanwhile is led to it. */
export function useShowBoard(): () => Promise<void> {
  const onTop = useOnTop()
  return () => {
    emit(boardChanged)
    return onTop(() => relaunch('/plapp-lumen/index'))
  }
}
