import { ref } from 'vue'

/** The popups of a page by their names, of which one is open at a time: `<AppSheet v-bind="show('reasons')" />`. */
export function oneAtATime<Name extends string>() {
  const open = ref<Name | ''>('')
  const show = (name: Name) => ({
    'visible': open.value === name,
    'onUpdate:visible': (visible: boolean) => {
      if (visible)
        open.value = name
      // When a popup closes, another one may already be open, and must stay open.
      else if (open.value === name)
        open.value = ''
    },
  })
  return { open, show }
}
