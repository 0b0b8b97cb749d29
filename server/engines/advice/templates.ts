/*
 * Keeps the advices that doctors prepare in two in-memory lists, names and templates, which are
 * joined by `diagDrugNameId`. Most calls for the doctor's side pass `own` or `asDoctor` first, so
 * rights are settled before a list is changed; `addName` and `addTemplate` take no caller and
 * check no rights. Templates store drug ids and dosage, and `shown` adds catalogue data and sums
 * whenever one is read. Removing a name, or a doctor who leaves, takes the templates along.
 */
import { sumOf } from '@/common/money'
import type { AdviceName, AdvicePlan } from '@/features/advice/records'
import { newId } from '../../tables/ids'
import type { Person } from '../../tables/people'
import { forbid, gone, refuse } from '../../wiring/answer'
import { addNew } from '../../wiring/once'
import { rewrite } from '../../wiring/versions'
import { adviceLine, adviceLines, advisedDrugs, type AdvisedDrug } from '../advisedDrugs'
import { actsFor, refuseNoDoctor } from '../consultations/orders'

// The advices that doctors often give, under names of their own. What the drugs are and cost is read from the catalogue each time.

type Owned<T> = T & { doctorId: string }
type StoredTemplate = Owned<Pick<AdvicePlan, 'id' | 'version' | 'diagDrugNameId' | 'diagnosisName' | 'svcFee' | 'hasSvcFeeFlag' | 'showFlag' | 'orderAuditFlag'>> & {
  lines: AdvisedDrug[]
}

const names: Owned<AdviceName>[] = []
const templates: StoredTemplate[] = []

/**
 * Answers the stored record itself and no copy, so callers can find it by identity to splice it,
 * or assign to it. An unknown id ends in `gone`, a record of a doctor for whom the caller doesn't
 * act in `forbid`.
 */
function own<T extends Owned<{ id: string }>>(caller: Person, list: T[], id: string) {
  const found = list.find(record => record.id === id) ?? gone('常用建议不存在')
  return actsFor(caller, found.doctorId) ? found : forbid('您无权管理该医生的常用建议')
}

function asDoctor(caller: Person, doctorId: string) {
  refuseNoDoctor(doctorId)
  if (!actsFor(caller, doctorId)) forbid('您无权管理该医生的常用建议')
}

const templatesUnder = (nameId: string) => templates.filter(({ diagDrugNameId }) => diagDrugNameId === nameId)

// --- names ------------------------------------------------------------------------------------------

export function namesOf(caller: Person, doctorId: string): AdviceName[] {
  asDoctor(caller, doctorId)
  // `diagNum` counts disabled advices too, and `doctorId` stays out of the answer.
  return names.filter(name => name.doctorId === doctorId).map(({ id, showName }) => ({ id, showName, diagNum: templatesUnder(id).length }))
}

export function addName(doctorId: string, showName: string) {
  // Names are unique for one doctor only; two doctors may use the same one. The comparison is
  // exact, which is why `saveName` trims before it calls.
  if (names.some(name => name.doctorId === doctorId && name.showName === showName)) refuse('该名称已存在')
  const id = `an${newId()}`
  addNew(names, { id, doctorId, showName }, 'last')
  return id
}
export function saveName(caller: Person, doctorId: string, showName: string) {
  asDoctor(caller, doctorId)
  return addName(doctorId, showName.trim())
}

export function removeName(caller: Person, id: string) {
  // `own` throws for an unknown id before `splice` runs. Without that, `indexOf` would give -1,
  // and `splice(-1, 1)` would remove the last name.
  names.splice(names.indexOf(own(caller, names, id)), 1)
  // `templatesUnder` answers a new array, so dropping from `templates` during the loop skips none.
  templatesUnder(id).forEach(drop)
}

// --- advices ----------------------------------------------------------------------------------------

const drop = (template: StoredTemplate) => void templates.splice(templates.indexOf(template), 1)

