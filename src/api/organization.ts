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

/** The rights that the server can grant. Those with an "@" are granted one by one. */
export type Right
  = | 'app:av:audio' | 'app:av:audio:ai' | 'app:av:audio:share' | 'app:av:record'
    | 'app:av:visit:list' | 'app:av:visit:create' | 'app:av:visit:start' | 'app:av:visit:start-echo'
    | 'app:av:console' | 'app:av:cus' | 'app:av:dashboard' | 'app:av:modelessay:study' | 'app:av:risk:check' | 'app:av:rulename'
    | 'app:cus:pellow' | 'app:pk:list' | 'av:dizev:1'
    | '@app:av:op:rhetoric' | '@av:condition:sale' | '@av:likeconfig:showwarn' | '@av:nlp:rcrai' | '@av:nlp:zhipu'

/** "*" stands for all but those with an "@", "app:cus:pellow" and "av:dizev:1". */
export type HeldRight = Right | '*'

/** The rights of the recordings service. The app waits for them when the user enters a project. Without an answer, it uses the rights that it knows already. */
export const permission = service(services.DEFAULT).whole.get<undefined, HeldRight[]>('/permission', { toast: 'none', timeout: 10000 })
export const teamList = get<undefined, Team[]>('/organization/user/team/list')
/** The same for all teams of the project. */
export const teamTreeProject = get<undefined, Team[]>('/organization/project/team/tree')
export const userList = get<undefined, Omit<TeamMember, 'avatarFileId'>[]>('/organization/project/user/list')
export const teamIdUser = get<{ teamId: string }, Omit<TeamMember, 'avatarFileId'>[]>('/organization/team/{teamId}/user', { pathValuesOnce: true })
