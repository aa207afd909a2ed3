import type { ProjectAssignment } from './people'
import type { Team, TeamMember } from '@/api/organization'
import { teams } from './organization'
import { people } from './people'

/** Everyone with an assignment that `isWanted` accepts. People who are disabled in the company are included, with `onTheJob` false. */
function membersAt(isWanted: (assignment: ProjectAssignment) => boolean): TeamMember[] {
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
  return membersAt(assignment => assignment.estateId === estateId && assignment.role === 'consultant')
}
