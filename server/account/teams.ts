import type { Place } from './people'
import type { Team, TeamMember } from '@/api/organization'
import { people } from './people'
import { teams } from './places'

/** Everyone who has such a place in a project. People who are disabled in the company are included, with `onTheJob` false. */
function membersAt(isWanted: (place: Place) => boolean): TeamMember[] {
  return people.flatMap(({ id: userId, name: userName, avatar: avatarFileId, posts }) => posts
    .filter(({ estates }) => estates.some(isWanted))
    .map(({ userStatus }) => ({ userId, userName, avatarFileId, onTheJob: userStatus === 1 })))
}

export function teamsOf(estateId: string): Team[] {
  return teams.filter(team => team.estateId === estateId).map(({ id, name }) => ({
    teamId: id,
    teamName: name,
    userInfoList: membersAt(({ teamId }) => teamId === id),
  }))
}

/** All consultants of a project: also those without a team, and those who have left. */
export function allConsultantsOf(estateId: string): TeamMember[] {
  return membersAt(place => place.estateId === estateId && place.role === 'consultant')
}
