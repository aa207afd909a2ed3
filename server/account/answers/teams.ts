import { teamIdUser, teamList, teamTreeProject, userList } from '@/api/organization'
import { answer } from '../../core/http'
import { allConsultantsOf, teamsOf } from '../teams'

answer(teamTreeProject, (_, { estateId }) => teamsOf(estateId))
answer(teamList, (_, { estateId }) => teamsOf(estateId))
answer(userList, (_, { estateId }) => allConsultantsOf(estateId))
answer(teamIdUser, ({ teamId }, { estateId }) => teamsOf(estateId).find(team => team.teamId === teamId)?.userInfoList ?? [])
