import type { ChatType, Message } from '@/api/chat'
import type { Mention } from '@/components/chat/mentions'
import type { LocalFile } from '@/kit/files'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { pickImage } from '@/kit/media'
import { createAudioMessage, createImageMessage, createTextAtMessage, createTextMessage, reconnect, sendMessage } from '@/pl-base/chat'
import { customReport } from '@/pl-base/track'
import { logFailure } from '@/pl-base/utils/log'

/** Sends texts, pictures and voice messages. A message appears in the chat at once, and is marked if it could not be sent. */
export function useSending(to: { to: string, conversationType: ChatType }) {
  async function send(message: Message, title = ''): Promise<void> {
    try {
      if (succeeded(await sendMessage(message)) && title)
        customReport('button_click', { button_title: title })
    }
    catch (error) {
      logFailure('sendMessage', error)
    }
  }

  const post = async (creation: Promise<Message>, title: string) => send(await creation, title)

  return {
    async resend(message: Message) {
      message.status = 'unSend'
      await reconnect()
      // While connecting, the app may have learnt that the server had received the message after all.
      if (message.status === 'unSend')
        await send(message)
    },

    sendText(text: string, mentions: Mention[]) {
      if (!mentions.length)
        return post(createTextMessage({ ...to, text }), '发送文本消息')
      const cloudCustomData = JSON.stringify(Object.fromEntries(mentions.map(mention => [mention.userID, mention])))
      return post(createTextAtMessage({ ...to, text, cloudCustomData }), '发送文本消息@人')
    },

    async sendImage() {
      try {
        const file = await pickImage()
        if (file)
          await post(createImageMessage({ ...to, file }), '发送图片消息')
      }
      catch (error) {
        logFailure('image', error)
        toast('无法打开这张图片，请换一张')
      }
    },

    sendVoice: (sound: { file: LocalFile, ms: number }) => post(createAudioMessage({ ...to, ...sound }), '发送语音消息'),
  }
}
