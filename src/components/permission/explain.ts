import type { Permission, PermissionName } from '@/kit/permissionPrompts'
import { shallowRef } from 'vue'
import { openSettings } from '@/kit/device'
import { defineOverlay } from '@/kit/overlays'
import { get } from '@/kit/storage'

/** Explains why the app needs the permission, while the system asks the user. */
export const promptNotice = shallowRef<{ title: string, text: string } | null>(null)

const mountNotice = defineOverlay(() => import('./PromptNotice.vue'))
const textsOf = async (name: PermissionName) => (await import('./texts')).explanations[name]

export async function asking(name: PermissionName): Promise<void> {
  const texts = await textsOf(name)
  if (!texts)
    return
  const reason = texts.pages[get<string>('curPage') ?? ''] ?? texts.explain
  promptNotice.value = { title: `${texts.name}权限使用说明`, text: `将获取${texts.name}权限，用于${reason}` }
  await mountNotice()
}

export async function answered(name: PermissionName, answer: Permission): Promise<void> {
  const texts = await textsOf(name)
  promptNotice.value = null
  if (answer !== 'forever' || !texts)
    return
  const { confirm } = await import('../popup/confirm')
  if (await confirm({ title: '温馨提示', text: `开启${texts.name}权限后，才能${texts.explain}`, confirmText: '去设置' }))
    openSettings('app')
}
