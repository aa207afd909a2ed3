import { teamIdUser, teamList, teamTreeProject, userList } from '@/api/organization'
import { answer } from '../../core/http'
import { consultantsOf, teamsOf } from '../teams'

answer(teamTreeProject, (_, { estateId }) => teamsOf(estateId))
answer(teamList, (_, { estateId }) => teamsOf(estateId))
answer(userList, (_, { estateId }) => consultantsOf(estateId))
answer(teamIdUser, ({ teamId }, { estateId }) => teamsOf(estateId).find(team => team.teamId === teamId)?.userInfoList ?? [])
