/** Calls whenever an element comes into sight, or as near to it as the margin says; answers how to stop. What was seen last counts. */
export function whenNear(element: Element, come: () => unknown, area: IntersectionObserverInit = {}) {
  const observer = new IntersectionObserver(entries => entries.at(-1)!.isIntersecting && come(), area)
  observer.observe(element)
  return () => observer.disconnect()
}
