const jumps = /^(?:navigate|redirect\w*|relaunch|returnTo|back)$/
/** While these run, the user can't leave the page: a dialog covers it, the app is already changing it, or too little time passes. */
const staysHere = /^(?:confirm|nextTick|navigate|redirect\w*|relaunch|returnTo|back)\(/
const listens = /^(?:then|catch|finally)$/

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
    /** The branches of the code on which something has been awaited. */
    const late = new Set()
    /** The branches that lead to the code being read, for each function around it. */
    const here = []
    const isLate = branches => [...branches].some(branch => late.has(branch))
    function isLateAfter(task) {
      const text = sourceCode.getText(task)
      return !text.startsWith('whileHere(') && (!staysHere.test(text) || isLate(here.at(-1)))
    }
    /** A callback of `then`, `catch` or `finally` also runs after the wait. */
    const takesLate = call => listens.test(call?.callee?.property?.name) && isLateAfter(call.callee.object)
    return {
      onCodePathStart(path, { parent }) {
        if (takesLate(parent))
          late.add(path.initialSegment)
        here.push(new Set())
      },
      'onCodePathEnd': () => here.pop(),
      onCodePathSegmentStart(branch) {
        here.at(-1).add(branch)
        if (isLate(branch.prevSegments))
          late.add(branch)
      },
      'onCodePathSegmentEnd': branch => here.at(-1).delete(branch),
      'AwaitExpression:exit': function ({ argument }) {
        const change = isLateAfter(argument) ? 'add' : 'delete'
        here.at(-1).forEach(branch => late[change](branch))
      },
      'CallExpression:exit': function (node) {
        const isJump = ({ name }) => jumps.test(name)
        if (isJump(node.callee) ? isLate(here.at(-1)) : node.arguments.some(isJump) && takesLate(node))
          report({ node, messageId: 'late' })
      },
    }
  },
}
