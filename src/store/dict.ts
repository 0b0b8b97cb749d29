import { defineStore } from 'pinia'
import type { DictItem } from '@/common/records'
import { $storage } from '@/common/storage'
import { untilAnswered } from '@/platform/patience'
import { getByKey, queryDictList, type ArgConfig } from './api'

export type Group = keyof typeof queryDictList

/** The dictionaries that every start asks for: the field, its type, the platform, and whether the phone keeps it. */
const dictionaries = {
  dtpDoctorTitles: ['dtp_doctor_title', 'base', false],
  broadcastStatus: ['LIVE_BROADCAST_STATUS', 'mkbs', false],
  dtpGradeTitles: ['DIM_HOSPITAL_LEVEL', 'base', false],
  dtpDoctorWorkTimes: ['DOCTOR_WORK_TIME', 'base', false],
  dtpOrderStatusNet: ['IHOSP_ORDER_STATUS', 'base', false],
  normalCancelRs: ['BUYER_CANCEL_REASON', 'base', false],
  doctorCancelRs: ['DOCTOR_CANCEL_REASON', 'base', false],
  dtpSexDict: ['sex', 'base', true],
  dtpRelationDict: ['PATIENT_RELATION', 'base', true],
  deliveryDict: ['DELIVERY_TYPE', 'base', true],
  payMethodDict: ['RESERVE_PAY_METHOD', 'base', true],
  payStateDict: ['RESERVE_PAY_STATE', 'base', true],
  dealStateDict: ['REQ_DEAL_STATE', 'base', true],
  responseStateDict: ['RESPONSE_STATE', 'base', true],
  sourceFromDict: ['REQ_SOURCE_FROM', 'base', true],
  postAgeDict: ['POSTAGE_TYPE', 'base', true],
  specialDrugTypeDict: ['SPECIAL_DRUG_TYPE', 'base', true],
  dealCancelDict: ['REQ_DEAL_STATE_CANCEL_DESC', 'base', true],
  bindTypeDict: ['IHOSP_BIND_TYPE', 'base', true],
  favoriteTypeDict: ['CLOUD_FAVORITE_TYPE', 'base', true],
  diagDrugOrderStatusDict: ['DIAG_DRUG_ORDER_STATUS', 'base', true],
  drawbackMoneyDict: ['CLOUD_ORDER_DRAWBACK', 'base', true],
  payStatusDict: ['IHOSP_PAY_STATUS', 'base', true],
  sendOrderStatusDict: ['SF_SEND_ORDER_STATUS', 'base', true],
  expressCompanyDict: ['EXPRESS_COMPANY', 'base', true],
  dIAG_DRUG_BUYER_CANCEL_REASON: ['DIAG_DRUG_BUYER_CANCEL_REASON', 'base', true],
  DIAG_DRUG_ORDER_PHONE: ['IHOSP_PAGE_PHONE', 'base', true],
  prescDrugTypeDict: ['presc_drug_type', 'mvrx', true],
} satisfies Record<string, [type: string, group: Group, kept: boolean]>

export type DictName = keyof typeof dictionaries

interface State extends Record<DictName, DictItem[]> {
  /** All lists have been asked for. */
  dictOnReady: boolean
  /** Lists that single pages ask for, by type. */
  onDemand: Record<string, DictItem[]>
  args: Record<string, ArgConfig>
}

const names = Object.keys(dictionaries) as DictName[]
const isListed = (name: string): name is DictName => Object.hasOwn(dictionaries, name)
/** The lists that arrived in this run, or are on their way. */
const asked = new Map<string, Promise<void>>()
/** The lists that a page has shown something of. */
const needed = new Set<string>()
/** So many lists travel side by side at the start: they leave room for what the user does. */
const LANES = 2

/** Codes are texts in all records; some servers write those of a dictionary as numbers. */
const ask = async (group: Group, type: string) => ((await queryDictList[group]({ type })) ?? []).map(item => ({ ...item, value: String(item.value) }))

export const useDicts = defineStore('dict', {
  of: 'phone',
  state: (): State => ({
    ...(Object.fromEntries(names.map(name => [name, (dictionaries[name][2] && $storage.getData<DictItem[]>(name)) || []])) as Record<DictName, DictItem[]>),
    dictOnReady: false,
    onDemand: {},
    args: {},
  }),
  getters: {
    /** A list by its field or its type; nothing until there is one. */
    listOf: state => (name: string) => (isListed(name) ? (state[name].length ? state[name] : undefined) : state.onDemand[name]),
    /** Whether the online shop limits its orders by an online consultation. */
    argVal: state => state.args.ONLINEDRUG_HOSPITAL_INQUIY_LIMIT?.argVal === '1',
  },
  actions: {
    async init() {
      const waiting = [...names]
      const lane = async () => {
        for (let name = waiting.shift(); name; name = waiting.shift()) await this.load(name).catch(() => {})
      }
      await Promise.all(Array.from({ length: LANES }, lane))
      this.dictOnReady = true
    },
    /** Asks for a list until it is there, by its field or by its type. */
    need(name: string, group?: Group) {
      if (needed.has(name)) return
      needed.add(name)
      void untilAnswered(
        () => this.load(name, group),
        () => true,
      )
    },
    /** Asks for a list that this run doesn't have yet. A failed request leaves that of the last run. */
    load(name: string, group?: Group) {
      const request = asked.get(name) ?? (isListed(name) ? this.initListed(name) : this.initDict(name, group))
      asked.set(name, request)
      request.catch(() => asked.delete(name))
      return request
    },
    async initListed(name: DictName) {
      const [type, group, kept] = dictionaries[name]
      this[name] = await ask(group, type)
      if (kept) $storage.set(name, this[name])
    },
    async initDict(type: string, group: Group = 'base') {
      this.onDemand[type] = await ask(group, type)
    },
    async initArgCfg(key: string) {
      const config = await untilAnswered(
        () => getByKey({ key }),
        () => true,
        3,
      )
      if (config) this.args[key] = config
    },
  },
})

/** The entry of a code; an unknown code stands for itself. */
export const $getDictByValue = (value: string, list: DictItem[] = []): DictItem => list.find(item => item.value === value) ?? { value, label: value }

export const $filterDict = (value: string, list: DictItem[] = []) => list.findLast(item => item.value === value)?.label ?? value
