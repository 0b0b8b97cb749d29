// Loaded before the local server, whose clock is then ahead by so many ms. Phones follow it.

const Real = Date
const ahead = Number(process.env.AHEAD)

globalThis.Date = class extends Real {
  constructor(...parts: [] | [string | number | Date]) {
    super(...((parts.length ? parts : [Real.now() + ahead]) as [number]))
  }
  static now = () => Real.now() + ahead
} as DateConstructor
