/*
 * Keeps doctors' names for advices and the advices filed under them in two module-level arrays,
 * joined by diagDrugNameId. Changes by id go through own, which finds the record and checks that
 * the caller may act for its doctor. Stored plans hold bare lines, and shown turns these into
 * priced ones on the way out. addName and addPlan take no caller and check no rights; saveName and
 * savePlan do so before calling them.
 */
import type { AdviceName, AdvicePlan } from '@/features/advice/records'
import { newId } from '../../tables/ids'
import type { Person } from '../../tables/people'
import { refuse } from '../../wiring/answer'
import { adviceLine, advisedDrugs, type AdvisedDrug } from '../advisedDrugs'
import { actsFor, refuseNoDoctor } from '../consultations/orders'

// The advices that doctors often give, under names of their own. What the drugs are and cost is read from the catalogue each time.

type Owned<T> = T & { doctorId: string }
type StoredPlan = Owned<Pick<AdvicePlan, 'id' | 'diagDrugNameId' | 'diagnosisName' | 'svcFee' | 'hasSvcFeeFlag' | 'showFlag' | 'orderAuditFlag'>> & { lines: AdvisedDrug[] }

const names: Owned<AdviceName>[] = []
const plans: StoredPlan[] = []

/**
 * An unknown id and a record of somebody else's doctor get the same refusal, so the answer doesn't
 * reveal which it was.
 */
function own<T extends Owned<{ id: string }>>(caller: Person, list: T[], id: string) {
  const found = list.find(record => record.id === id)
  return found && actsFor(caller, found.doctorId) ? found : refuse('常用建议不存在')
}

function asDoctor(caller: Person, doctorId: string) {
  refuseNoDoctor(doctorId)
  if (!actsFor(caller, doctorId)) refuse('您无权管理该医生的常用建议')
}

const plansUnder = (nameId: string) => plans.filter(({ diagDrugNameId }) => diagDrugNameId === nameId)

// --- names ------------------------------------------------------------------------------------------

export function namesOf(caller: Person, doctorId: string): AdviceName[] {
  asDoctor(caller, doctorId)
  // diagNum counts disabled advices as well.
  return names.filter(name => name.doctorId === doctorId).map(({ id, showName }) => ({ id, showName, diagNum: plansUnder(id).length }))
}

export function addName(doctorId: string, showName: string) {
  // Names are compared exactly and per doctor, so two doctors may use the same one. saveName trims
  // first, so added spaces don't make a new name.
  if (names.some(name => name.doctorId === doctorId && name.showName === showName)) refuse('该名称已存在')
  const id = `an${newId()}`
  names.push({ id, doctorId, showName })
  return id
}
export function saveName(caller: Person, doctorId: string, showName: string) {
  asDoctor(caller, doctorId)
  return addName(doctorId, showName.trim())
}

export function removeName(caller: Person, id: string) {
  // own throws before splice runs; otherwise indexOf could give -1, and splice would remove the
  // last name.
  names.splice(names.indexOf(own(caller, names, id)), 1)
  // plansUnder returns a new array, so dropping from plans doesn't make the loop skip any.
  plansUnder(id).forEach(drop)
}

// --- advices ----------------------------------------------------------------------------------------

const drop = (plan: StoredPlan) => void plans.splice(plans.indexOf(plan), 1)

function shown({ lines, ...plan }: StoredPlan): AdvicePlan {
  const detailList = lines.map(adviceLine)
  // Adds up in hundredths against floating-point error: 0.1 and 0.2 become 10 + 20 = 30, hence
  // 0.3. A line without an amount counts as 0.
  const amountSum = detailList.reduce((sum, { drugAmountSum = 0 }) => sum + drugAmountSum * 100, 0) / 100
  return { ...plan, diagDrugShowName: names.find(({ id }) => id === plan.diagDrugNameId)?.showName, amountSum, detailList }
}

/** The advices of a doctor. Patients see those that are enabled. */
export const plansOf = (caller: Person, doctorId: string) => plans.filter(plan => plan.doctorId === doctorId && (plan.showFlag || actsFor(caller, doctorId))).map(shown)
/** One that patients may book. */
export const offeredPlan = (id: string) => plans.find(plan => plan.id === id && plan.showFlag) ?? refuse('该用药方案已停用')
export const planFor = (caller: Person, id: string) => shown(own(caller, plans, id))

type PlanContent = Pick<StoredPlan, 'diagDrugNameId' | 'diagnosisName' | 'svcFee' | 'hasSvcFeeFlag' | 'lines'>

/** What is kept for this diagnosis under this name. */
export const sameDiagnosis = (caller: Person, { diagDrugNameId, diagnosisName }: Pick<PlanContent, 'diagDrugNameId' | 'diagnosisName'>) =>
  plansUnder(own(caller, names, diagDrugNameId).id).find(plan => plan.diagnosisName === diagnosisName)

/**
 * A new advice is enabled at once, so patients see it without a further step.
 */
export const addPlan = (content: Owned<PlanContent>) => void plans.push({ id: `ap${newId()}`, showFlag: 1, orderAuditFlag: '0', ...content })

/** Adds an advice, or changes the one of that id. What it replaces goes. */
export function savePlan(caller: Person, { id, oldId, ...content }: PlanContent & { id: string; oldId: string }) {
  // The owner comes from the name, so an advice moved under another name belongs to that name's
  // doctor.
  const { doctorId } = own(caller, names, content.diagDrugNameId)
  if (!content.lines.length) refuse('请先选择药品')
  // The results go unused: if adviceLine throws for a line, nothing has been changed yet.
  content.lines.forEach(adviceLine)
  // With id ap5 and oldId ap7, ap5 is rewritten and ap7 dropped; if they are equal or just one is
  // set, that one is rewritten and nothing is dropped.
  const [kept, replaced] = [...new Set([id, oldId])].filter(Boolean).map(known => own(caller, plans, known))
  // showFlag and orderAuditFlag aren't part of the content, so they survive the change.
  if (kept) Object.assign(kept, content, { doctorId })
  else addPlan({ ...content, doctorId })
  if (replaced) drop(replaced)
}

export const removePlan = (caller: Person, id: string) => drop(own(caller, plans, id))
export const changePlan = (caller: Person, id: string, change: Partial<Pick<StoredPlan, 'showFlag' | 'orderAuditFlag'>>) => void Object.assign(own(caller, plans, id), change)

// --- drugs ------------------------------------------------------------------------------------------

/** The drugs that a doctor has advised or keeps in an advice. */
export function oftenAdvised(doctorId: string) {
  // Disabled advices and orders of whatever status count too; the Set leaves each drug once.
  const advised = [...plans.filter(plan => plan.doctorId === doctorId).map(({ lines }) => lines), ...advisedDrugs.all.filter(order => order.doctorId === doctorId).map(({ dtList }) => dtList)]
  return new Set(advised.flat().map(({ drugId }) => drugId))
}
