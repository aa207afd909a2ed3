import type { SortableEvent } from 'sortablejs'
import type Sortable from 'sortablejs'
import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, watch } from 'vue'
import { vibrate } from '@/kit/device'

export interface SortableOptions {
  /** Items can be dragged between the lists of a group. */
  group?: string
  /** Selects the part of an item that it is dragged by; without it the whole item. */
  handle?: string
  /** The user can drag items into the list until it has `limit` items, and out of it until `least` items are left. */
  limit?: number
  least?: number
  disabled?: boolean
}

/** For each list on the screen: the function that adds an item from another list. */
const inserters = new WeakMap<HTMLElement, (item: any, at: number) => void>()

/** Lets the children of `box` be dragged, and keeps `list` in their order. */
export function useSortable<Item>(
  box: Readonly<Ref<HTMLElement | null>>,
  list: Ref<Item[]>,
  options: SortableOptions & { itemKey: keyof Item },
): void {
  const { group, handle, itemKey } = options
  let sortable: Sortable | undefined
  let dragged: Item

  const insert = (items: Item[], item: Item, at: number) => [...items.slice(0, at), item, ...items.slice(at)]

  /** Sortable has moved the element. It is put back first, because Vue draws the changed lists itself. The page may have read the list again during the drag. */
  function onDragEnd({ item, from, to, newIndex = 0 }: SortableEvent): void {
    const at = list.value.findIndex(other => other[itemKey] === dragged[itemKey])
    item.remove()
    if (at < 0)
      return
    from.insertBefore(item, from.children[at] ?? from.lastChild)
    if (from === to && at === newIndex)
      return
    const moved = list.value[at]!
    const rest = list.value.filter(other => other !== moved)
    list.value = from === to ? insert(rest, moved, newIndex) : rest
    if (from !== to)
      inserters.get(to)!(moved, newIndex)
  }

  onMounted(async () => {
    const { default: Sortable } = await import('sortablejs')
    if (!box.value)
      return
    inserters.set(box.value, (item, at) => list.value = insert(list.value, item, at))
    sortable = Sortable.create(box.value, {
      handle,
      disabled: options.disabled,
      group: group && {
        name: group,
        pull: () => list.value.length > (options.least ?? 0) && [group],
        put: () => list.value.length < (options.limit ?? Infinity) && [group],
      },
      animation: 150,
      // Sortable draws the dragged copy itself, so that fingers and mice work the same. The copy is added to the body, where nothing cuts it off.
      forceFallback: true,
      fallbackOnBody: true,
      ghostClass: 'sortable-place',
      dragClass: 'sortable-copy',
      onChoose: ({ oldIndex }) => void (dragged = list.value[oldIndex!]!),
      onChange: ({ from, to }) => {
        vibrate('short')
        document.querySelector('.sortable-copy')?.classList.toggle('sortable-away', to !== from)
      },
      onEnd: onDragEnd,
    })
  })
  watch(() => options.disabled, now => sortable?.option('disabled', now))
  onBeforeUnmount(() => {
    sortable?.destroy()
    // If the list closes during a drag, Sortable leaves the dragged copy on the screen.
    document.querySelector('.sortable-copy')?.remove()
  })
}
