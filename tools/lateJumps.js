const jumps = /^(?:navigate|redirect\w*|relaunch|returnTo|back)$/
/** While these run, the user can't leave the page: a dialog covers it, the app is already going to another page, or too little time passes. */
const staysHere = /^(?:confirm|nextTick|navigate|redirect\w*|relaunch|returnTo|back)\(/
const listens = /^(?:then|catch|finally)$/

/**
 * During an `await`, the user may go to another page. If the code then opens or closes a page, it covers or closes the wrong one.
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
    /** The branches that ESLint is reading now, one set for each nested function. */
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
