import type { Team, TeamMember } from '@/api/organization'
import { people } from './people'
import { teams } from './places'

export function teamsOf(estateId: string): Team[] {
  return teams.filter(team => team.estateId === estateId).map(({ id, name }) => ({
    teamId: id,
    teamName: name,
    userInfoList: people.flatMap(({ id: userId, name, avatar, posts }) => posts.flatMap(({ userStatus, estates }) =>
      estates.some(({ teamId }) => teamId === id) ? [{ userId, userName: name, avatarFileId: avatar, onTheJob: userStatus === 1 }] : [])),
  }))
}

/** Who receives customers in a project, or did: also without a team. */
export function consultantsOf(estateId: string): TeamMember[] {
  return people.flatMap(({ id: userId, name, avatar, posts }) => posts.flatMap(({ userStatus, estates }) =>
    estates.some(estate => estate.estateId === estateId && estate.role === 'consultant') ? [{ userId, userName: name, avatarFileId: avatar, onTheJob: userStatus === 1 }] : []))
}
