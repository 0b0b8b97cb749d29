import type { Rewriting } from '@/common/agreed'
import { confirm } from '@/platform/ownQuestions'
import { judgeNormalSvcDiagDrugByName, saveNormalSvcDiagDrug, type TemplateHead } from './api'
import { sentLines } from './basket'
import type { AdviceDrugLine } from './records'

/**
 * Keeps an often-used advice under its name. Another one there with the same diagnosis is replaced, if the doctor wants that.
 * Answers whether it was kept.
 */
export async function keepTemplate({ id, readVersion, svcFee = 0, ...content }: Omit<TemplateHead, 'hasSvcFeeFlag'> & Rewriting & { id?: string }, lines: AdviceDrugLine[]) {
  const head: TemplateHead = { ...content, svcFee, hasSvcFeeFlag: svcFee ? 1 : 0 }
  const oldId = (await judgeNormalSvcDiagDrugByName(head)) || undefined
  if (oldId && oldId !== id && !(await confirm('已有该诊断，确认替换?', { title: '提示', about: head.diagnosisName }))) return false
  await saveNormalSvcDiagDrug({ ...head, id, oldId, readVersion, dtList: sentLines(lines, 'brand', 'drugName', 'drugAmountSum', 'factoryName', 'price', 'spec') })
  return true
}
