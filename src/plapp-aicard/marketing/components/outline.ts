import type { ScriptLine } from '@/api/rhetoric'

export const PARAGRAPH = 0
export const NOTE = 30
export const isTitle = ({ rhetoricLevel }: ScriptLine) => rhetoricLevel !== PARAGRAPH && rhetoricLevel !== NOTE

/** The ids of all lines under folded titles, at any depth. In `lines` a parent comes before its children. */
export function findHiddenIds(folded: Set<string>, lines: ScriptLine[]): Set<string> {
  const hidden = new Set<string>()
  for (const { id, rhetoricParentId } of lines) {
    if (folded.has(rhetoricParentId) || hidden.has(rhetoricParentId))
      hidden.add(id)
  }
  return hidden
}

/** Unfolds the title and all titles above it. */
export function unfoldTo(folded: Set<string>, lines: ScriptLine[], id: string): Set<string> {
  const open = new Set(folded)
  let titleId = id
  for (const line of [...lines].reverse()) {
    if (line.id !== titleId)
      continue
    open.delete(titleId)
    titleId = line.rhetoricParentId
  }
  return open
}

/** A note belongs to the paragraph right after it. */
export function findNote(lines: ScriptLine[], at: number): string {
  const before = lines[at - 1]
  return before?.rhetoricLevel === NOTE ? before.rhetoricContext : ''
}
