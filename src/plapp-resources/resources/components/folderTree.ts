import type { Folder } from '@/api/resource'

export const ROOT_FOLDER: Folder = { id: '0', name: '全部资源' }

/** The folders from the first level below the top down to the one with this id. Empty for the top folder, or if there is no such folder. */
export function pathTo(id: string, { children = [] }: Folder): Folder[] {
  for (const child of children) {
    const rest = child.id === id ? [] : pathTo(id, child)
    if (child.id === id || rest.length)
      return [child, ...rest]
  }
  return []
}
