import { onPermissionPrompt } from '@/kit/permissionPrompts'

const explain = () => import('./explain')

/** Explains why the app needs a permission, while the system asks for it. If the user refuses it permanently, explains how to allow it. */
export function explainPrompts(): void {
  let explained: Promise<void> | undefined
  onPermissionPrompt({
    asking: name => void (explained = explain().then(({ asking }) => asking(name))),
    answered: async (name, answer) => {
      // If the system no longer asks, the answer arrives before the notice is shown.
      await explained
      await (await explain()).answered(name, answer)
    },
  })
}
