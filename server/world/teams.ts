import type { Team } from '@/api/organization'
import { people } from './people'
import { teams } from './places'

export function teamsOf(estateId: string): Team[] {
  return teams.filter(team => team.estateId === estateId).map(({ id, name }) => ({
    teamId: id,
    teamName: name,
    userInfoList: people.filter(({ posts }) => posts.some(({ estates }) => estates.some(({ teamId }) => teamId === id)))
      .map(({ id, name, avatar }) => ({ userId: id, userName: name, avatarFileId: avatar, onTheJob: true })),
  }))
}
