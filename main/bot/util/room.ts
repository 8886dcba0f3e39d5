/**
 * Makes a room for works that go on side by side as long as they weigh no more than this together. The others wait in
 * line; one that is heavier by itself gets the room alone.
 */
export function roomFor(most: number) {
  const line: { weight: number; enter: () => void }[] = []
  let held = 0

  function letIn(): void {
    while (line[0] && (held === 0 || held + line[0].weight <= most)) {
      const { weight, enter } = line.shift()!
      held += weight
      enter()
    }
  }

  return async <T>(weight: number, work: () => Promise<T>): Promise<T> => {
    await new Promise<void>(enter => {
      line.push({ weight, enter })
      letIn()
    })
    try {
      return await work()
    } finally {
      held -= weight
      letIn()
    }
  }
}
