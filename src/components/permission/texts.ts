import type { PermissionName } from '@/kit/permissions'

interface Explanation {
  name: string
  explain: string
  /** Some pages have a reason of their own. */
  pages: Record<string, string>
}

export const explanations: Partial<Record<PermissionName, Explanation>> = {
  microphone: {
    name: '录制音频',
    explain: '手机录制声音、对话等功能',
    pages: {
      'plapp-aicard/aiCard/cardList': '手机录制您的谈话声音功能',
      'plapp-resources/ai/robot': '快速语音输入，实时语音转写功能',
      'plapp-aicard/robot/index': '快速语音输入，实时语音转写功能',
      'plapp-aicard/essay/essayStudy': '范文学习的语音录入功能',
    },
  },
  dictation: {
    name: '语音识别',
    explain: '快速语音输入，实时语音转写功能',
    pages: {},
  },
  camera: {
    name: '相机',
    explain: '扫描分享出去的二维码，打开页面的功能',
    pages: {
      'plapp-aicard/visitorDetail/customer': '拍摄客户的头像、资料等功能',
      'plapp-customer/detail/index': '拍摄客户的头像、资料等功能',
      'plapp-aicard/aiCard/cardList': '扫描分享出去的二维码，打开页面的功能',
      'plapp-beta/customerTrim/index': '扫描分享出去的二维码，打开页面的功能',
    },
  },
  notifications: {
    name: '通知',
    explain: '及时提醒您收到的新消息和待办事项',
    pages: {},
  },
  location: {
    name: '定位',
    explain: '销售顾问连接工牌，点击开始接待的功能',
    pages: {},
  },
  photos: {
    name: '存储',
    explain: '从用户手机相册中选择相关的图片功能',
    pages: {
      'plapp-aicard/aiCard/cardList': '从用户相册中选择分享出去的二维码图片',
      'plapp-aicard/resouce/detail': '将图片保存到用户手机相册的功能',
    },
  },
}
