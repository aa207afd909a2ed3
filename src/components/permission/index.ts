import { onPermissionPrompt } from '@/kit/permissionPrompts'

/** Explains why the app needs a permission, while the system asks for it. If the user refuses it permanently, explains how to allow it. */
export function explainPrompts(): void {
  onPermissionPrompt(async (name, answer) => {
    const { asking, answered } = await import('./explain')
    await asking(name)
    await answered(name, await answer)
  })
}
