const jumps = /^(?:navigate|redirect|relaunch|back)$/
/** After these the user is still on the page, or has just been led on. */
const staysHere = /^(?:whileHere|confirm|nextTick|navigate|redirect|relaunch|back)\(/

/**
 * While something is awaited, the user may go back, or on to another page. A jump that follows would open over that page, or close it.
 *
 *     const id = await create()        →   const id = await whileHere(create())
 *     navigate(page, { id })               if (id)
 *                                            navigate(page, { id })
 *
 *     await save()                     →   const onTop = useOnTop()  // in the page's setup
 *     back()                               await save()
 *                                          onTop(back)
 */
export default {
  meta: { messages: { late: 'The user may be on another page by now: use `whileHere` or `useOnTop`, as tools/lateJumps.js shows.' } },
  create({ report, sourceCode }) {
    /** Whether something has been awaited, in each function around the place that is read. */
    const awaited = []
    return {
      ':function': () => awaited.push(false),
      ':function:exit': () => awaited.pop(),
      'AwaitExpression:exit': ({ argument }) => awaited.splice(-1, 1, !staysHere.test(sourceCode.getText(argument))),
      'CallExpression:exit': (node) => {
        if (awaited.at(-1) && jumps.test(node.callee.name))
          report({ node, messageId: 'late' })
      },
    }
  },
}
