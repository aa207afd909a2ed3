/** What was sent and failed: the server may have it all the same, and only its answer was lost. */
const unsure = new Set<string>()

/**
 * For what must not be there twice: before the same is sent again, `find` looks whether
 * the server has it. What it finds stands for the answer.
 */
export async function sendOnce<In, Out, Found>(
  endpoint: ((input: In) => Promise<Out>) & { path: string },
  input: In,
  find: () => Promise<Found>,
): Promise<Out | Found> {
  const deed = endpoint.path + JSON.stringify(input)
  const found = unsure.has(deed) && await find()
  unsure.delete(deed)
  return found || endpoint(input).catch((error) => {
    unsure.add(deed)
    throw error
  })
}
