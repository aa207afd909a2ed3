import { ref } from 'vue'

/** Popups of a page by their names: `<AppSheet v-bind="show('reasons')" />`. */
export function oneAtATime() {
  const open = ref('')
  const show = (name: string) => ({
    'visible': open.value === name,
    'onUpdate:visible': (visible: boolean) => open.value = visible ? name : '',
  })
  return { open, show }
}
