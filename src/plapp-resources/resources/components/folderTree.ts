import type { Folder } from '@/api/resource'

export const ROOT_FOLDER: Folder = { id: '0', name: '全部资源' }

/** From the first level below the top down to the folder; nothing for the top, or a folder that is not there. */
export function pathTo(id: string, { children = [] }: Folder): Folder[] {
  for (const child of children) {
    const rest = child.id === id ? [] : pathTo(id, child)
    if (child.id === id || rest.length)
      return [child, ...rest]
  }
  return []
}
