import type { PortraitCard } from './cards'
import type { PortraitScope } from '@/api/portrait'
import type { PortraitRecord } from '@/work/customerBook/openPortrait'
import { fetchGraphExportApi } from '@/api/portrait'
import { openDocument } from '@/components/library/openDocument'
import { copyLink, createShareLink, sendLink } from '@/components/share/shareLink'
import { withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { logFailure } from '@/pl-base/utils/log'
import { savePortraitRecord } from '@/work/customerBook/openPortrait'
import { fieldOf } from './cards'

/** A link to the portrait as it is on the screen, for people without a login. With a field's code, the link shows only that card. */
async function linkTo(record: PortraitRecord, shareCurrentFieldCode = record.shareCurrentFieldCode): Promise<string> {
  const key = await savePortraitRecord({ ...record, shareCurrentFieldCode })
  return createShareLink('plapp-customer/portrait/index', { type: 'outside', key })
}

export async function sharePortrait(how: 'wechat' | 'copy', record: PortraitRecord, fieldCode?: string): Promise<void> {
  try {
    const url = await whileHere(withLoading(linkTo(record, fieldCode), { mask: true }))
    if (!url)
      return
    if (how === 'copy')
      return await copyLink(url)
    const { title } = record
    await sendLink({ url, title: `${title}客户画像`, text: `${title}客户画像已生成，点击查看画像明细` })
  }
  catch (error) {
    logFailure('share portrait', error)
  }
}

export async function exportCard(scope: PortraitScope, card: PortraitCard): Promise<void> {
  try {
    await openDocument(fetchGraphExportApi({ ...fieldOf(card), ...scope }))
  }
  catch (error) {
    logFailure('export portrait', error)
  }
}
