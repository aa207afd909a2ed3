import type { Colleague, DepartmentNode, PersonNode, StaffNode } from '@/api/contacts'

export const personNode = (user: Colleague): PersonNode => ({ id: user.id, type: 'user', user })

/** The path from a department down to the department `id`; empty if that is not inside it. */
export function pathTo(from: DepartmentNode, id: string): DepartmentNode[] {
  if (from.id === id)
    return [from]
  for (const node of from.subNodes ?? []) {
    const path = node.type === 'org' ? pathTo(node, id) : []
    if (path.length)
      return [from, ...path]
  }
  return []
}

/** All people among the nodes and in their departments, at any depth. */
export const peopleIn = (nodes: StaffNode[]): PersonNode[] => nodes.flatMap(node => node.type === 'org' ? peopleIn(node.subNodes ?? []) : node)
