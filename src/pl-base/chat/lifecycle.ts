import type { ConnectionEvent } from './connection'
import type { UserProfile } from '@/api/chat'
import { userInfo } from '@/api/account'
import { succeeded } from '@/api/endpoint'
import { onPushOpened } from '@/kit/app'
import { emit } from '@/kit/events'
import { platform } from '@/kit/native'
import { getPushToken } from '@/kit/push'
import { state } from '../state'
import { setImLoginedData } from '../utils/chatStorage'
import { logFailure } from '../utils/log'
import { getEstateInfoSync, getImInfo, getToken, setLoginInfoSync } from '../utils/storage'
import { call, currentClient, setClient } from './client'
import { createConnection } from './connection'
import { forgetConversations, keepConversations, markOutdated } from './conversations'
import { withoutUnsent } from './messages'

/** Fetches new credentials for the chat. If the user's login itself has ended, this request leads to the login page, like any other. */
async function renewCredentials(): Promise<void> {
  const { id } = getEstateInfoSync()
  const token = getToken()
  const reply = await userInfo()
  // Meanwhile the user may have changed the project, or another user may have signed in.
  if (succeeded(reply) && reply.data && id === getEstateInfoSync().id && token === getToken())
    setLoginInfoSync(reply.data)
}

export function initIm(): void {
  setClient(createConnection(getImInfo, renewCredentials))
  forgetConversations()
}

function setLogined(profile?: UserProfile): void {
  state.loginedStatus = Boolean(profile)
  setImLoginedData(profile)
}

let isReady = false

/** Updates the app's own state after an event of the chat client, and then emits the event to the pages. */
function forwardEvent({ name, data }: ConnectionEvent): void {
  if (name === 'CONVERSATION_LIST_UPDATED')
    return keepConversations(data)
  if (name === 'SDK_READY' || name === 'SDK_NOT_READY')
    isReady = name === 'SDK_READY'
  if (name === 'SDK_NOT_READY')
    markOutdated()
  if (name === 'SDK_READY') {
    setLogined(data)
    registerPush()
  }
  if (name === 'KICKED_OUT')
    state.imKicked = true
  emit(name, { name, data: name === 'MESSAGE_RECEIVED' ? withoutUnsent(data) : data })
}

export function onListening(): void {
  state.imKicked = false
  currentClient()?.listen(forwardEvent)
}

/** Registers this phone on the server for push notices. */
export async function registerPush(): Promise<void> {
  try {
    const token = await getPushToken()
    if (token)
      await call('registerPush', { token, platform })
  }
  catch (error) {
    logFailure('registerPush', error)
  }
}

export const setOfflinePushListener = (callback: unknown) => typeof callback === 'function' && onPushOpened(notice => callback(notice))

export async function login() {
  try {
    const reply = await currentClient()!.enter()
    return succeeded(reply) ? reply : {}
  }
  catch (error) {
    logFailure('chat login', error)
    return {}
  }
}

/** Connects at once when the user tries again. By itself, the client waits longer after each failure. */
export async function reconnect(): Promise<void> {
  if (!isReady)
    await login()
}

/** Closes the connection. The client stays and can sign in again. */
export async function logout() {
  currentClient()?.close()
  isReady = false
  setLogined()
  return { code: 0, data: {} }
}

export async function destroy() {
  setClient()
  forgetConversations()
  return logout()
}

/** Signs the stored user in to the chat. False if that fails: the app then works without chat, and the client tries again by itself. */
export async function connect(): Promise<boolean> {
  initIm()
  onListening()
  return succeeded(await login())
}
