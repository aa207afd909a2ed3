import type { NavType } from './navMenus'
import type { CustomerIds } from '@/api/customerDetail'
import {
  IconClipboardCheck,
  IconClipboardText,
  IconFlag,
  IconHeadphones,
  IconLink,
  IconNotes,
  IconPencilPlus,
  IconSparkles,
  IconUserEdit,
  IconUserSquareRounded,
} from '@tabler/icons-vue'

interface NavEntry {
  title: string
  icon: typeof IconLink
  /** How the tile looks behind "更多". */
  tile: string
  /** The system that must know the customer. */
  needs?: keyof CustomerIds
}

const [amber, teal, blue, violet] = ['bg-[#fff8ed] text-[#fe9f0c]', 'bg-[#eaf8f6] text-[#10c6c2]', 'bg-[#f0f5ff] text-[#4a88ff]', 'bg-[#f9f2ff] text-[#a567f2]']

export const navEntries: Record<NavType, NavEntry> = {
  'portrait': { title: '客户描摹', icon: IconUserSquareRounded, tile: amber, needs: 'voice' },
  'lyrics': { title: 'AI白描', icon: IconSparkles, tile: amber, needs: 'dizev' },
  'remark': { title: '备忘提醒', icon: IconNotes, tile: teal },
  'plate': { title: '盘客记录', icon: IconClipboardText, tile: teal, needs: 'dizev' },
  'bind': { title: '绑定录音', icon: IconLink, tile: blue, needs: 'voice' },
  'check': { title: '查看录音', icon: IconHeadphones, tile: violet, needs: 'voice' },
  'visiting': { title: '特殊来访', icon: IconFlag, tile: blue, needs: 'voice' },
  'corvane-follow-up': { title: '填写跟进', icon: IconPencilPlus, tile: blue, needs: 'third' },
  'corvane-edit': { title: '编辑资料', icon: IconUserEdit, tile: blue, needs: 'third' },
  'reception-pro': { title: '盘客', icon: IconClipboardCheck, tile: blue },
}
