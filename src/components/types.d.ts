// Vant's controls are registered where a template uses them; this tells the type check of their names.
import type * as Vant from 'vant'

type Controls = { [Name in keyof typeof Vant as Name extends Capitalize<Name> ? `Van${Name}` : never]: (typeof Vant)[Name] }

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface GlobalComponents extends Controls {}
}
