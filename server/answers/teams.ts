import { teamList, teamTreeProject } from '@/api/organization'
import { answer } from '../http'
import { people } from '../world/people'
import { teams } from '../world/places'

function teamsOf(estateId: string) {
  return teams.filter(team => team.estateId === estateId).map(({ id, name }) => ({
    teamId: id,
    teamName: name,
    userInfoList: people.flatMap(({ id: userId, name, avatar, posts }) => posts.flatMap(({ userStatus, estates }) =>
      estates.some(({ teamId }) => teamId === id) ? [{ userId, userName: name, avatarFileId: avatar, onTheJob: userStatus === 1 }] : [])),
  }))
}

answer(teamTreeProject, (_, { estateId }) => teamsOf(estateId))
answer(teamList, (_, { estateId }) => teamsOf(estateId))
