import { teamList, teamTreeProject } from '@/api/organization'
import { answer } from '../http'
import { teamsOf } from '../world/teams'

answer(teamTreeProject, (_, { estateId }) => teamsOf(estateId))
answer(teamList, (_, { estateId }) => teamsOf(estateId))
