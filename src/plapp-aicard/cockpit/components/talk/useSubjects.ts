import type { Picture } from '@/api/account'
import type { EstateRow, StaffRow, TeamRow } from '@/api/cockpit'
import { reactive, ref, shallowRef, watch } from 'vue'
import { useCockpitCard } from '../useCockpitCard'

/** The consultant, team or project whose talk a card is about. */
export interface Subject<Rate = { execRate: number | null }> {
  id: string
  name: string
  face?: Picture
  hasLeft?: boolean
  rate: Rate
}
export type SubjectKind = 'user' | 'team' | 'estate'

export interface SubjectRequests<Query, Rate> {
  user: (query: Query & { targetTeamIds?: string[] }) => Promise<{ user: (StaffRow & Rate)[] }>
  team: (query: Query) => Promise<{ team: (TeamRow & Rate)[] }>
  estate: (query: Query) => Promise<EstateRow & Rate>
}

function asPerson<Rate>(row: StaffRow & Rate): Subject<Rate> {
  return {
    id: row.userId,
    name: row.userName,
    face: row.avatar,
    hasLeft: row.onTheJob === 0,
    rate: row,
  }
}
const asTeam = <Rate>(row: TeamRow & Rate): Subject<Rate> => ({ id: row.teamId, name: row.teamName, face: row.logo, rate: row })
function asProject<Rate>(row: EstateRow & Rate): Subject<Rate> {
  return {
    id: row.estateId,
    name: row.estateName,
    face: row.estateLogo,
    rate: row,
  }
}

/** The subjects of one kind, and the chosen one: the first, until the user picks another. */
export function useSubjects<Query extends object, Rate extends { execRate: number | null }>(
  query: () => Query | undefined,
  requests: SubjectRequests<Query, Rate>,
  { closes = false } = {},
) {
  const kind = ref<SubjectKind>('user')
  const open = ref(false)
  const chosen = shallowRef<Subject<Rate>>()

  const lists: Record<SubjectKind, (query: Query & { targetTeamIds?: string[] }) => Promise<Subject<Rate>[]>> = {
    user: async request => ((await requests.user(request))?.user ?? []).map(row => asPerson(row)),
    team: async request => ((await requests.team(request))?.team ?? []).map(row => asTeam(row)),
    estate: async (request) => {
      const row = await requests.estate(request)
      return row ? [asProject(row)] : []
    },
  }
  const card = useCockpitCard(() => {
    const request = query()
    return request && { request, kind: kind.value }
  }, ({ request, kind }) => lists[kind](request))

  watch(() => card.data, (subjects) => {
    // When the user opens a tab without entries, the former choice stays.
    if (!subjects?.length && open.value)
      return
    chosen.value = subjects?.[0]
    if (closes && kind.value !== 'estate')
      open.value = false
  })

  /** A tap on the tab that is open loads its list again. */
  function switchKind(newKind: SubjectKind) {
    if (newKind === kind.value)
      card.reload()
    kind.value = newKind
  }

  function choose(subject: Subject<Rate>) {
    chosen.value = subject
    if (closes)
      open.value = false
  }

  const membersOf = (teamId: string) => lists.user({ ...query()!, targetTeamIds: [teamId] })

  return { card, state: reactive({ kind, open, chosen }), switchKind, choose, membersOf }
}

export type Subjects<Rate extends { execRate: number | null }> = ReturnType<typeof useSubjects<object, Rate>>
