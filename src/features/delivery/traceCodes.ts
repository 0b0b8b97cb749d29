import type { Check } from '@/components/useSubmit'
import type { DeliveryOrderLine } from './records'

// Each package of a drug has a code of its own, by which it can be traced.

/** Stands for a package without a code. */
export const NO_CODE = '9'.repeat(20)
export const isCode = (text: string) => text.length === NO_CODE.length

/** A package that was opened has a code, too. */
export const codesNeeded = ({ drugCnt }: Pick<DeliveryOrderLine, 'drugCnt'>) => Math.ceil(Number(drugCnt) || 0)
export const isTraced = (line: DeliveryOrderLine) => (line.drugTracCodeList ?? []).length === codesNeeded(line)

/** What must not be wrong with the codes of a line, a text for each package. */
export function codeChecks(slots: string[]): Check[] {
  const codes = slots.filter(Boolean)
  const real = codes.filter(code => code !== NO_CODE)
  return [
    [!codes.length, '请输入追溯码'],
    [codes.length !== slots.length, '输入追溯码数量和药品数量不一致'],
    [new Set(real).size < real.length, '追溯码不能重复'],
    [!codes.every(isCode), '追溯码长度不对，请输入正确的追溯码'],
  ]
}
