import { ESLint } from 'eslint'
import { expect, it } from 'vitest'

const style = new ESLint({ ruleFilter: ({ ruleId }) => ruleId === 'house/late-jumps' })

it.each([
  ['await save(); back()', 1],
  ['await save(); await nextTick(); back()', 1],
  ['await save(); if (await confirm()) back()', 1],
  ['if (isNew) await save(); back()', 1],
  ['try { await save() } catch { back() }', 1],
  ['save().then(() => back())', 1],
  ['save().then(back)', 1],
  ['await whileHere(save()); save().catch(() => { redirectToHome() })', 1],
  ['back(await save())', 1],

  ['if (isNew) await save(); else back()', 0],
  ['if (await confirm()) back()', 0],
  ['await back(); navigate(page)', 0],
  ['await save(); if (await whileHere(load())) back()', 0],
  ['whileHere(save()).then(id => id && navigate(page))', 0],
  ['await save(); await onTop(back)', 0],
  ['await save(); const leave = () => back()', 0],
])('late jumps found in "%s": %i', async (code, faults) => {
  const [result] = await style.lintText(`async () => { ${code} }`, { filePath: 'src/pages/page.ts' })
  expect(result!.messages).toHaveLength(faults)
})
