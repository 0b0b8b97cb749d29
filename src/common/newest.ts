/**
 * Answers overtake each other on a slow network. `const isNews = ask()` goes with a question, and `isNews()` says whether its answer
 * still tells something new. `ask.outdate()` makes all that was asked before old.
 */
export function newest() {
  let asked = 0
  let taken = 0
  const ask = () => {
    const turn = ++asked
    return () => turn > taken && (taken = turn) > 0
  }
  return Object.assign(ask, { outdate: () => void (taken = asked) })
}
