/*
 * Lists the essays on a talk point whose authors hold a post in the user's tenant. Authors are
 * resolved first because the tenant is known only through their posts.
 */
import { essayCollectBySpeech } from '@/api/essay'
import { answer } from '../http'
import { essays } from '../world/essays'
import { personOf } from '../world/people'

answer(essayCollectBySpeech, ({ speechId }, { tenantId }) => essays
  .map(({ authorId, ...essay }) => ({ ...essay, user: personOf(authorId)! }))
  .filter(({ speechId: written, user }) => written === speechId && user.posts.some(post => post.tenantId === tenantId))
  .map(({ id, essay, essayType, user: { name, avatar } }) => ({ id, essay, essayType, user: { name, avatar } })))
