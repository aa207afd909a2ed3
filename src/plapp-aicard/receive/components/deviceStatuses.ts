import type { Component } from 'vue'
import type { DeviceStatus } from '@/api/virtualVisit'
import { IconAlertTriangle, IconIdOff, IconMoodSad, IconSparkles } from '@tabler/icons-vue'

/** What the page shows while no reception runs, by the status of the badge. */
export const deviceStatuses: Record<DeviceStatus, { text: string, icon: Component, isReady?: true }> = {
  unbind: { text: '未绑定工牌', icon: IconAlertTriangle },
  no_support: { text: '暂不支持此功能', icon: IconMoodSad },
  no_interconnection: { text: '未开通互通模式', icon: IconMoodSad },
  device_type: { text: '工牌类型不支持', icon: IconIdOff },
  open_audio: { text: '暂无接待，休息一下~', icon: IconSparkles, isReady: true },
}
