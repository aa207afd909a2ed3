import type { Component } from 'vue'
import type { Right } from '@/api/organization'
import { IconBook, IconDeviceDesktop, IconFileMusic, IconGauge, IconMicrophone, IconQuote, IconShare3, IconUserPlus } from '@tabler/icons-vue'

export interface Tool { text: string, icon: Component, look: string, path: string, right: Right }

const [blue, violet, amber, teal] = ['bg-[#f0f5ff] text-[#4a88ff]', 'bg-[#f9f2ff] text-[#a567f2]', 'bg-[#fff8ed] text-[#fe9f0c]', 'bg-[#eaf8f6] text-[#10c6c2]']

/** The shortcuts of the badge home page, and the right that shows each. */
export const tools: Tool[] = [
  { text: '管理驾驶舱', icon: IconGauge, look: blue, path: '/plapp-aicard/cockpit/index', right: 'app:av:dashboard' },
  { text: '录音文件', icon: IconFileMusic, look: violet, path: '/plapp-aicard/resouce/index', right: 'app:av:audio' },
  { text: '范文学习', icon: IconBook, look: amber, path: '/plapp-aicard/essay/essayList', right: 'app:av:modelessay:study' },
  { text: '控制台', icon: IconDeviceDesktop, look: teal, path: '/plapp-aicard/control/index', right: 'app:av:console' },
  { text: '手机录音', icon: IconMicrophone, look: violet, path: 'phoneRecord', right: 'app:av:record' },
  { text: '分享', icon: IconShare3, look: blue, path: '/plapp-aicard/voiceShareList/index', right: 'app:av:audio:share' },
  { text: '说辞中心', icon: IconQuote, look: amber, path: '/plapp-aicard/marketing/list', right: '@app:av:op:rhetoric' },
  { text: '开始接待', icon: IconUserPlus, look: teal, path: '/plapp-aicard/receive/index', right: 'app:av:visit:start-echo' },
]
