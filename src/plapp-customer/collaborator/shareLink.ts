import { getCollaborateLinkApi } from '@/api/collaborate'
import { appConfig } from '@/pl-base/config'

/** Where a customer's page opens for whoever gets the link. The local back end has no site of its own and names only the page. */
export async function customerLink(collaborateId: string): Promise<string> {
  return new URL(await getCollaborateLinkApi({ collaborateId }), appConfig.share ?? location.origin).href
}
