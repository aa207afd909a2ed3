import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

export interface TeamMember {
  userId: string
  userName: string
  avatarFileId?: Picture
  onTheJob: boolean
}

export interface Team {
  teamId: string
  teamName: string
  teamAvatarId?: Picture
  userInfoList: TeamMember[]
}

const { get } = service(services.DEFAULT)

/** The rights of the recordings service; "*" stands for all but those with an "@". */
export const permission = service(services.DEFAULT).whole.get<undefined, string[]>('/permission', { toast: 'none' })
export const teamList = get<undefined, Team[]>('/organization/user/team/list')
/** The same for everyone in the project. */
export const teamTreeProject = get<undefined, Team[]>('/organization/project/team/tree')
export const userList = get<undefined, Omit<TeamMember, 'avatarFileId'>[]>('/organization/project/user/list')
export const teamIdUser = get<{ teamId: string }, Omit<TeamMember, 'avatarFileId'>[]>('/organization/team/{teamId}/user', { once: true })
