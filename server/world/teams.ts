import type { Team } from '@/api/organization'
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
