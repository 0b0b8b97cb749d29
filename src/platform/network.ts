/** "none" without a network, else what the phone tells of it. */
export function networkType(): string {
  if (!navigator.onLine) return 'none'
  const { connection } = navigator as Navigator & { connection?: { type?: string; effectiveType?: string } }
  return connection?.type ?? connection?.effectiveType ?? 'wifi'
}

/** Reports each loss and return of the network; answers how to stop. */
export function onNetworkChange(listener: (connected: boolean) => void) {
  const gone = () => listener(false)
  const back = () => listener(true)
  addEventListener('offline', gone)
  addEventListener('online', back)
  return () => {
    removeEventListener('offline', gone)
    removeEventListener('online', back)
  }
}

/** Reports each return of the user to the app, whose connections may have died meanwhile; answers how to stop. */
export function onWake(listener: () => void) {
  const look = () => document.visibilityState === 'visible' && listener()
  const wake = ({ persisted }: PageTransitionEvent) => persisted && listener()
  document.addEventListener('visibilitychange', look)
  addEventListener('pageshow', wake)
  return () => {
    document.removeEventListener('visibilitychange', look)
    removeEventListener('pageshow', wake)
  }
}

const mourners = new Set<() => void>()

/** A connection died without a word. The browser may hold others that did, and send requests over them. */
export const tellOfDeadLine = () => mourners.forEach(hear => hear())

/** Hears of each such death; answers how to stop. */
export function onDeadLine(listener: () => void) {
  mourners.add(listener)
  return () => void mourners.delete(listener)
}