function shown({ doctorId, lines, ...template }: StoredTemplate) {
  const detailList = lines.map(adviceLine)
  // Counts lines of stopped drugs as well, and leaves `svcFee` out.
  const amountSum = sumOf(...detailList.map(({ drugAmountSum }) => drugAmountSum))
  return { ...template, diagDrugShowName: names.find(({ id }) => id === template.diagDrugNameId)?.showName, amountSum, detailList }
}

/** The advices of a doctor. Patients see those that are enabled. */
export const templatesOf = (caller: Person, doctorId: string) =>
  templates.filter(template => template.doctorId === doctorId && (template.showFlag === '1' || actsFor(caller, doctorId))).map(shown)
/** One that patients may book. */
export const offeredTemplate = (id: string) => templates.find(template => template.id === id && template.showFlag === '1') ?? gone('该用药方案已停用')
export const templateFor = (caller: Person, id: string) => shown(own(caller, templates, id))

/** Patients book no advice of a doctor who has left. */
export function leaveTemplates({ id }: Person) {
  // Loops over the filtered copy, since splicing the list being walked would skip the record after
  // each removal.
  for (const name of names.filter(({ doctorId }) => doctorId === id)) names.splice(names.indexOf(name), 1)
  templates.filter(({ doctorId }) => doctorId === id).forEach(drop)
}

type TemplateContent = Pick<StoredTemplate, 'diagDrugNameId' | 'diagnosisName' | 'svcFee' | 'hasSvcFeeFlag' | 'lines'>

/** What is kept for this diagnosis under this name. */
export const sameDiagnosis = (caller: Person, { diagDrugNameId, diagnosisName }: Pick<TemplateContent, 'diagDrugNameId' | 'diagnosisName'>) =>
  templatesUnder(own(caller, names, diagDrugNameId).id).find(template => template.diagnosisName === diagnosisName)

/**
 * The content is spread last, so an `id` or a flag in it would win over these defaults;
 * `saveTemplate` takes `id` out beforehand.
 */
export const addTemplate = (content: Owned<TemplateContent>) => void addNew(templates, { id: `ap${newId()}`, showFlag: '1', orderAuditFlag: '0', ...content }, 'last')

/** Adds an advice, or changes the one of that id. What it replaces goes. */
export function saveTemplate(caller: Person, { id, oldId, readVersion, ...content }: TemplateContent & { id: string; oldId: string; readVersion: string }) {
  // The owner comes from the name under which the advice is filed, not from the request, so both
  // belong to the same doctor.
  const { doctorId } = own(caller, names, content.diagDrugNameId)
  // Patients order it as it stands.
  adviceLines(content.lines)
  // Both ids pass `own` before anything changes. With id `ap5` and oldId `ap7`, `ap5` is rewritten
  // and `ap7` dropped; with `ap7` alone in either place, or in both, it is rewritten and nothing
  // is dropped; with neither, an advice is added.
  const [kept, replaced] = [...new Set([id, oldId])].filter(Boolean).map(known => own(caller, templates, known))
  if (kept) rewrite(kept, { ...content, doctorId }, readVersion)
  else addTemplate({ ...content, doctorId })
  // Comes last, so that the replaced advice is still there if `rewrite` throws.
  if (replaced) drop(replaced)
}

export const removeTemplate = (caller: Person, id: string) => drop(own(caller, templates, id))
/**
 * Assigns the flags without a `readVersion`, unlike `saveTemplate`.
 */
export const changeTemplate = (caller: Person, id: string, change: Partial<Pick<StoredTemplate, 'showFlag' | 'orderAuditFlag'>>) =>
  void Object.assign(own(caller, templates, id), change)

// --- drugs ------------------------------------------------------------------------------------------

/** The drugs that a doctor has advised or keeps in an advice. */
export function oftenAdvised(doctorId: string) {
  const advised = [
    ...templates.filter(template => template.doctorId === doctorId).map(({ lines }) => lines),
    ...advisedDrugs.all.filter(order => order.doctorId === doctorId).map(({ dtList }) => dtList),
  ]
  // A drug in several advices or orders counts once: lines with g01, g02 and g02 give g01 and g02.
  return new Set(advised.flat().map(({ drugId }) => drugId))
}
